/*
 * Registers the shop's HTTP answers on the router it is given: preferences, catalogue data,
 * prices, presentation models, design definitions, drawings and legal pages. What does not depend
 * on the request, such as the price version, is worked out once during registration and shared by
 * later calls, while drawings are made for each request. A handler typically looks up an id from
 * the URL, throws a not-found failure if nothing answers to it, and wraps the result as JSON, a
 * file or HTML.
 */
import { createHash } from "node:crypto";
import { version } from "../../package.json";
import { paths } from "../../src/qem/core/paths";
import { FOREVER, file, html, json } from "../http/Answer";
import { badRequest, notFound } from "../http/Failure";
import { escapeHtml, page } from "../http/pages";
import type { Router } from "../http/Router";
import type { Fonts } from "../text/Fonts";
import type { Catalogue } from "./Catalogue";
import { drawPaymentLogos } from "./drawings/paymentLogos";
import { draw } from "./drawings/products";
import { legalPages } from "./legal";
import { definitionFiles } from "./newer/definitionFiles";
import { definitions } from "./newer/definitions";
import { designArtifact, designRevision, drawDesignFile } from "./newer/designContent";
import { paintDesignFile } from "./newer/paintings";
import { drawCalendarSheet } from "./older/calendar";
import { olderDefinitions } from "./older/definitions";
import { drawTile } from "./older/effects";
import { decoEffectGroups, resources, workflows } from "./older/resources";
import { preferencesFor } from "./preferences";
import { presentationModel } from "./presentation";
import { shopPortfolio } from "./shopPortfolio";
import { variantPreferences } from "./variants";

const SVG = "image/svg+xml";

/** An own member: ids come from outside and may be named like a built-in one. */
function entryOf<T>(entries: Readonly<Record<string, T>>, id: string, what: string): T {
  // With the id "toString", a plain lookup would find the inherited function and pass the
  // undefined test below.
  const entry = Object.hasOwn(entries, id) ? entries[id] : undefined;
  if (entry === undefined) throw notFound(`There is no ${what} "${id}"`);
  return entry;
}

