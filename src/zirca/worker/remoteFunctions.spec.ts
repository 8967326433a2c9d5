/*
 * Tests remote calls from end to end with a real worker, and the choice of client, the message
 * handling and the pool with stubs and ports. The stubs answer with their name or number, so a
 * result shows where the call ran.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { IllegalStateError } from "../errors";
import { functions } from "../testing/workerFunctions";
import type { FunctionClient } from "./FunctionClient";
import { MessageFunctionClient } from "./MessageFunctionClient";
import { MessageFunctionServer } from "./MessageFunctionServer";
import { PoolFunctionClient } from "./PoolFunctionClient";
import { createRemoteFunctions, type RemoteFunctions } from "./remoteFunctions";
import { getTransferables, transfer } from "./transferable";
import { WorkerFunctionClient } from "./WorkerFunctionClient";

const script = new URL("../testing/workerFunctions.ts", import.meta.url);

describe("functions in a worker", () => {
  let client: WorkerFunctionClient;
  let remote: RemoteFunctions<typeof functions>;

  beforeEach(() => {
    client = new WorkerFunctionClient(script, { type: "module" });
    remote = createRemoteFunctions(functions).connect(client);
  });

  afterEach(() => {
    client.close();
  });

  it("run there, and locally once disconnected", async () => {
    expect(await remote.isInWorker()).toBe(true);
    remote.disconnect();
    expect(await remote.isInWorker()).toBe(false);
  });

  it("get buffers copied, or moved where they are marked", async () => {
    // The calls are not awaited before the lengths are read: posting a marked buffer detaches it
    // at once, which leaves length 0, while the copied one keeps its 2 bytes.
    const [copied, moved] = [new Uint8Array([1, 2]), transfer(new Uint8Array([3, 4]))];
    const sums = [remote.sum(copied), remote.sum(moved)];
    expect([copied.length, moved.length]).toEqual([2, 0]);
    expect(await Promise.all(sums)).toEqual([3, 7]);
    // New image data is all zeros, so inverting gives 255 in each of the four channels.
    const { data } = await remote.invert(transfer(new ImageData(1, 1)));
    expect([...data]).toEqual([255, 255, 255, 255]);
  });

  it("call back", async () => {
    // The functions sit inside objects in a list, so this also covers the search for callbacks at
    // depth.
    const jobs = [1, 2].map((value) => ({ value, run: (factor: number) => factor * 10 }));
    expect(await remote.mapAll(jobs)).toEqual([10, 20]);
  });

  // The cases fail at different places. An empty message falls back to the error's own text.
  // `toString` is inherited, and only own functions are served. A result that can't be cloned
  // makes the reply throw, and the error text is sent instead. A symbol already fails while the
  // request is posted. A broken worker sends no reply, so its error event has to fail the call.
  it.each<[string, () => Promise<unknown>, string]>([
    ["fails", () => remote.fail("damaged"), "damaged"],
    ["fails without a message", () => remote.fail(""), "TypeError"],
    ["is missing", () => client.call("toString"), "There is no remote function 'toString'"],
    ["gives what can't be sent", () => remote.returnFunction(), "could not be cloned"],
    ["takes what can't be sent", () => client.call("sum", Symbol("s")), "could not be cloned"],
    ["breaks the worker", () => remote.breakDown(), "out of memory"],
  ])("answer when one %s", async (_, call, message) => {
    await expect(call()).rejects.toThrow(message);
  });

  it("fail when the worker is closed", async () => {
    await remote.isInWorker();
    // The expectation is attached before the worker is closed, so the rejection finds its handler
    // in place.
    const call = expect(remote.never()).rejects.toThrow("Worker is closed");
    remote.disconnect(true);
    await call;
    await expect(client.call("isInWorker")).rejects.toThrow("Worker is closed");
  });

  it("fail when the script can't be loaded", async () => {
    const broken = new WorkerFunctionClient("data:text/javascript,throw new Error('old browser')");
    await expect(broken.call("sum")).rejects.toThrow("old browser");
    // The second call comes after the failure. It is rejected with the kept error, as it would
    // otherwise wait for a reply that can't come.
    await expect(broken.call("sum")).rejects.toThrow("old browser");
  });
});

describe("the choice between client and local function", () => {
  function connectTo(features: readonly string[]): FunctionClient {
    return {
      supports: (feature) => features.includes(feature),
      call: async (name) => `remote ${name}`,
      close: vi.fn(),
    };
  }

  // `both` goes to the client only if it supports "a" and "b"; `none` asks for nothing and is
  // remote in either case.
  it.each([
    ["supports everything", ["a", "b"], ["remote both", "remote none"]],
    ["lacks a feature", ["a"], ["local both", "remote none"]],
  ])("with a client that %s", async (_, features, expected) => {
    const remote = createRemoteFunctions(
      { both: () => "local both", none: () => "local none" },
      { both: ["a", "b"], none: [] },
    );
    remote.connect(connectTo(features));
    expect([await remote.both(), await remote.none()]).toEqual(expected);
  });

  it("leaves clients open unless asked, and fails without both", async () => {
    const [first, second] = [connectTo([]), connectTo([])];
    // Given names alone, there is no local function to fall back to once the client is gone.
    const remote = createRemoteFunctions<{ ping: () => string }>(["ping"]);
    // The second client replaces the first without closing it.
    remote.connect(first).connect(second);
    expect(await remote.ping()).toBe("remote ping");
    remote.disconnect(false);
    await expect(remote.ping()).rejects.toThrow(
      new IllegalStateError("Remote function is not connected to a client"),
    );
    remote.connect(second).disconnect(true);
    expect(first.close).not.toHaveBeenCalled();
    expect(second.close).toHaveBeenCalledOnce();
  });
});

it("serves a port until it is closed, and ignores other messages", async () => {
  const { port1, port2 } = new MessageChannel();
  const ping = vi.fn(() => "pong");
  const server = new MessageFunctionServer({ "": ping }).start(port1);
  // Neither message is a request: one is no object, the other has no sender. Messages of a port
  // arrive in order, so both have been passed over when "pong" comes back.
  port2.postMessage("hello");
  port2.postMessage({ args: [] });
  expect(await new MessageFunctionClient(port2).call("")).toBe("pong");
  // Starting again first removes the earlier listener. If it stayed, `close` would leave it behind
  // and `ping` would run a second time.
  server.start(port1).close();

  void new MessageFunctionClient(port2).call("");
  // This listener is added last, so a server that still listened would have called `ping` before
  // the promise resolves.
  const arrived = new Promise((resolve) => port1.addEventListener("message", resolve));
  await arrived;
  expect(ping).toHaveBeenCalledOnce();
  port1.close();
});

it("finds each transferable once, at any depth", () => {
  const bytes = new Uint8Array(2);
  const image = new ImageData(1, 1);
  const { port1 } = new MessageChannel();
  // The buffer is reached through `bytes` and again directly, but is listed once, at its first
  // place. Null and text add nothing.
  const found = getTransferables({ list: [bytes, { port1 }] }, bytes.buffer, image, null, "text");
  expect(found).toEqual([bytes.buffer, port1, image.data.buffer]);
});

it("spreads calls over a pool by load", async () => {
  const ends: ((value: string) => void)[] = [];
  const calls: string[] = [];
  let clients = 0;
  const pool = new PoolFunctionClient(
    () => {
      const client = clients++;
      return {
        supports: (feature) => feature === String(client),
        call: (name) => {
          calls.push(`${name}${client}`);
          return new Promise((resolve, reject) => {
            // Each call hangs until its entry in `ends` is called, in the order of starting; an
            // empty text makes it fail.
            ends.push((value) => (value ? resolve(value) : reject(new Error("failed"))));
          });
        },
        close: () => {},
      };
    },
    { clients: 2, concurrency: 0 },
  );
  // A concurrency of 0 is raised to 1, so two clients run 2 calls at most. Only client 0 is asked
  // for features.
  expect([pool.supports("0"), pool.supports("1"), pool.getMaxRunningCalls()]).toEqual([
    true,
    false,
    2,
  ]);

  // "a" goes to client 0 and "b" to the idle client 1. Both then have a load of 1, so "c" goes to
  // the earlier one and waits there.
  const results = ["a", "b", "c"].map((name) => pool.call(name));
  await expect.poll(() => calls).toEqual(["a0", "b1"]);
  expect([pool.getRunningCalls(), pool.getWaitingCalls(), pool.getFinishedCalls()]).toEqual([
    2, 1, 3,
  ]);
  // The failure frees client 0 for "c". Both loads are 1 again, which makes the first client the
  // best.
  ends[0]("");
  await expect(results[0]).rejects.toThrow("failed");
  await expect.poll(() => calls).toEqual(["a0", "b1", "c0"]);
  expect([pool.getFailedCalls(), pool.getBestClient()]).toEqual([1, pool.getClients()[0]]);
  // A pool is a client itself and can stand behind another pool.
  expect(new PoolFunctionClient(() => pool, { clients: 0 }).getClients()).toHaveLength(1);
});
