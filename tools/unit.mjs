import { runPackage } from "./setup.mjs";

const { requireChromium } = await import("./chromium.mjs");
await requireChromium();

// `npm run unit -- src/zirca` starts only the project of that room: the plain ones are up in two seconds.
const paths = process.argv.slice(2);
const projectOf = (path) =>
  path.startsWith("src/app") ? "app" : path.startsWith("server") ? "server" : "code";
const projects = new Set(paths.filter((path) => !path.startsWith("-")).map(projectOf));

runPackage("vitest", "run", ...[...projects].map((project) => `--project=${project}`), ...paths);
