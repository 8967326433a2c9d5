import { fork } from "node:child_process";
import { randomUUID } from "node:crypto";
import { once } from "node:events";
import { cpSync, existsSync, mkdirSync, renameSync, rmSync, writeFileSync } from "node:fs";
import { basename } from "node:path";
import { compressFiles } from "./compress.mjs";
import { applicationFolder, buildFolder, root } from "./folders.mjs";
import { bundleServer } from "./server.mjs";
import "./setup.mjs";

/**
 * Builds the page with its scripts, the classic scripts, and the fonts. The web edition and compressed copies, which only
 * a retailer's server needs, take far longer than all that.
 */
export async function buildApplication(folder, { isForRetailer = false } = {}) {
  console.log("Building …");
  const { build } = await import("vite");
  const builds = await import("./builds.mjs");
  const { copyFonts } = await import("./fonts.mjs");

  rmSync(buildFolder, { recursive: true, force: true });
  /** Another build that begins in this folder deletes it, together with what this one has written. */
  const mark = `${buildFolder}/${randomUUID()}`;
  mkdirSync(mark, { recursive: true });
  const scripts = Promise.all(
    builds.classicScripts().map(async ([name, entry]) => {
      const { output } = await build(builds.scriptConfig(name, entry));
      return { name, files: output.map(({ fileName }) => fileName) };
    }),
  );
  await Promise.all([
    build(builds.applicationConfig({ scripts })),
    isForRetailer && buildWebEdition(),
    copyFonts(`${buildFolder}/fonts`),
  ]);
  if (isForRetailer) {
    copyTexts(await scripts, builds.webEditionFolder);
    await compressFiles(buildFolder);
  }
  if (!existsSync(mark)) throw new Error("Another build runs here: wait for it, or set RUN_NAME");
  rmSync(mark, { recursive: true });
  rmSync(folder, { recursive: true, force: true });
  renameSync(buildFolder, folder);
}

/** The web edition's page asks for its texts by a name without a hash. */
function copyTexts(scripts, folder) {
  cpSync(`${buildFolder}/scripts/locales`, `${folder}locales`, { recursive: true });
  for (const { name, files } of scripts.filter(({ name }) => name.startsWith("locales/"))) {
    writeFileSync(`${folder}${name}.js`, `import "./${basename(files[0])}";\n`);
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
  await buildApplication(applicationFolder, { isForRetailer: true });
  await bundleServer();
  console.log(`Built dist/ in ${((performance.now() - start) / 1000).toFixed(1)} s.`);
  // The Angular compiler keeps its watcher open.
  process.exit(0);
}
