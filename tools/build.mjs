import { cpSync, rmSync } from "node:fs";
import { applicationFolder, root } from "./folders.mjs";
import "./setup.mjs";

/**
 * Builds everything that is served: the page with its scripts, the classic scripts, and the fonts. The web
 * edition, which other pages hold, takes as long again and comes only when asked for.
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
    withWebEdition && build(builds.webEditionConfig()),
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

if (process.argv[1] === `${root}tools/build.mjs`) {
  const start = performance.now();
  await buildApplication({ withWebEdition: true });
  console.log(`Built dist/ in ${((performance.now() - start) / 1000).toFixed(1)} s.`);
  // The Angular compiler keeps its watcher open.
  process.exit(0);
}
