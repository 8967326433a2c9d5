import { createReadStream, existsSync } from "node:fs";
import { cacheFolder } from "./folders.mjs";
import { requirePort } from "./port.mjs";
import { endWith } from "./setup.mjs";

const port = await requirePort();

const { build, createServer } = await import("vite");
const { applicationConfig, classicScripts, scriptConfig } = await import("./builds.mjs");
const { startServer } = await import("./server.mjs");

const outDir = `${cacheFolder}/dev`;
const platform = await startServer({ port: 0 });

/** Keeps the classic scripts built, serves them, and leaves every other unknown URL to the platform server. */
const platformPages = {
  name: "platform-pages",
  configureServer(server) {
    for (const [name, entry] of classicScripts()) {
      const config = scriptConfig(name, entry, {
        outDir,
        isHashed: false,
        minify: false,
        watch: {},
      });
      build(config).then((watcher) =>
        watcher.on("event", ({ code, result }) => {
          result?.close();
          if (code === "BUNDLE_END") server.ws.send({ type: "full-reload" });
        }),
      );
    }
    server.middlewares.use("/scripts", (request, response, next) => {
      const file = `${outDir}/scripts${new URL(request.url, "http://localhost").pathname}`;
      if (!existsSync(file)) return next();
      response.setHeader(
        "Content-Type",
        file.endsWith(".js") ? "text/javascript" : "application/json",
      );
      createReadStream(file).pipe(response);
    });
  },
};

/** All but what Vite serves itself: the page, its modules, and what they import. */
const platformAddresses =
  "^/(?!$|@|\\?|index\\.html|scripts/|node_modules/|\\.cache/|.*\\?import|[^?]*\\.(ts|css|svg|html|woff2)(\\?|$))";

const config = applicationConfig({ plugins: [platformPages] });
const server = await createServer({
  ...config,
  server: {
    host: "127.0.0.1",
    port,
    strictPort: true,
    proxy: { [platformAddresses]: { target: platform.url } },
  },
});
await server.listen();
console.log(`\nMervale Photo: http://localhost:${port}/\n${platform.account}`);
console.log("Reloads on every change. Ctrl-C ends it.");
endWith(() => Promise.all([server.close(), platform.close()]));
