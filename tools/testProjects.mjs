import { mkdirSync, writeFileSync } from "node:fs";
import { cacheFolder, root } from "./folders.mjs";
import { readSources } from "./sources.mjs";

/** The folders whose tests need Angular's compiler and zones. */
export const angularFolders = ["src/app", "src/vrx-ui", "src/composer/screen"];

/** The folders whose modules keep no state between tests: their files share a few pages, which load each once. */
export const statelessFolders = ["src/zirca", "src/duvane", "src/imaging", "src/imagecache"];

/** What the page loads before the application: AngularJS and the older libraries. */
export const angularSetupFiles = [
  "src/app/vendors/vendors.ts",
  "src/qem/global.ts",
  "src/app/testSetup.ts",
];

/** The name of the Vitest project that runs a test file. */
export function projectOf(file) {
  const isIn = (folder) => file.startsWith(`${folder}/`);
  if (isIn("server")) return "server";
  if (angularFolders.some(isIn)) return "angular";
  return statelessFolders.some(isIn) ? "stateless" : "code";
}

/** Every entry of Angular that the sources import. */
export function findAngularPackages() {
  const names = readSources(/\.ts$/).flatMap(
    ({ text }) => text.match(/(?<=")@angular\/[\w/-]+(?=")/g) ?? [],
  );
  return [...new Set(names)].sort();
}

/** Angular compiles all that its tsconfig names before the first test starts: this one names only these tests. */
export function writeAngularTsconfig(tests) {
  const include = [...tests, ...angularSetupFiles, "src/**/*.d.ts"].map((path) => root + path);
  const file = `${cacheFolder}/tsconfig.tests.json`;
  mkdirSync(cacheFolder, { recursive: true });
  writeFileSync(file, JSON.stringify({ extends: `${root}tsconfig.app.json`, include }));
  return file;
}
