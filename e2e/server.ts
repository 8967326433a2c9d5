import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { startServer } from "../tools/server.mjs";

/** One platform server for all tests: each test is a customer of its own, with a session of its own. */
export default async function startPlatform(): Promise<() => Promise<void>> {
  const dataFolder = mkdtempSync(join(tmpdir(), "platform-"));
  const server = await startServer({ dataFolder, forTests: true });
  process.env.BASE_URL = server.url;
  return async () => {
    await server.close();
    rmSync(dataFolder, { recursive: true });
  };
}
