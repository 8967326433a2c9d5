import { existsSync } from "node:fs";
import { pathToFileURL } from "node:url";
import { applicationFolder, cacheFolder, dataFolder, root, serverFolder } from "./folders.mjs";
import { copyFonts } from "./fonts.mjs";

/** Stands for the server's picture script where the server runs from its sources, in tests. */
export const scalingScript = new URL("./scalingThread.mjs", import.meta.url);

/** Bundles the platform server for Node into dist/server; packages stay outside. */
export async function bundleServer() {
  const { build } = await import("vite");
  await build({
    configFile: false,
    root,
    publicDir: false,
    logLevel: "warn",
    build: {
      ssr: true,
      outDir: serverFolder,
      emptyOutDir: false,
      target: "node20",
      rolldownOptions: {
        input: {
          main: `${root}server/main.ts`,
          server: `${root}server/server.ts`,
          scalingThread: `${root}server/pictures/scalingThread.ts`,
        },
        // All in one folder: the server starts the thread from beside itself.
        output: { chunkFileNames: "[name].js" },
      },
    },
  });
}

/** The application's fonts, or a copy of the same files when it isn't built yet. */
export async function fontFolder() {
  const built = `${applicationFolder}/fonts`;
  if (existsSync(built)) return built;
  const copy = `${cacheFolder}/fonts`;
  if (!existsSync(`${copy}/Roboto/Roboto.ttf`)) await copyFonts(copy);
  return copy;
}

/** The platform server as its sources are now, and the files that it was read from. */
export async function importServer() {
  const { runnerImport } = await import("vite");
  const entry = `${root}server/server.ts`;
  const options = { configFile: false, root, logLevel: "warn" };
  const { module, dependencies } = await runnerImport(entry, options);
  return { startServer: module.startServer, files: [entry, ...dependencies] };
}

/**
 * Starts the platform server in this process. Options: `port` (a free one by default), `dataFolder`,
 * `applicationFolder`. Returns its `url`, `account` and `close()`, and `faults` and `restart()` for tests.
 */
export async function startServer(options = {}) {
  const [fonts] = await Promise.all([fontFolder(), bundleServer()]);
  const server = await import(pathToFileURL(`${serverFolder}/server.js`).href);
  return await server.startServer({
    dataFolder,
    applicationFolder,
    fontFolder: fonts,
    ...options,
  });
}
