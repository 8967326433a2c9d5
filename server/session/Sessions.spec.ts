import { mkdtemp, readdir, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { beforeEach, expect, it, onTestFinished } from "vitest";
import { fontFolder } from "../../tools/server.mjs";
import { startServer } from "../server";
import { sampleCustomer } from "../shop/sampleCustomer";
import { Client } from "../testing/Client";
import { startShop } from "../testing/startShop";

const shop = startShop();
let visitor: Client;
const mug = { productId: 1011, quantity: 1, options: {} };
beforeEach(async () => {
  visitor = await Client.open(shop.url);
  await visitor.post("qem/cart/item", mug);
});

const { email: login, password } = sampleCustomer;

it("leave nothing on the disk before they hold something", async () => {
  const folder = await mkdtemp(join(tmpdir(), "sessions-"));
  const folders = { dataFolder: folder, applicationFolder: folder };
  const server = await startServer({ ...folders, fontFolder: await fontFolder() });
  onTestFinished(async () => {
    await server.close();
    await rm(folder, { recursive: true });
  });
  const client = await Client.open(server.url);
  // So does the application when it starts.
  const { clientId } = await client.readState();
  await client.post("qem/cart/clientId", { clientId });
  await client.post("qem/session/locale?locale=fr_FR");
  expect(await readdir(join(folder, "sessions"))).toEqual([]);
  await client.post("qem/user/login", { login, password });
  expect(await readdir(join(folder, "sessions"))).toHaveLength(1);
});

it("keep a visitor's cart through a restart", async () => {
  await shop.restart();
  expect(await visitor.get("qem/cart")).toMatchObject({ items: [mug] });
});

it("lose a cart that somebody else takes with a login", async () => {
  const { clientId } = await visitor.readState();
  const customer = await Client.open(shop.url);
  await customer.post("qem/cart/clientId", { clientId });
  await customer.post("qem/user/login", { login, password });
  expect(await customer.get("qem/cart")).toMatchObject({ items: [mug] });
  expect(await visitor.get("qem/cart")).toMatchObject({ items: [] });
});
