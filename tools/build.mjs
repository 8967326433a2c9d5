import { fork } from "node:child_process";
import { once } from "node:events";
import {
  cpSync,
  existsSync,
  mkdirSync,
  readdirSync,
  renameSync,
  rmSync,
  statSync,
  writeFileSync,
} from "node:fs";
import { basename, dirname, join } from "node:path";
import { compressFiles } from "./compress.mjs";
import { applicationFolder, buildFolder, root } from "./folders.mjs";
import "./setup.mjs";

/**
 * Builds everything that is served: the page with its scripts, the classic scripts, and the fonts. The web
 * edition, which other pages hold, costs as much again and comes only when asked for, as do compressed copies.
 */
export async function buildApplication({ withWebEdition = false, isCompressed = false } = {}) {
  console.log("Building …");
  const { build } = await import("vite");
  const builds = await import("./builds.mjs");
  const { copyFonts } = await import("./fonts.mjs");

  rmSync(buildFolder, { recursive: true, force: true });
  const scripts = Promise.all(
    builds.classicScripts().map(async ([name, entry]) => {
      const { output } = await build(builds.scriptConfig(name, entry));
      return { name, files: output.map(({ fileName }) => fileName) };
    }),
  );
  await Promise.all([
    build(builds.applicationConfig({ scripts })),
    withWebEdition && buildWebEdition(),
    copyFonts(`${buildFolder}/fonts`),
  ]);
  if (withWebEdition) copyTexts(await scripts, builds.webEditionFolder);
  if (isCompressed) await compressFiles(buildFolder);
  replaceFiles(applicationFolder, buildFolder);
}

/** The web edition's page asks for its texts by a name without a hash. */
function copyTexts(scripts, folder) {
  cpSync(`${buildFolder}/scripts/locales`, `${folder}locales`, { recursive: true });
  for (const { name, files } of scripts.filter(({ name }) => name.startsWith("locales/"))) {
    writeFileSync(`${folder}${name}.js`, `import "./${basename(files[0])}";\n`);
  }
}

/**
 * Moves a finished build over the last one, which may be served: new names first, then the files that ask for them, and
 * in the end what only the last build had.
 */
function replaceFiles(folder, newFolder) {
  mkdirSync(folder, { recursive: true });
  const files = listFiles(newFolder);
  const isKnown = (file) => existsSync(join(folder, file));
  for (const file of [...files.filter((file) => !isKnown(file)), ...files.filter(isKnown)]) {
    mkdirSync(dirname(join(folder, file)), { recursive: true });
    renameSync(join(newFolder, file), join(folder, file));
  }
  for (const file of listFiles(folder)) if (!files.includes(file)) rmSync(join(folder, file));
  rmSync(newFolder, { recursive: true });
}

const listFiles = (folder) =>
  readdirSync(folder, { recursive: true }).filter((file) => statSync(join(folder, file)).isFile());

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
  await buildApplication({ withWebEdition: true, isCompressed: true });
  console.log(`Built dist/ in ${((performance.now() - start) / 1000).toFixed(1)} s.`);
  // The Angular compiler keeps its watcher open.
  process.exit(0);
}
