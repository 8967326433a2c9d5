import { html, redirect } from "../http/Answer";
import type { Call } from "../http/Call";
import { escapeHtml, formatPrice, page } from "../http/pages";
import type { Router } from "../http/Router";
import { payments } from "../shop/checkout";
import type { Orders, StoredOrder } from "./Orders";

const PAYMENT = "checkout/payment";
const SUCCESS = "checkout/paymentFormbasedSuccessPopup.html";
const FAILURE = "checkout/paymentFormbasedFailurePopup.html";

export const paymentUrl = ({ origin }: Call, { id, key }: StoredOrder) =>
  `${origin}/${PAYMENT}?order=${id}&key=${key}`;

/** The payment page of a bank, as far as the application sees it: it leads to one of two URLs. */
export function addPaymentPages(router: Router, orders: Orders): void {
  const orderOfPage = ({ query }: Call) => orders.withKey(query.get("order"), query.get("key"));

  router.get(PAYMENT, (call) => {
    const { id, price, paid } = orderOfPage(call);
    if (paid) return redirect(`/${SUCCESS}`);
    const total = formatPrice(price.totalPrice);
    return html(
      page(
        "Paiement",
        `<p>Commande ${id} chez Mervale Photo. Page d’essai : aucun argent n’est débité.</p>
<form method="post"><button name="pay" value="yes">Payer ${escapeHtml(total)}</button>
<button class="quiet" name="pay" value="no">Refuser</button></form>`,
      ),
    );
  });

  router.post(PAYMENT, async (call) => {
    const { id } = orderOfPage(call);
    if ((await call.form()).get("pay") === "yes") await orders.pay(id);
    return redirect(`/${orders.get(id).paid ? SUCCESS : FAILURE}`);
  });

  const paid = () => html(page("Merci !", "<p>Votre paiement est enregistré.</p>"));
  const refused = () => html(page("Paiement refusé", "<p>Rien n’a été débité.</p>"));
  router.get(SUCCESS, paid);
  router.get("checkout/qvPaymentFormbasedSuccessPopup.do", paid);
  router.get(FAILURE, refused);
  router.get("checkout/qvPaymentFormbasedFailurePopup.do", refused);

  router.get("paymentPopup", () => {
    const methods = payments.map(({ title }) => `<li>${escapeHtml(title)}</li>`).join("");
    return html(page("Moyens de paiement", `<ul>${methods}</ul>`));
  });
}
