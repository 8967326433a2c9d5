import { paths } from "../../src/qem/core/paths";
import { type Carts, idsOf, priceCartOf, type StoredCart } from "../cart/Carts";
import { priceCart } from "../cart/priceCart";
import { html, json, redirect } from "../http/Answer";
import { escapeHtml, formatPrice, page } from "../http/pages";
import type { Router } from "../http/Router";
import type { Sessions } from "../session/Sessions";
import type { Catalogue } from "../shop/Catalogue";
import { sampleCustomer } from "../shop/sampleCustomer";
import type { Users } from "../user/Users";
import type { Orders } from "./Orders";

/** A partner's page sells what it has shown, not what another window has uploaded since. */
export const saleUrl = (cart: StoredCart) => `/external/shadowCart?items=${idsOf(cart)}`;

/** The checkout of a shop that takes the cart over. Without a cart in its URL it takes the caller's. */
export function addExternalShop(
  router: Router,
  sessions: Sessions,
  users: Users,
  carts: Carts,
  orders: Orders,
  catalogue: Catalogue,
): void {
  router.post(paths.checkout.storeExternalCart, async (call) => {
    const { clientId } = await sessions.requireUser(call);
    return json({ postponePostPageUrl: `${call.origin}/external/checkout?cart=${clientId}` });
  });

  const describe = (clientId = "") => {
    const cart = carts.get(clientId);
    const total = formatPrice(priceCart(catalogue, priceCartOf(cart)).totalPrice);
    const count = cart.items.length;
    return `<p>Page d’essai : ${count} article${count > 1 ? "s" : ""}, ${escapeHtml(total)}.</p>`;
  };

  router.get("external/checkout", (call) => {
    return html(
      page(
        "Boutique partenaire",
        `${describe(call.query.get("cart") ?? sessions.find(call)?.clientId)}
<form><a class="button" href="/external/result?state=success">Commander</a>
<a class="button quiet" href="/external/result?state=failure">Abandonner</a></form>`,
      ),
    );
  });

  // A shop that orders the caller's cart from the platform, so that the application can confirm the order.
  router.get("external/shadowCart", (call) => {
    const clientId = sessions.find(call)?.clientId;
    return html(
      page(
        "Boutique partenaire",
        `${describe(clientId)}
<form method="post" action="${saleUrl(carts.get(clientId ?? ""))}"><button>Commander</button>
<a class="button quiet" href="/external/result?state=failure">Abandonner</a></form>`,
      ),
    );
  });

  router.post("external/shadowCart", async (call) => {
    const { clientId, userId } = await sessions.of(call);
    // Such a shop has a login of its own; this one takes every stranger for the sample customer.
    const buyerId = userId ?? (await users.logIn(sampleCustomer.email, sampleCustomer.password)).id;
    const itemIds = call.query.get("items");
    if (itemIds !== String(idsOf(carts.get(clientId)))) {
      // The button may have been pressed twice.
      const isSold = orders.soldFrom(clientId, itemIds) !== undefined;
      return redirect(`/external/result?state=${isSold ? "success" : "failure"}`);
    }
    const { id } = await orders.sell(clientId, buyerId);
    // The application knows the end of its popup by the exact URL, and empties the cart itself.
    if (!call.query.has("tellOrder")) return redirect("/external/result?state=success");
    await carts.clear(clientId);
    return redirect(`/external/result?state=success&order=${id}`);
  });

  router.get("external/result", (call) =>
    html(
      call.query.get("state") === "success"
        ? page("Merci !", "<p>Votre commande est enregistrée.</p>")
        : page("Commande abandonnée", "<p>Rien n’a été commandé.</p>"),
    ),
  );
}
