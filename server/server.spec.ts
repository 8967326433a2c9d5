import { mkdtemp, rm } from "node:fs/promises";
import { get } from "node:http";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { beforeAll, describe, expect, it } from "vitest";
import { fontFolder } from "../tools/server.mjs";
import { startServer } from "./server";
import { Client } from "./testing/Client";
import { startShop } from "./testing/startShop";

const shop = startShop();
let client: Client;
beforeAll(async () => {
  client = await Client.open(shop.url);
});

describe("a request", () => {
  it("finds its way through repeated slashes and unknown query members", async () => {
    expect(await client.get("//qem//user/salutations?__=7")).toEqual(["Madame", "Monsieur"]);
  });

  it("for a foreign host is refused", async () => {
    const status = await new Promise((resolve) =>
      get(shop.url, { headers: { host: "shop.example" } }, (answer) => resolve(answer.statusCode)),
    );
    expect(status).toBe(421);
  });

  it("that changes something needs the session's token", async () => {
    const forged = await client.fetch("qem/cart", { method: "DELETE" });
    expect(forged.status).toBe(403);
    await client.delete("qem/cart");
  });

  it.each([
    ["the shop's own page may write", "POST", () => shop.url.slice(0, -1), 200],
    ["another site's page may not", "POST", () => "https://shop.example", 403],
    ["a page without an address may not", "POST", () => "null", 403],
    ["another site's page may read", "GET", () => "https://shop.example", 200],
  ])("from %s", async (_, method, origin, status) => {
    const path = "device/0123456789abcdef/store/a?overwrite=true";
    const answer = await client.fetch(path, { method, headers: { origin: origin() } });
    expect(answer.status).toBe(status);
  });

  it("that stopped on its way has no answer for its repetition", async () => {
    const { csrfHeaderName, csrfToken } = await client.readState();
    const headers = { "content-type": "application/json", [`${csrfHeaderName}`]: `${csrfToken}` };
    const path = "qem/cart/item?requestId=stopped";
    const connection = new AbortController();
    const { signal } = connection;
    await new Promise<void>((resolve) => {
      const body = new ReadableStream({
        start: (stream) => stream.enqueue(new TextEncoder().encode('{"productId":')),
        // The beginning is sent.
        pull: () => resolve(),
      });
      const stopped = { method: "POST", headers, body, duplex: "half", signal } as const;
      client.fetch(path, stopped).catch(() => null);
    });
    const item = { productId: 1016, quantity: 1 };
    expect(await client.post(path, item)).toMatchObject(item);
    connection.abort();
  });

  it("that was refused may succeed when it comes again", async () => {
    const { csrfHeaderName, csrfToken } = await client.readState();
    const headers = { "content-type": "application/json", [`${csrfHeaderName}`]: `${csrfToken}` };
    const send = (productId: number) =>
      client.fetch("qem/cart/item?requestId=refused", {
        method: "POST",
        headers,
        body: JSON.stringify({ productId, quantity: 1 }),
      });
    expect((await send(-1)).ok).toBe(false);
    expect((await send(1016)).ok).toBe(true);
  });

  it.each([
    ["an unknown path", "GET", "qem/nothing/here", 404, "NOT_FOUND"],
    ["a name that no disk takes", "GET", `scripts/${"a".repeat(300)}`, 400, "BAD_REQUEST"],
    ["a missing product", "GET", "qem/portfolio/products/7", 404, "NOT_FOUND"],
    ["an account without a login", "GET", "qem/user/current", 401, "UNAUTHORIZED"],
    [
      "a member of every object",
      "GET",
      "qem/productDefinition/constructor/definition.json",
      404,
      "NOT_FOUND",
    ],
  ])("for %s is refused with an error record", async (_, method, path, status, type) => {
    expect(await client.refusal(method, path)).toMatchObject({ status, type });
  });
});

describe("the application", () => {
  it("is served for its own routes, but never in place of a missing file", async () => {
    for (const path of ["", "shop/products/books"]) {
      expect((await client.request("GET", path)).text).toContain("The application");
    }
    expect((await client.send("GET", "scripts/missing.js")).status).toBe(404);
  });

  it("comes packed, and its hashed files may be kept", async () => {
    const script = await client.fetch("scripts/app-0123abcd.js", {
      headers: { "accept-encoding": "gzip, br" },
    });
    expect(script.headers.get("content-encoding")).toBe("br");
    expect(script.headers.get("cache-control")).toContain("immutable");
    expect(await script.text()).toHaveLength(7000);

    const page = await client.request("GET", "");
    const again = await client.fetch("", {
      headers: { "if-none-match": page.headers.get("etag") ?? "" },
    });
    expect(again.status).toBe(304);
  });

  it("sends the copies that the build has packed, to those who can unpack them", async () => {
    const textFor = async (encoding: string) => {
      const headers = { "accept-encoding": encoding };
      return await (await client.fetch("scripts/packed.js", { headers })).text();
    };
    expect(await textFor("br")).toBe("/* packed by the build */");
    expect(await textFor("gzip")).toHaveLength(7000);
    expect(await textFor("identity")).toHaveLength(7000);
  });

  it("lends its files to the web edition's page", async () => {
    const path = "scripts/app-0123abcd.js";
    for (const folder of ["qem/vrxData", "qem-dyndata-local/lmx-unpacked"]) {
      expect((await client.request("GET", `${folder}/${path}`)).text).toHaveLength(7000);
    }
    expect((await client.send("GET", "qem/vrxData/scripts/missing.js")).status).toBe(404);
  });

  it("gives away nothing beside its folder", async () => {
    expect((await client.send("GET", "..%2fsecret.txt")).status).toBe(404);
    expect((await client.send("GET", "scripts/..%2f..%2fsecret.txt")).status).toBe(404);
  });
});

describe("a fault", () => {
  const path = "qem/user/countries";

  it("answers in the server's place, as often as asked", async () => {
    await client.request("POST", "test/faults", { path, times: 2, status: 503, body: "no JSON" });
    expect(await client.send("GET", path)).toMatchObject({ status: 503, text: "no JSON" });
    expect((await client.send("GET", path)).status).toBe(503);
    expect((await client.send("GET", path)).status).toBe(200);
  });

  it("can be asked for in tests only", async () => {
    const folder = await mkdtemp(join(tmpdir(), "shop-"));
    const folders = { dataFolder: folder, applicationFolder: folder };
    const server = await startServer({ ...folders, fontFolder: await fontFolder() });
    const { status } = await fetch(`${server.url}test/faults`, { method: "DELETE" });
    await server.close();
    await rm(folder, { recursive: true });
    expect(status).toBe(400);
  });

  it("cuts the connection", async () => {
    shop.faults.add({ path, drop: "before" });
    await expect(client.get(path)).rejects.toThrow("fetch failed");
    await client.get(path);
  });

  it("that answers late doesn't hold the server up when it ends", async () => {
    shop.faults.add({ path, delay: 60_000 });
    // Either may come in first: once one is answered, the other is known to be waiting.
    const requests = [client.get(path), client.get(path)];
    await Promise.race(requests);
    const outcomes = Promise.allSettled(requests);
    await shop.restart();
    expect((await outcomes).map(({ status }) => status).sort()).toEqual(["fulfilled", "rejected"]);
  });

  it("starts the server again, which knows its sessions still", async () => {
    const before = await client.readState();
    shop.faults.add({ path, restart: true });
    await expect(client.get(path)).rejects.toThrow("fetch failed");
    await expect.poll(() => client.readState().catch(() => null)).toEqual(before);
  });
});
