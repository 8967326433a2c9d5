import { paths } from "../../src/qem/core/paths";
import type { OrderResultRecord } from "../../src/qem/records/checkout";
import { type Carts, priceCartOf } from "../cart/Carts";
import { empty, json } from "../http/Answer";
import type { Call } from "../http/Call";
import { Failure, notFound } from "../http/Failure";
import type { Router } from "../http/Router";
import type { Sessions } from "../session/Sessions";
import type { Catalogue } from "../shop/Catalogue";
import { payments, shippings, shopLocations } from "../shop/checkout";
import type { Users } from "../user/Users";
import { detailsOf, linesOf, type Orders, type StoredOrder } from "./Orders";
import { paymentUrl } from "./paymentPages";

const SHOP_ID = shippings.find(({ name }) => name === "SHOP")?.id;

const locationOf = (id: string | null) => shopLocations.find((shop) => shop.id === id) ?? null;

export function addCheckoutRoutes(
  router: Router,
  sessions: Sessions,
  users: Users,
  carts: Carts,
  orders: Orders,
  catalogue: Catalogue,
): void {
  const { checkout: path } = paths;

  router.post(path.shippings, () => json(shippings.map(({ countries, ...shipping }) => shipping)));
  router.post(path.payments, () => json(payments));

  /** Refusals are results, not failures: the client shows their text and lets the customer try again. */
  const answerOrder = async (order: Promise<StoredOrder>) => {
    let result: OrderResultRecord;
    try {
      const { id, key } = await order;
      result = { successful: true, orderId: id, key, error: null };
    } catch (error) {
      if (!(error instanceof Failure) || error.status !== 409) throw error;
      result = { successful: false, orderId: null, error: error.message };
    }
    return json(result);
  };

  router.post(path.startOrder, async (call) => {
    const ordered = await call.record();
    const { clientId, userId, shopLocationId } = await sessions.requireUser(call);
    users.checkAddresses(userId);
    const isCollected = carts.get(clientId).shipping?.id === SHOP_ID;
    const destination = {
      shop: isCollected ? locationOf(shopLocationId) : null,
      shippingAddress: users.shippingAddress(userId),
      billingAddress: users.billingAddress(userId),
    };
    return await answerOrder(orders.start(clientId, userId, ordered, destination));
  });

  router.post(path.finishOrder, async (call) => {
    const { orderId } = await call.record();
    const { clientId, userId } = await sessions.requireUser(call);
    const id = orderId === undefined ? carts.get(clientId).orderId : String(orderId);
    return await answerOrder(orders.finish(userId, id));
  });

  router.get(path.paymentUrl(""), async (call) => {
    const { clientId, userId } = await sessions.requireUser(call);
    const id = call.query.get("orderId") || carts.get(clientId).orderId;
    const order = orders.startedBy(userId, id);
    if (!order) throw notFound("Cette commande n’a pas été commencée.");
    return json({ url: paymentUrl(call, order) });
  });

  router.get(path.orderState("", ""), async ({ query }) =>
    json(await orders.stateOf(query.get("orderId"), query.get("key"))),
  );

  router.get(path.orderNumber, async (call) => {
    const { userId } = await sessions.requireUser(call);
    const order = orders.latest(userId);
    if (!order) throw notFound("Vous n’avez pas encore de commande.");
    return json({ orderNumber: order.id });
  });

  const soldFrom = ({ query }: Call) =>
    orders.soldFrom(query.get("clientId"), query.get("itemIds"));

  /** What a partner's shop has sold may belong to another account there. */
  router.get(path.cartOrderNumber("", ""), async (call) => {
    const { userId } = await sessions.requireUser(call);
    const order = soldFrom(call);
    return json({ orderNumber: order?.userId === userId ? order.id : null });
  });

  router.get(path.cartOrdered("", ""), (call) => json({ ordered: soldFrom(call) !== undefined }));

  router.get(path.options, async (call) => {
    const { userId } = await sessions.requireUser(call);
    return json(users.get(userId).options);
  });

  router.post(path.options, async (call) => {
    const { userId } = await sessions.requireUser(call);
    const given = await call.record();
    await users.change(userId, {
      options: {
        acceptNewsletters: given["acceptNewsletters"] === true,
        acceptPromotion: given["acceptPromotion"] === true,
        imageEnhancement: given["imageEnhancement"] === true,
        intoAlbum: given["intoAlbum"] === true,
      },
    });
    return json(true);
  });

  router.get(path.shopLocation, async (call) =>
    json(locationOf((await sessions.of(call)).shopLocationId)),
  );

  router.post(path.shopLocation, async (call) => {
    const location = locationOf(String((await call.record())["id"]));
    if (!location) throw notFound("Ce magasin n’existe pas.");
    await sessions.change(await sessions.of(call), { shopLocationId: location.id });
    return json(location);
  });

  router.get(path.shopLocations(""), (call) => {
    const search = (call.query.get("search") ?? "").trim().toLowerCase();
    return json(shopLocations.filter(({ summary }) => summary.toLowerCase().includes(search)));
  });

  router.get(path.orderedCart(":id"), async (call) => {
    const { userId } = await sessions.requireUser(call);
    const { cart } = orders.getOf(userId, call.param("id"));
    const items = await Promise.all(cart.items.map((item) => carts.read(item)));
    return json({ ...priceCartOf(cart), items });
  });

  router.get(path.orderHistoryDetails(":id"), async (call) => {
    const { userId } = await sessions.requireUser(call);
    const order = orders.getOf(userId, call.param("id"));
    return json(detailsOf(order, paymentUrl(call, order)));
  });

  router.get(path.orderHistoryItems(":id"), async (call) => {
    const { userId } = await sessions.requireUser(call);
    return json(linesOf(orders.getOf(userId, call.param("id")), catalogue));
  });

  router.get(path.validateCountryUsage(""), async (call) => {
    const { userId } = await sessions.requireUser(call);
    const shipping = shippings.find(({ id }) => String(id) === call.query.get("shippingId"));
    const { country } = users.shippingAddress(userId);
    if (shipping && !shipping.countries.includes(country.id)) {
      const message = `«\u00a0${shipping.title}\u00a0» n’est pas proposé pour ce pays (${country.title}).`;
      throw new Failure(422, "COUNTRY", message);
    }
    return empty;
  });
}
