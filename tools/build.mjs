import { fork } from "node:child_process";
import { once } from "node:events";
import { cpSync, rmSync } from "node:fs";
import { compressFiles } from "./compress.mjs";
import { applicationFolder, root } from "./folders.mjs";
import "./setup.mjs";

/**
 * Builds everything that is served: the page with its scripts, the classic scripts, and the fonts. The web
 * edition, which other pages hold, costs as much again and comes only when asked for.
 */
export async function buildApplication({ withWebEdition = false } = {}) {
  console.log("Building …");
  const { build } = await import("vite");
  const builds = await import("./builds.mjs");
  const { copyFonts } = await import("./fonts.mjs");
  const { webEditionFolder } = builds;

  rmSync(applicationFolder, { recursive: true, force: true });
  await Promise.all([
    build(builds.applicationConfig()),
    withWebEdition && buildWebEdition(),
    ...builds.classicScripts().map(([name, entry]) => build(builds.scriptConfig(name, entry))),
    copyFonts(`${applicationFolder}/fonts`),
  ]);
  if (!withWebEdition) return;
  for (const script of ["imaging-worker.js", "locales"]) {
    cpSync(`${applicationFolder}/scripts/${script}`, webEditionFolder + script, {
      recursive: true,
    });
  }
}

/** In a process of its own: two Angular compilers on one thread take twice as long, and nearly all of its heap. */
async function buildWebEdition() {
  const child = fork(`${root}tools/buildWebEdition.mjs`, { execArgv: [] });
  const stop = () => child.kill();
  process.once("exit", stop);
  const [status, signal] = await once(child, "exit");
  process.off("exit", stop);
  if (status !== 0) throw new Error(`The web edition's build has failed (${status ?? signal})`);
}

if (process.argv[1] === `${root}tools/build.mjs`) {
  const start = performance.now();
  await buildApplication({ withWebEdition: true });
  await compressFiles(applicationFolder);
  console.log(`Built dist/ in ${((performance.now() - start) / 1000).toFixed(1)} s.`);
  // The Angular compiler keeps its watcher open.
  process.exit(0);
}
