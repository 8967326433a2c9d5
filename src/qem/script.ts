import "./start";
import { addToLibraries } from "./core/late-script";

// The entry of the first script. Where the libraries run as modules of others, `global.ts` brings them whole.
addToLibraries(() => import("./global"));
// A script of its own, as updates ask for it by themselves. Together they come one round trip earlier.
addToLibraries(() => import("./update/renew-data"));
