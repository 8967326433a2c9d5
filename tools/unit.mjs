import { statSync } from "node:fs";
import { runPackage } from "./setup.mjs";

const { requireChromium } = await import("./chromium.mjs");
await requireChromium();

/** The Vitest project that has the tests of a path; nothing for all of `src`. */
function projectOf(path) {
  const [folder, room] = path.split("/");
  if (folder === "server") return folder;
  return room === "app" || room === "zirca" ? room : room && "code";
}

/** Vitest looks for the text in file names: only with a slash does `src/zirca` leave out `src/zirca-ui`. */
function toFilter(word) {
  const isFolder = statSync(word, { throwIfNoEntry: false })?.isDirectory();
  return isFolder ? `${word.replace(/\/+$/, "")}/` : word;
}

// `npm run unit -- src/zirca` starts only the project of that room, which takes a fraction of the time.
const words = process.argv.slice(2);
const projects = words.filter((word) => /^(src|server)(\/|$)/.test(word)).map(projectOf);
const options = projects.every(Boolean) ? projects.map((name) => `--project=${name}`) : [];

runPackage("vitest", "run", ...options, ...words.map(toFilter));
