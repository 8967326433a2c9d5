import { mkdtemp, rm } from "node:fs/promises";
import { request } from "node:http";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { fontFolder, importServer, scalingScript } from "./server.mjs";

/** A POST here gives the caller a platform server of its own, over an empty data folder. */
const START = "/test/shop";
const SERVED =
  /^\/(qem\/|test\/(faults|changes)|device\/|kelo\/|cloudresources|errors|designContent\/|legal\/)/;
const COOKIE = "test-shop";

/**
 * Lets tests in the browser reach a real platform server under their own origin, as the application does.
 * Nothing starts before a test asks for it.
 */
export function testServer() {
  /** By port; the browser's cookie names it. Each cookie jar runs one test file after another. */
  const servers = new Map();
  let module;

  const start = async () => {
    module ??= importServer();
    const { startServer } = await module;
    const dataFolder = await mkdtemp(join(tmpdir(), "test-shop-"));
    const server = await startServer({
      dataFolder,
      applicationFolder: dataFolder,
      fontFolder: await fontFolder(),
      scalingScript,
      forTests: true,
    });
    const { port } = new URL(server.url);
    servers.set(port, async () => {
      await server.close();
      await rm(dataFolder, { recursive: true, force: true });
    });
    return port;
  };

  const closeAll = async () => {
    const running = [...servers.values()];
    servers.clear();
    await Promise.all(running.map((close) => close()));
  };

  const answer = async (call, response) => {
    if (call.url === START) {
      const used = portOf(call);
      const close = servers.get(used);
      servers.delete(used);
      await close?.();
      response.setHeader("set-cookie", `${COOKIE}=${await start()}; Path=/; HttpOnly`);
      response.writeHead(204).end();
      return;
    }
    const port = portOf(call);
    if (!servers.has(port)) {
      response.writeHead(503).end(`No server has been started: POST ${START} first`);
      return;
    }
    // With the caller's host: the server writes its URLs for it.
    const { method, url: path, headers } = call;
    const forwarded = request({ host: "127.0.0.1", port, method, path, headers }, (result) => {
      response.writeHead(result.statusCode, result.headers);
      result.pipe(response);
    });
    forwarded.on("error", () => cut(response));
    call.on("aborted", () => forwarded.destroy());
    call.pipe(forwarded);
  };

  return {
    name: "test-server",
    configureServer(vite) {
      vite.middlewares.use((call, response, next) => {
        if (call.url !== START && !SERVED.test(call.url)) return next();
        answer(call, response).catch(next);
      });
      const close = vite.close.bind(vite);
      vite.close = async () => {
        await closeAll();
        await close();
      };
    },
  };
}

/** Browsers repeat a request whose connection ends before any answer: let an answer begin. */
function cut(response) {
  if (!response.headersSent) response.writeHead(200, { "content-length": 1 });
  response.flushHeaders();
  setImmediate(() => response.destroy());
}

function portOf(call) {
  return new RegExp(`\\b${COOKIE}=(\\d+)`).exec(call.headers.cookie ?? "")?.[1];
}
