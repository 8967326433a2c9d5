/*
 * Tests a running shop server from outside, through one client that is opened before the first
 * test. The catalogue fetched there is shared, and the tests only read it and follow its
 * references: from categories to products, from product types to presentation models, from
 * definitions to packages and their resources. Client.get and Client.request throw at a status of
 * 400 or more, so a bare awaited call already asserts that the resource is served.
 */
import { beforeAll, expect, it } from "vitest";
import type { CatalogueRecord, PricePortfolioRecord } from "../../src/qem/records/catalogue";
import type {
  PresentationModelRecord,
  PresentationNodeRecord,
  ShopPortfolioRecord,
} from "../../src/qem/records/presentation";
import { Client } from "../testing/Client";
import { startShop } from "../testing/startShop";

const shop = startShop();
let client: Client;
let catalogue: CatalogueRecord;
beforeAll(async () => {
  client = await Client.open(shop.url);
  catalogue = await client.get("qem/portfolio");
});

/**
 * A function rather than a list, since the catalogue is only assigned in beforeAll, after the
 * module itself has run.
 */
const onSale = () => catalogue.products.filter(({ state }) => state !== "EXPIRED");

/** All texts behind a member's name, at any depth. */
function valuesOf(value: unknown, name: string): readonly string[] {
  // The check for null is needed because its typeof is "object" too. Arrays pass and are walked by
  // index; everything else ends the search without texts.
  if (typeof value !== "object" || value === null) return [];
  // A member of the right name that is no text is searched further: for "id", { id: "a", sub: [{
  // id: "b" }] } gives ["a", "b"].
  return Object.entries(value).flatMap(([key, member]) =>
    key === name && typeof member === "string" ? [member] : valuesOf(member, name),
  );
}

it("puts every product into a category and shows both", async () => {
  // A product may stand in several categories, hence the Set. Equality works both ways: no product
  // on sale lacks a category, and no category lists an expired one.
  const sold = catalogue.categories.flatMap(({ productIds }) => productIds);
  expect([...new Set(sold)].toSorted()).toEqual(
    onSale()
      .map(({ id }) => id)
      .toSorted(),
  );

  const types = [
    "teaser_startPage",
    ...catalogue.categories.map(({ name }) => `category_${name}`),
    ...catalogue.products.map(({ type }) => type),
  ];
  // Takes the node's own urls first, then those of its children, down to the leaves.
  const images = ({ resources, children }: PresentationNodeRecord): readonly string[] => [
    ...valuesOf(resources, "url"),
    ...children.flatMap(images),
  ];
  for (const type of types) {
    const model = await client.get<PresentationModelRecord>(
      `qem/presentationResources/model/${type}`,
    );
    for (const url of images(model.rootNode)) {
      // Stands in for the application, which would fill in the size: "a/%X%/%Y%" is requested as
      // "a/300/300".
      const { text } = await client.request("GET", url.replaceAll(/%[A-Z]+%/g, "300"));
      expect(text).toMatch(/^<svg /);
    }
  }
});

it("serves the application under the names of its variants, each with its own preferences", async () => {
  const { branding } = await client.get<{ branding: object }>("as/navigation/vrx-preferences.json");
  expect(branding).toMatchObject({
    featureToggles: { enableShopNavigation: true, tenzoFrames: true },
  });
  // Uses the plain fetch, so that a 404 is a value to compare instead of an error, and doesn't
  // follow redirects, so that the 303 itself is seen.
  const status = async (path: string) =>
    (await fetch(shop.url + path, { redirect: "manual" })).status;
  // Every plain object inherits a member "constructor", so this name would be found if variants
  // were looked up without asking for own keys.
  const paths = ["as/plum/", "as/plum", "as/constructor/", "as/nobody/vrx-preferences.json"];
  expect(await Promise.all(paths.map(status))).toEqual([200, 303, 404, 404]);
});

