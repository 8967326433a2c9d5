import { build } from "vite";
import { webEditionConfig } from "./builds.mjs";

await build(webEditionConfig());
// The Angular compiler keeps its watcher open.
process.exit(0);
