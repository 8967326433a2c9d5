import { paths } from "../../src/qem/core/paths";
import { REQUEST_ID } from "../../src/qem/records/session";
import { empty, json } from "../http/Answer";
import { isRecord } from "../http/Call";
import { badRequest, notFound } from "../http/Failure";
import type { Router } from "../http/Router";
import type { Sessions } from "../session/Sessions";
import type { Catalogue } from "../shop/Catalogue";
import type { Carts } from "./Carts";
import { priceCart, priceItem, rejectionOf } from "./priceCart";
import { readId, readItem, readPriceCart } from "./readItem";

export function addCartRoutes(
  router: Router,
  sessions: Sessions,
  carts: Carts,
  catalogue: Catalogue,
): void {
  const { cart: path } = paths;

  /** Clients load the design of a newer item by itself when they need it. */
  const withoutProject = ({ project, ...item }: Readonly<Record<string, unknown>>) => item;

  const idOf = (text: string) => {
    const id = Number(text);
    if (!Number.isInteger(id)) throw notFound(`"${text}" is no cart item`);
    return id;
  };

  router.get(path.cart, async (call) => {
    const { clientId } = await sessions.of(call);
    const { items, options, couponCodes, shipping, payment } = carts.get(clientId);
    const records = await Promise.all(items.map((item) => carts.read(item)));
    return json({
      items: records.map(withoutProject),
      options,
      couponCodes,
      shipping,
      payment,
    });
  });

  router.delete(path.cart, async (call) => {
    const { clientId } = await sessions.of(call);
    await carts.clear(clientId);
    return empty;
  });

  router.post(path.add, async (call) => {
    const item = readItem(await call.json());
    catalogue.get(item.productId);
    const { clientId } = await sessions.of(call);
    const requestId = call.query.get(REQUEST_ID);
    return json(withoutProject(await carts.addOnce(clientId, item, requestId)));
  });

  router.get(path.item(":id"), async (call) => {
    const { clientId } = await sessions.of(call);
    return json(withoutProject(await carts.item(clientId, idOf(call.param("id")))));
  });

  router.put(path.item(":id"), async (call) => {
    const item = readItem(await call.json());
    const { clientId } = await sessions.of(call);
    return json(withoutProject(await carts.replace(clientId, idOf(call.param("id")), item)));
  });

  router.get(path.project(":id"), async (call) => {
    const { clientId } = await sessions.of(call);
    const { project } = await carts.item(clientId, idOf(call.param("id")));
    if (project === undefined) throw notFound("Cet article ne contient pas de création.");
    return json(project);
  });

  router.post(path.priceOfItem, async (call) =>
    json(priceItem(catalogue, readItem(await call.json()))),
  );

  router.get(path.itemPrice(":id"), async (call) => {
    const { clientId } = await sessions.of(call);
    return json(priceItem(catalogue, await carts.item(clientId, idOf(call.param("id")))));
  });

  router.post(path.price, async (call) =>
    json(priceCart(catalogue, readPriceCart(await call.json()))),
  );

  router.post(path.validate, async (call) => {
    const { items } = readPriceCart(await call.json());
    return json(items.filter((item) => !catalogue.isOrderable(item, true)));
  });

  router.post(path.options, async (call) => {
    const options = await call.json();
    const { clientId } = await sessions.of(call);
    await carts.change(clientId, () => ({ options: isRecord(options) ? options : {} }));
    return empty;
  });

  router.post(path.shipping, async (call) => {
    const shipping = readId(await call.json());
    const { clientId } = await sessions.of(call);
    await carts.change(clientId, () => ({ shipping }));
    return empty;
  });

  router.post(path.payment, async (call) => {
    const payment = readId(await call.json());
    const { clientId } = await sessions.of(call);
    await carts.change(clientId, () => ({ payment }));
    return empty;
  });

  router.post(path.coupons, async (call) => {
    const code = String((await call.record())["couponCode"] ?? "");
    const rejection = rejectionOf(code);
    if (rejection) return json([rejection]);
    const { clientId } = await sessions.of(call);
    await carts.change(clientId, ({ couponCodes }) => ({
      couponCodes: couponCodes.includes(code) ? couponCodes : [...couponCodes, code],
    }));
    return json([]);
  });

  const hasTag = (productId: number, tag: string) =>
    catalogue.find(productId)?.tags.some((own) => own === tag || own.endsWith(`.${tag}`)) ?? false;

  router.get(path.tagItems(""), async (call) => {
    const tag = call.query.get("tag") ?? "";
    const { clientId } = await sessions.of(call);
    const items = carts.get(clientId).items.filter(({ productId }) => hasTag(productId, tag));
    return json(await Promise.all(items.map((item) => carts.read(item))));
  });

  router.put(path.tagItems(""), async (call) => {
    const tag = call.query.get("tag") ?? "";
    const given = await call.json();
    if (!Array.isArray(given)) throw badRequest("Expected a list of cart items");
    const items = given.map(readItem);
    const { clientId } = await sessions.of(call);
    return json(await carts.add(clientId, items, ({ productId }) => hasTag(productId, tag)));
  });
}