it("shows the branding's categories, each of them known", async () => {
  const { branding } = await client.get<{ branding: { productCategories: unknown } }>(
    "vrx-preferences.json",
  );
  const names = catalogue.categories.map(({ name }) => name);
  expect(valuesOf(branding.productCategories, "id").toSorted()).toEqual(names.toSorted());
});

it("names the same prices in the catalogue, the price list and the shop pages", async () => {
  const { products } = await client.get<PricePortfolioRecord>("qem/priceportfolio");
  const { items } = await client.get<ShopPortfolioRecord>("qem/shopportfolio");
  for (const { id, productPrice } of onSale()) {
    expect(products.find((product) => product.id === id)?.productPrice).toEqual(productPrice);
    // One product can have several items with different options, and the catalogue names the
    // cheapest. Without items Math.min gives Infinity, so a product that the shop pages leave out
    // fails here too.
    const lowest = Math.min(
      ...items.filter((item) => item.productId === id).map((item) => item.productPrice.price),
    );
    expect(lowest).toBe(productPrice.price);
  }
});

it("has a definition for every product that is designed, with all that it refers to", async () => {
  for (const { definitionId, tags } of catalogue.products) {
    if (tags.includes("qem_metadata.tenzo_product")) {
      await client.get(`qem/productDefinition/${definitionId}/definition.json`);
    }
    if (!tags.includes("qem_metadata.composition_product")) continue;
    const definition = await client.get<{ packages: unknown }>(
      `qem/products/definition/${definitionId}`,
    );
    for (const drawing of valuesOf(definition, "location")) {
      const { text } = await client.request("GET", drawing.replace("%SIZE%", "512"));
      expect(text).toMatch(/^<svg /);
    }
    for (const uri of valuesOf(definition.packages, "uri")) {
      // Turns "qem:/a/b" into the path "qem/vrx/a/b".
      const content = await client.get(uri.replace("qem:", "qem/vrx"));
      for (const resource of valuesOf(content, "uri")) {
        await client.get(resource.replace("qem:", "qem/vrx"));
        if (/background|clipart/.test(resource)) {
          // The image is asked for by the resource's original uri, as a parameter, not by the path
          // made from it above.
          await client.get(`qem/vrx/resourceImage?uri=${encodeURIComponent(resource)}&size=64`);
        }
      }
      for (const group of valuesOf(content, "groupId")) {
        await client.get(`qem/vrx/resources/decoEffectGroup/${group}`);
      }
    }
  }
});

it("offers design content that holds together", async () => {
  const { designContent } = await client.get<{ designContent: { artifactUrl: string } }>(
    "designContent/config/99600055",
  );
  // The client puts the server's url in front of each path, so it has to be cut off the absolute
  // address first.
  const path = designContent.artifactUrl.slice(shop.url.length);
  const artifact = await client.get<{
    designElements: Record<string, readonly { id: string }[]>;
    layouts: readonly { id: string }[];
    categories: readonly { content: Record<string, readonly string[]> }[];
  }>(path);

  for (const name of new Set(valuesOf(artifact.designElements, "url"))) {
    const { text } = await client.request("GET", path.replace("artifact.json", name));
    // Images arrive decoded as text. "PNG" follows one unreadable character and "JFIF" six, so
    // both lie within the first twelve; only "<svg " has to be at the very start.
    expect(text.slice(0, 12)).toMatch(/^<svg |PNG|JFIF/);
  }
  const ids = new Set(valuesOf(artifact, "id"));
  const used = [
    ...valuesOf(artifact.layouts, "stickerId"),
    ...valuesOf(artifact.layouts, "frameId"),
    ...valuesOf(artifact.layouts, "image"),
    ...artifact.categories.flatMap(({ content }) => Object.values(content).flat()),
  ];
  // Compared with an empty list, so that a failure names the unknown ids.
  expect(used.filter((id) => !ids.has(id))).toEqual([]);
});
