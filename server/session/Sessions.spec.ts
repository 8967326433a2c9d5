import { mkdtemp, readdir, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { beforeEach, describe, expect, it, onTestFinished } from "vitest";
import type { ShopLocationRecord } from "../../src/qem/records/checkout";
import type { NodeRecord } from "../../src/qem/records/storage";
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

describe("the pick-up shop and the online albums of a visitor who logs in", () => {
  beforeEach(async () => {
    const account = { login: [login], password: [password] };
    await visitor.post("qem/storageservice/performFunction?function=nuage.login", account);
    await visitor.post("qem/checkout/shopLocation", { id: "nantes" });
    await visitor.post("qem/user/login", { login, password });
  });

  it.each([
    [
      "stay, whatever the customer does in another browser",
      async () => {
        const other = await Client.open(shop.url);
        await other.post("qem/user/login", { login, password });
        await other.post("qem/user/logout");
      },
      ["nantes", 1],
    ],
    ["go with the logout", () => visitor.post("qem/user/logout"), [undefined, 0]],
    [
      "are not for whoever logs in next",
      async () => {
        const other = { login: "anne@example.org", password: "un mot de passe" };
        const { password: newPassword } = other;
        await (await Client.open(shop.url)).post("qem/user/current", {
          email: other.login,
          address: { lastName: "Petit", street: "3 rue Haute", zip: "44000", city: "Nantes" },
          password: { newPassword, confirmPassword: newPassword },
        });
        await visitor.post("qem/user/login", other);
      },
      [undefined, 0],
    ],
  ])("%s", async (_, change, expected) => {
    await change();
    const location = await visitor.get<ShopLocationRecord | null>("qem/checkout/shopLocation");
    const [service] = await visitor.get<NodeRecord[]>("qem/storageservice/nodes");
    expect([location?.id, service?.childItemsCount]).toEqual(expected);
  });
});
