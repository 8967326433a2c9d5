import { mkdtemp, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { beforeAll, expect, it, onTestFinished, vi } from "vitest";
import type { ProjectDescriptorRecord } from "../../src/qem/records/projects";
import { sampleCustomer } from "../shop/sampleCustomer";
import { Files } from "../storage/Files";
import { Records } from "../storage/Records";
import { Client } from "../testing/Client";
import { startShop } from "../testing/startShop";
import { Projects } from "./Projects";

const shop = startShop();
let client: Client;
beforeAll(async () => {
  client = await Client.open(shop.url);
  const { email, password } = sampleCustomer;
  await client.post("qem/user/login", { login: email, password });
});

const cartItem = {
  id: 0,
  productId: 1003,
  groupId: 1003,
  quantity: 1,
  options: { pagecount: "24" },
  project: { background: "qem:/resources/SMP/backgrounds/pois" },
};
const create = (name: string) =>
  client.post<ProjectDescriptorRecord>("qem/projects", {
    name,
    description: "",
    cartItem,
    thumbnailDataUrl: "data:image/png;base64,iVBORw0KGgo=",
  });

it("keeps a design through changes and a restart", async () => {
  const before = Date.now();
  const { id, ...made } = await create("Été en Bretagne");
  expect(made).toMatchObject({ productId: 1003, productGroupId: 1003, expiration: -1 });
  expect(made.lastModified).toBeGreaterThanOrEqual(before);

  const changed = { ...cartItem, project: { pages: "x".repeat(3_000_000) } };
  await client.put(`qem/projects/${id}`, { cartItem: changed, thumbnailDataUrl: null });
  await client.put(`qem/projects/${id}/description`, "Trois semaines de pluie");
  await shop.restart();

  const [listed] = await client.get<ProjectDescriptorRecord[]>("qem/projects");
  expect(listed).toMatchObject({
    id,
    name: "Été en Bretagne",
    description: "Trois semaines de pluie",
  });
  expect(await client.get(`qem/projects/tenzo/${id}`)).toEqual(changed);

  await client.delete(`qem/projects/${id}`);
  expect(await client.get("qem/projects")).toEqual([]);
});

it("shows the thumbnail and names the resources of a design", async () => {
  const { id } = await create("Avec aperçu");
  const preview = await client.request("GET", `qem/projects/${id}/preview`);
  expect(preview.headers.get("content-type")).toBe("image/png");
  expect(await client.get(`qem/projects/${id}/resources`)).toEqual({
    backgroundUris: [cartItem.project.background],
    clipartUris: [],
    decoEffectGroupIds: [],
  });
});

it("hides designs from other customers, and tells them from those that are gone when they are saved", async () => {
  const { id } = await create("Privé");
  const other = await Client.open(shop.url);
  expect((await other.refusal("GET", `qem/projects/tenzo/${id}`)).status).toBe(401);
  await other.post("qem/user/current", { email: "x@example.org", address: sampleCustomer });
  expect((await other.refusal("GET", `qem/projects/tenzo/${id}`)).status).toBe(404);
  expect(await other.get("qem/projects")).toEqual([]);

  const save = (name: string) =>
    other.refusal("PUT", `qem/projects/${name}`, { cartItem, thumbnailDataUrl: null });
  expect((await save(id)).status).toBe(403);
  expect((await other.refusal("DELETE", `qem/projects/${id}`)).status).toBe(403);
  expect((await save("gone")).status).toBe(404);
});

it("keeps a name that is given while the design is being saved", async () => {
  let finishWriting = () => {};
  const folder = await mkdtemp(join(tmpdir(), "projects-"));
  onTestFinished(() => rm(folder, { recursive: true }));
  const files = await Files.open(join(folder, "designs"));
  const projects = new Projects(await Records.open(folder), files);
  const content = { cartItem, thumbnailDataUrl: null };
  const { id } = await projects.create("marie", "Été", "", content);

  vi.spyOn(files, "write").mockReturnValue(new Promise((resolve) => (finishWriting = resolve)));
  const saving = projects.save("marie", id, content);
  await projects.describe("marie", id, { name: "Automne" });
  finishWriting();
  expect((await saving).name).toBe("Automne");
});