export function addShopRoutes(router: Router, catalogue: Catalogue, fonts: Fonts): void {
  const { portfolio, presentation, design } = paths;

  router.get("vrx-preferences.json", (call) => json(preferencesFor(`${call.origin}/`)));
  router.get("as/:name/vrx-preferences.json", (call) => {
    const preferences = variantPreferences(call.param("name"), `${call.origin}/`);
    if (!preferences) throw notFound(`There is no variant "${call.param("name")}"`);
    return json(preferences);
  });
  // Taken when the routes are added, so both addresses report the same timestamp until the next
  // start.
  const info = { version, build: { timestamp: new Date().toISOString() } };
  router.get("vrx-app-info.json", () => json(info));
  router.get("as/:name/vrx-app-info.json", () => json(info));

  router.get(portfolio.catalogue, () => json(catalogue.record));
  router.get(portfolio.products, () => json(catalogue.record.products));
  router.get(portfolio.tagProductIds, () => json(catalogue.tagProductIds));
  router.get(portfolio.shop, () => json(shopPortfolio));

  router.get(portfolio.product(":id"), (call) => json(catalogue.get(Number(call.param("id")))));

  router.post(portfolio.products, async (call) => {
    const ids = await call.json();
    if (!Array.isArray(ids)) throw badRequest("Expected a list of product ids");
    // Unknown ids drop out, while order and repeats stay: if 999 is unknown, [3, 999, 3] yields
    // product 3 twice. Callers must match by product, not by position.
    return json(ids.map((id) => catalogue.find(Number(id))).filter((product) => !!product));
  });

  const prices = catalogue.prices;
  // Hashing the content keeps the version equal across restarts while the prices serialise alike.
  // It is computed once, so the prices must not change after this.
  const priceVersion = createHash("sha256").update(JSON.stringify(prices)).digest("hex");
  router.get(portfolio.prices, () => json({ version: priceVersion, ...prices }));
  router.get(portfolio.pricesVersion, () => json({ version: priceVersion }));

  const productTypes = catalogue.record.products.map(({ type }) => type);
  router.get(presentation.model(":type"), (call) => {
    const type = call.param("type");
    const model = presentationModel(type, productTypes);
    if (!model) throw notFound(`There is no presentation of "${type}"`);
    return json(model);
  });

  // Drawings have no pixels: one answer serves every size.
  router.get(presentation.image(":id"), (call) => {
    const drawing = draw(call.param("id"), fonts);
    if (!drawing) throw notFound(`There is no drawing "${call.param("id")}"`);
    return file(SVG, drawing);
  });

  router.get(design.productDefinition(":id*"), (call) =>
    json(entryOf(definitions, call.param("id"), "product definition")),
  );

  // Serves the files that lie beside a definition, by swapping the last part of its path for a
  // name.
  router.get(design.productDefinition(":id*").replace("definition.json", ":name"), (call) => {
    const files = entryOf(definitionFiles, call.param("id"), "product definition with files");
    // The entry found is a function that builds the answer from the fonts, hence the second call.
    return entryOf(files, call.param("name"), "file")(fonts);
  });

  router.get(design.olderDefinition(":id"), (call) =>
    json(entryOf(olderDefinitions, call.param("id"), "product definition")()),
  );

  router.get(`${design.resources}/:uri*`, (call) => {
    const uri = `qem:/resources/${call.param("uri")}`;
    const resource = resources.get(uri);
    if (!resource) throw notFound(`There is no resource ${uri}`);
    return json(resource);
  });

  router.get(design.decoEffectGroup(":id"), (call) =>
    json(entryOf(decoEffectGroups, call.param("id"), "group of effects")),
  );

  router.get(design.workflows, () => json(workflows));

  router.get(design.resourceImage("", 0), (call) => {
    const uri = call.query.get("uri") ?? "";
    // "qem:/resources/cliparts/star-1" gives kind "cliparts" and name "star-1", which is then
    // drawn as "star-1.svg". If nothing matches, the empty list leaves kind undefined and name
    // empty.
    const [, kind, name = ""] = /\/(backgrounds|cliparts|views)\/([\w-]+)$/.exec(uri) ?? [];
    // Tiles come first because they are recognised by the whole uri; only null or undefined passes
    // on to the drawings by name.
    const drawing =
      drawTile(uri) ??
      (kind === "views" ? drawCalendarSheet(name, fonts) : drawDesignFile(`${name}.svg`, fonts));
    if (!drawing) throw notFound(`There is no picture of ${uri}`);
    return file(SVG, drawing);
  });

  const designFolder = `designContent/${designRevision}`;
  // The operator is not read: each one gets the current revision and the address of its artifact.
  router.get("designContent/config/:operator", (call) =>
    json({
      designContent: {
        accountId: "mervale",
        revision: designRevision,
        artifactUrl: `${call.origin}/${designFolder}/artifact.json`,
      },
    }),
  );
  // The revision is part of the address, so the content may change only together with
  // designRevision; otherwise kept copies would go stale.
  router.get(`${designFolder}/artifact.json`, () =>
    file("application/json; charset=utf-8", designArtifact, FOREVER),
  );
  // Under every revision: saved designs keep the URLs of their own time.
  router.get("designContent/:revision/:name", async (call) => {
    // The revision in the URL is ignored, and a painting wins over a drawing of the same name.
    const painting = await paintDesignFile(call.param("name"));
    if (painting) return file(painting.mimeType, painting.bytes);
    const drawing = drawDesignFile(call.param("name"), fonts);
    if (!drawing) throw notFound(`There is no design element "${call.param("name")}"`);
    return file(SVG, drawing);
  });

  router.get("paymentImage", () => file(SVG, drawPaymentLogos(fonts)));

  router.get("legal/:name", (call) => {
    const [title, text] = entryOf(legalPages, call.param("name"), "page");
    // The text is put into markup, where an unescaped "<" could open a tag.
    return html(page(title, `<p>${escapeHtml(text)}</p>`));
  });
}
