// Runs before any package is there: only what Node itself has.
import { spawn, spawnSync } from "node:child_process";
import { once } from "node:events";
import { existsSync, readFileSync } from "node:fs";
import { root } from "./folders.mjs";

export { root };

/** Whether the folder holds every package of its lock file in the version named there. */
function isInstalled(folder) {
  const read = (file) => JSON.parse(readFileSync(folder + file, "utf8")).packages;
  if (!existsSync(`${folder}node_modules/.package-lock.json`)) return false;
  const installed = read("node_modules/.package-lock.json");
  return Object.entries(read("package-lock.json")).every(
    ([path, { version, optional }]) =>
      path === "" || optional || installed[path]?.version === version,
  );
}

/** Installs a folder's packages when some are missing or out of date. */
function installPackages(folder = root) {
  if (isInstalled(folder)) return;
  console.log(`Installing the packages of ${folder} …`);
  // "ci" empties node_modules first, under the feet of whatever runs from it.
  const command = existsSync(`${folder}node_modules`) ? "install" : "ci";
  const options = ["--ignore-scripts", "--no-audit", "--no-fund", "--loglevel=error"];
  run("npm", [command, ...options], { cwd: folder });
}

/** Runs a program in the project's folder with our input and output, and ends this process when it fails. */
export function run(program, args, options = {}) {
  // Ctrl-C reaches the program as well: we only wait until it has cleaned up.
  process.on("SIGINT", wait);
  const { status, signal, error } = spawnSync(program, args, {
    cwd: root,
    stdio: "inherit",
    ...options,
  });
  process.off("SIGINT", wait);
  if (error) throw error;
  if (status !== 0) process.exit(status ?? (signal ? 130 : 1));
}

/** Runs scripts side by side, and ends this process when one has failed. */
export async function runTogether(...scripts) {
  process.on("SIGINT", wait);
  const options = { cwd: root, stdio: "inherit" };
  const ends = scripts.map((script) => once(spawn(process.execPath, [script], options), "exit"));
  const failure = (await Promise.all(ends)).find(([status]) => status !== 0);
  process.off("SIGINT", wait);
  if (failure) process.exit(failure[0] ?? 130);
}

function wait() {}

/** Ends this process on Ctrl-C once `close` is done. Under npm the signal may come twice. */
export function endWith(close) {
  let isEnding = false;
  const end = async () => {
    if (isEnding) return;
    isEnding = true;
    await close();
    process.exit(0);
  };
  process.on("SIGINT", end).on("SIGTERM", end);
}

/** Runs the program of an installed package. */
export function runPackage(name, ...args) {
  run(process.execPath, [`${root}node_modules/.bin/${name}`, ...args]);
}

const [major, minor] = process.versions.node.split(".").map(Number);
if (major < 20 || (major === 20 && minor < 19)) {
  console.error(`This needs Node 20.19 or later; here is ${process.versions.node}.`);
  process.exit(1);
}
installPackages();
// The packages of the font files have a manifest of their own, apart from the application's.
installPackages(`${root}src/fonts/`);
