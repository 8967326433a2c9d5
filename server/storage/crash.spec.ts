/*
 * Runs the bundled server as a process of its own, kills it amid parallel saves and starts it
 * again on the same folder. Every project whose id had reached the client must still be there.
 */
import { type ChildProcess, spawn } from "node:child_process";
import { once } from "node:events";
import { mkdtemp, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterEach, expect, it } from "vitest";
import { serverFolder } from "../../tools/folders.mjs";
import { bundleServer, fontFolder } from "../../tools/server.mjs";
import { sampleCustomer } from "../shop/sampleCustomer";
import { Client } from "../testing/Client";

let folder = "";
let server: ChildProcess | undefined;
afterEach(async () => {
  server?.kill("SIGKILL");
  await rm(folder, { recursive: true, force: true });
});

async function start(): Promise<Client> {
  const main = `${serverFolder}/main.js`;
  const application = join(await fontFolder(), "..");
  // Port 0 lets the system choose a free one, which is then read from the server's first output.
  const args = [main, "--port", "0", "--data", folder, "--application", application];
  server = spawn(process.execPath, args, { stdio: ["ignore", "pipe", "inherit"] });
  const [line] = await once(server.stdout!, "data");
  const client = await Client.open(/http:\S+/.exec(String(line))?.[0] ?? "");
  const { email, password } = sampleCustomer;
  await client.post("qem/user/login", { login: email, password });
  return client;
}

/** Two processes are started and a bundle is built: slow on a busy machine. */
const options = { timeout: 60_000 };

it(
  "loses nothing that was confirmed when the process is killed while it writes",
  options,
  async () => {
    folder = await mkdtemp(join(tmpdir(), "crash-"));
    await bundleServer();
    let client = await start();

    const confirmed: string[] = [];
    // The long design makes each write large, so that the kill is likelier to fall into one.
    const cartItem = { productId: 1011, quantity: 1, options: {}, design: "x".repeat(200_000) };
    // Calls itself without end; only a request that fails, once the server is gone, stops it.
    const save = async (name: string): Promise<void> => {
      const { id } = await client.post<{ id: string }>("qem/projects", { name, cartItem });
      confirmed.push(id);
      if (confirmed.length === 20) server?.kill("SIGKILL");
      await save(name);
    };
    // All four chains end in a rejection, which is expected here.
    await Promise.allSettled(["a", "b", "c", "d"].map(save));

    client = await start();
    for (const id of confirmed) {
      expect(await client.get(`qem/projects/tenzo/${id}`)).toMatchObject(cartItem);
    }
    // Listens before the signal is sent, so that the exit can't be missed. Code 0 with no signal
    // means that the server ended by itself.
    const stopped = once(server!, "exit");
    server?.kill("SIGTERM");
    expect(await stopped).toEqual([0, null]);
  },
);
