import { execFileSync } from "node:child_process";
import { existsSync } from "node:fs";

/** Installs packages for the tests where we may; returns whether it has tried. */
export function installDebianPackages(...names) {
  if (!existsSync("/etc/debian_version") || process.getuid?.() !== 0) return false;
  console.log(`Installing for the tests: ${names.join(", ")} …`);
  const run = (...args) =>
    execFileSync("apt-get", args, {
      stdio: ["ignore", "ignore", "inherit"],
      env: { ...process.env, DEBIAN_FRONTEND: "noninteractive" },
    });
  run("update", "-qq");
  run("install", "-y", "-qq", "--no-install-recommends", ...names);
  return true;
}
