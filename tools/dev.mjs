import { createReadStream, existsSync } from "node:fs";
import { extname } from "node:path";
import { applicationFolder, cacheFolder, dataFolder } from "./folders.mjs";
import { requirePort } from "./port.mjs";
import { endWith } from "./setup.mjs";

const port = await requirePort();

const { build, createServer } = await import("vite");
const { applicationConfig, classicScripts, scriptConfig } = await import("./builds.mjs");
const { fontFolder, importServer, scalingScript } = await import("./server.mjs");

const outDir = `${cacheFolder}/dev`;
const unbuilt = new Set(classicScripts().map(([name]) => name));
const types = {
  ".js": "text/javascript",
  ".map": "application/json",
  ".css": "text/css",
  ".wasm": "application/wasm",
  ".ttf": "font/ttf",
};

let platform;
/** What the platform server was read from. */
let platformFiles;

/** Starts it, or starts it again as its sources are now. */
async function startPlatform() {
  const { startServer, files } = await importServer().catch((error) => {
    // Without the whole text of the file, which the error holds as well.
    console.error(error.stack);
    if (!platform) process.exit(1);
    throw error;
  });
  const options = { dataFolder, applicationFolder, fontFolder: await fontFolder(), scalingScript };
  await platform?.close();
  // The page's requests go on to the first one's port.
  platform = await startServer({ ...options, port: platform && new URL(platform.url).port });
  platformFiles = files;
}

let started = startPlatform();
await started;

/** Keeps the classic scripts built, serves them, and leaves every other unknown URL to the platform server. */
const platformPages = {
  name: "platform-pages",
  configureServer(server) {
    server.watcher.add(platformFiles);
    for (const [name, entry] of classicScripts()) {
      const config = scriptConfig(name, entry, {
        outDir,
        isHashed: false,
        minify: false,
        watch: {},
      });
      build(config).then((watcher) =>
        watcher.on("event", ({ code, result, error }) => {
          result?.close();
          if (error) server.ws.send({ type: "error", err: { message: error.message, stack: "" } });
          if (code === "BUNDLE_END") server.ws.send({ type: "full-reload" });
          if (code === "END") unbuilt.delete(name);
        }),
      );
    }
    server.middlewares.use((request, response, next) => {
      const { pathname } = new URL(request.url, "http://localhost");
      // Only a build knows what the other screens are made of.
      if (pathname === "/scripts/screens.json") return response.end("[]");
      const type = types[extname(pathname)];
      // The fonts lie beside it until the application is built.
      const file = (pathname.startsWith("/fonts/") ? cacheFolder : outDir) + pathname;
      if (!type || !existsSync(file)) return next();
      response.setHeader("Content-Type", type);
      createReadStream(file).pipe(response);
    });
  },
  async handleHotUpdate({ file, modules, server }) {
    if (platformFiles.includes(file)) {
      started = started.then(startPlatform, startPlatform);
      await started;
      server.watcher.add(platformFiles);
      server.ws.send({ type: "full-reload" });
    }
    // Angular's plugin misses a template that changes before its component was first asked for.
    if (file.endsWith(".html") && modules.length === 0) {
      server.watcher.emit("change", file.replace(/html$/, "ts"));
    }
  },
};

/** All but what Vite serves itself: the page, its modules, and what they import. */
const platformAddresses =
  "^/(?!$|@|\\?|index\\.html|scripts/|images/|node_modules/|\\.cache/|.*\\?import|[^?]*\\.(ts|css|svg|html|woff2)(\\?|$))";

const config = applicationConfig({ plugins: [platformPages] });
const server = await createServer({
  ...config,
  // Angular's plugin leaves alone what only the imaging worker imports. All else it must read as it was written, or it
  // misses changes of the components' style sheets.
  oxc: { include: /\/src\/(imaging|zirca)\/.*\.ts$/ },
  server: {
    host: "127.0.0.1",
    port,
    strictPort: true,
    proxy: { [platformAddresses]: { target: platform.url } },
  },
});
await server.listen();
// Until then, a page would lack some scripts.
while (unbuilt.size > 0) await new Promise((resolve) => setTimeout(resolve, 100));
console.log(`\nMervale Photo: http://localhost:${port}/\n${platform.account}`);
console.log("Reloads on every change. Ctrl-C ends it.");
endWith(() => Promise.all([server.close(), platform.close()]));
