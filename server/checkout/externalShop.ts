import { paths } from "../../src/qem/core/paths";
import { type Carts, priceCartOf } from "../cart/Carts";
import { priceCart } from "../cart/priceCart";
import { html, json } from "../http/Answer";
import type { Router } from "../http/Router";
import type { Sessions } from "../session/Sessions";
import type { Catalogue } from "../shop/Catalogue";
import { escapeHtml, formatPrice, page } from "./pages";

/** The checkout of a shop that takes the cart over. Without a cart in its address it takes the caller's. */
export function addExternalShop(
  router: Router,
  sessions: Sessions,
  carts: Carts,
  catalogue: Catalogue,
): void {
  router.post(paths.checkout.storeExternalCart, async (call) => {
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
