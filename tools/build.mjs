import { rmSync } from "node:fs";
import { root } from "./setup.mjs";

/** Builds everything that is served: the page with its scripts, the classic scripts, and the fonts. */
export async function buildApplication() {
  const { build } = await import("vite");
  const { applicationConfig, applicationFolder, classicScripts, scriptConfig } = await import(
    "./builds.mjs"
  );
  const { copyFonts } = await import("./fonts.mjs");

  rmSync(applicationFolder, { recursive: true, force: true });
  await Promise.all([
    build(applicationConfig()),
    ...classicScripts().map(([name, entry]) => build(scriptConfig(name, entry))),
    copyFonts(`${applicationFolder}/fonts`),
  ]);
}

if (process.argv[1] === `${root}tools/build.mjs`) {
  const start = performance.now();
  await buildApplication();
  console.log(`Built dist/ in ${((performance.now() - start) / 1000).toFixed(1)} s.`);
  // The Angular compiler keeps its watcher open.
  process.exit(0);
}
