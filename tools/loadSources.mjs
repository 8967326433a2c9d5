import { root } from "./setup.mjs";

/** Loads TypeScript modules of the repository into Node, by their paths from its root. */
export async function loadSources(...paths) {
  const { createServer } = await import("vite");
  const vite = await createServer({
    configFile: false,
    root,
    logLevel: "warn",
    optimizeDeps: { noDiscovery: true },
    server: { middlewareMode: true, ws: false, watch: null },
  });
  // Only then: a module may import others when it is used.
  process.once("beforeExit", () => vite.close());
  return Promise.all(paths.map((path) => vite.ssrLoadModule(path)));
}
