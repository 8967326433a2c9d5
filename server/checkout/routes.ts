import { type OrderResultRecord, paths } from "../../src/qem/core/paths";
import { type Carts, priceCartOf } from "../cart/Carts";
import { priceCart } from "../cart/priceCart";
import { empty, file, html, json, redirect } from "../http/Answer";
import type { Call } from "../http/Call";
import { Failure, notFound } from "../http/Failure";
import type { Router } from "../http/Router";
import type { Sessions } from "../session/Sessions";
import type { Catalogue } from "../shop/Catalogue";
import { payments, shippings, shopLocations } from "../shop/checkout";
import { paymentLogos } from "../shop/drawings/paymentLogos";
import type { Users } from "../user/Users";
import { detailsOf, linesOf, type Orders, type StoredOrder } from "./Orders";
import { escapeHtml, formatPrice, page } from "./pages";

const PAYMENT = "checkout/payment";
const SUCCESS = "checkout/paymentFormbasedSuccessPopup.html";
const FAILURE = "checkout/paymentFormbasedFailurePopup.html";

export function addCheckoutRoutes(
  router: Router,
  sessions: Sessions,
  users: Users,
  carts: Carts,
  orders: Orders,
  catalogue: Catalogue,
): void {
  const { checkout: path } = paths;
  const paymentUrl = (call: Call, { id, key }: StoredOrder) =>
    `${call.origin}/${PAYMENT}?order=${id}&key=${key}`;

  router.post(path.shippings, () => json(shippings.map(({ countries, ...shipping }) => shipping)));
  router.post(path.payments, () => json(payments));

  /** Refusals are results, not failures: the client shows their text and lets the customer try again. */
  const answerOrder = async (order: Promise<StoredOrder>) => {
    let result: OrderResultRecord;
    try {
      result = { successful: true, orderId: (await order).id, error: null };
    } catch (error) {
      if (!(error instanceof Failure) || error.status !== 409) throw error;
      result = { successful: false, orderId: null, error: error.message };
    }
    return json(result);
  };

  router.post(path.startOrder, async (call) => {
    const { clientId, userId } = await sessions.requireUser(call);
    return await answerOrder(orders.start(clientId, userId));
  });

  router.post(path.finishOrder, async (call) => {
    const { clientId, userId } = await sessions.requireUser(call);
    return await answerOrder(orders.finish(clientId, userId));
  });

  router.get(path.paymentUrl, async (call) => {
    const { clientId, userId } = await sessions.requireUser(call);
    const { orderId } = carts.get(clientId);
    if (orderId === null) throw notFound("Aucune commande n'a été commencée.");
    return json({ url: paymentUrl(call, orders.getOf(userId, orderId)) });
  });

  router.get(path.orderNumber, async (call) => {
    const { userId } = await sessions.requireUser(call);
    const order = orders.latest(userId);
    if (!order) throw notFound("Vous n'avez pas encore de commande.");
    return json({ orderNumber: order.id });
  });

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

  const locationOf = (id: string | null) => shopLocations.find((shop) => shop.id === id) ?? null;

  router.get(path.shopLocation, async (call) =>
    json(locationOf((await sessions.of(call)).shopLocationId)),
  );

  router.post(path.shopLocation, async (call) => {
    const location = locationOf(String((await call.record())["id"]));
    if (!location) throw notFound("Ce magasin n'existe pas.");
    await sessions.change(await sessions.of(call), { shopLocationId: location.id });
    return json(location);
  });

  router.get(path.shopLocations(""), (call) => {
    const search = (call.query.get("search") ?? "").trim().toLowerCase();
    return json(shopLocations.filter(({ summary }) => summary.toLowerCase().includes(search)));
  });

  router.get(path.orderedCart(":id"), async (call) => {
    const { userId } = await sessions.requireUser(call);
    const { cart, finished } = orders.getOf(userId, call.param("id"));
    if (finished === null) throw notFound("Cette commande n'est pas terminée.");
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
      const message = `« ${shipping.title} » n'est pas proposé pour ce pays (${country.title}).`;
      throw new Failure(422, "COUNTRY", message);
    }
    return empty;
  });

  // The payment page of a bank, as far as the application sees it: it leads to one of two addresses.
  const orderOfPage = (call: Call) => {
    const order = orders.get(call.query.get("order") ?? "");
    if (order.key !== call.query.get("key")) throw notFound("Cette page de paiement n'existe pas.");
    return order;
  };

  router.get(PAYMENT, (call) => {
    const { id, price } = orderOfPage(call);
    const total = formatPrice(price.totalPrice);
    return html(
      page(
        "Paiement",
        `<p>Commande ${id} chez Mervale Photo. Page d'essai : aucun argent n'est débité.</p>
<form method="post"><button name="pay" value="yes">Payer ${escapeHtml(total)}</button>
<button class="quiet" name="pay" value="no">Refuser</button></form>`,
      ),
    );
  });

  router.post(PAYMENT, async (call) => {
    const { id } = orderOfPage(call);
    const paid = (await call.form()).get("pay") === "yes";
    if (paid) await orders.pay(id);
    return redirect(`/${paid ? SUCCESS : FAILURE}`);
  });

  const paid = () => html(page("Merci !", "<p>Votre paiement est enregistré.</p>"));
  const refused = () => html(page("Paiement refusé", "<p>Rien n'a été débité.</p>"));
  router.get(SUCCESS, paid);
  router.get("checkout/qvPaymentFormbasedSuccessPopup.do", paid);
  router.get(FAILURE, refused);
  router.get("checkout/qvPaymentFormbasedFailurePopup.do", refused);

  router.get("paymentImage", () => file("image/svg+xml", paymentLogos));
  router.get("paymentPopup", () => {
    const methods = payments.map(({ title }) => `<li>${escapeHtml(title)}</li>`).join("");
    return html(page("Moyens de paiement", `<ul>${methods}</ul>`));
  });

  // The checkout of a shop that takes the cart over. Without a cart in its address it takes the caller's.
  router.post(path.storeExternalCart, async (call) => {
    const { clientId } = await sessions.requireUser(call);
    return json({ postponePostPageUrl: `${call.origin}/external/checkout?cart=${clientId}` });
  });

  router.get("external/checkout", (call) => {
    const cart = carts.get(call.query.get("cart") ?? sessions.find(call)?.clientId ?? "");
    const total = formatPrice(priceCart(catalogue, priceCartOf(cart)).totalPrice);
    const count = cart.items.length;
    return html(
      page(
        "Boutique partenaire",
        `<p>Page d'essai : ${count} article${count > 1 ? "s" : ""}, ${escapeHtml(total)}.</p>
<form><a class="button" href="/external/result?state=success">Commander</a>
<a class="button quiet" href="/external/result?state=failure">Abandonner</a></form>`,
      ),
    );
  });

  router.get("external/result", (call) =>
    html(
      call.query.get("state") === "success"
        ? page("Merci !", "<p>Votre commande est enregistrée.</p>")
        : page("Commande abandonnée", "<p>Rien n'a été commandé.</p>"),
    ),
  );
}
