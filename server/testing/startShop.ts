/*
 * Runs a real server around the tests of the file that calls this, in a temporary folder that is
 * removed afterwards. The handle is returned at once, but its members have values only after the
 * first hook has run.
 */
import { mkdir, mkdtemp, rm, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { brotliCompressSync } from "node:zlib";
import { afterAll, beforeAll } from "vitest";
import { fontFolder, scalingScript } from "../../tools/server.mjs";
import { type RunningServer, startServer } from "../server";

/** A server for the tests of one file, over an empty data folder and a page in place of the application. */
export function startShop(): RunningServer {
  let server: RunningServer | undefined;
  let folder = "";

  beforeAll(async () => {
    folder = await mkdtemp(join(tmpdir(), "shop-"));
    const applicationFolder = join(folder, "application");
    await mkdir(join(applicationFolder, "scripts"), { recursive: true });
    await writeFile(join(folder, "secret.txt"), "not for the public");
    await writeFile(join(applicationFolder, "index.html"), "<title>The application</title>");
    await writeFile(join(applicationFolder, "scripts/app-0123abcd.js"), "void 0;".repeat(1000));
    await writeFile(join(applicationFolder, "scripts/packed.js"), "void 0;".repeat(1000));
    // The packed copy holds other text than the plain script, so the content of an answer tells
    // which of the two was served.
    await writeFile(
      join(applicationFolder, "scripts/packed.js.br"),
      brotliCompressSync("/* packed by the build */"),
    );
    server = await startServer({
      dataFolder: join(folder, "data"),
      applicationFolder,
      fontFolder: await fontFolder(),
      scalingScript,
      forTests: true,
    });
  });

  afterAll(async () => {
    await server?.close();
    await rm(folder, { recursive: true, force: true });
  });

  // The hooks run after this returns, so the proxy looks up each member at the moment of use.
  return new Proxy({} as RunningServer, {
    get: (_, name) => server?.[name as keyof RunningServer],
  });
}
