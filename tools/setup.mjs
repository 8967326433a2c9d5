// Runs before any package is there: only what Node itself has.
import { spawnSync } from "node:child_process";
import { createHash } from "node:crypto";
import { existsSync, readFileSync, writeFileSync } from "node:fs";
import { fileURLToPath } from "node:url";

export const root = fileURLToPath(new URL("..", import.meta.url));

const installed = `${root}node_modules/.installed`;

/** Installs the packages when they are missing or when the lock file has changed since. */
export function installPackages() {
  const wanted = createHash("sha256")
    .update(readFileSync(`${root}package-lock.json`))
    .digest("hex");
  if (existsSync(installed) && readFileSync(installed, "utf8") === wanted) return;
  console.log("Installing packages …");
  run("npm", ["ci", "--no-audit", "--no-fund", "--loglevel=error"]);
  writeFileSync(installed, wanted);
}

/** Runs a program in the project's folder with our input and output, and ends this process when it fails. */
export function run(program, args, options = {}) {
  const { status, signal, error } = spawnSync(program, args, {
    cwd: root,
    stdio: "inherit",
    ...options,
  });
  if (error) throw error;
  if (status !== 0) process.exit(status ?? (signal ? 130 : 1));
}

/** Runs the program of an installed package. */
export function runPackage(name, ...args) {
  run(process.execPath, [`${root}node_modules/.bin/${name}`, ...args]);
}

installPackages();
