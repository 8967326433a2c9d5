import { ProductTag } from "../../src/qem/records/catalogue";
import type { Carts, StoredItem } from "../cart/Carts";
import { readItem } from "../cart/readItem";
import { saleUrl } from "../checkout/externalShop";
import { html, redirect } from "../http/Answer";
import { escapeHtml, page } from "../http/pages";
import type { Router } from "../http/Router";
import type { Sessions } from "../session/Sessions";
import type { Catalogue } from "../shop/Catalogue";
import { hostPage, retailerPaths } from "./hostPage";

const link = (text: string, address: string) => `<a href="${address}">${escapeHtml(text)}</a>`;

const list = (entries: readonly string[]) =>
  `<ul>${entries.map((entry) => `<li>${entry}</li>`).join("")}</ul>`;

/** The site of a retailer who has a shop and a cart of their own, and takes only the editors: the web edition. */
export function addRetailerSite(
  router: Router,
  sessions: Sessions,
  carts: Carts,
  catalogue: Catalogue,
): void {
  /** Prints are edited by category, not one by one. */
  const printsOf = (productId: number) =>
    catalogue.get(productId).tags.includes(ProductTag.PHOTO_PRODUCT)
      ? catalogue.record.categories.find(({ productIds }) => productIds.includes(productId))
      : undefined;

  const editorOf = (productId: number, parameter: string) => {
    const prints = printsOf(productId);
    const screen = prints ? `printsClient;category=${prints.name}` : `editorSelector;${parameter}`;
    return `${retailerPaths.editor}#/${screen}`;
  };

  const describe = ({ id, productId, quantity }: StoredItem) => {
    const { name, quantityRestriction } = catalogue.get(productId);
    const edit = link("Modifier", editorOf(productId, `cartItemId=${id}`));
    // An order takes the old quantity until "Changer" is pressed. Back would fill in again what was only typed.
    return `${quantity} × ${escapeHtml(name)} ${edit}
<form method="post" action="${retailerPaths.cart}/${id}"><input name="quantity" type="number" aria-label="Quantité"
  min="0" max="${quantityRestriction.maximum}" value="${quantity}" required autocomplete="off"
  style="width: 5em" oninput="order.hidden = true"><button class="quiet">Changer</button></form>`;
  };

  router.get(retailerPaths.shop, () => {
    // Prints have one link for each category, since their editor begins with its first format.
    const links = new Set(
      catalogue.record.products
        .filter(({ editable, state }) => editable && state !== "EXPIRED")
        .map(({ id, name }) => link(printsOf(id)?.title ?? name, editorOf(id, `productId=${id}`))),
    );
    return html(page("Boutique partenaire", list([...links]) + link("Panier", retailerPaths.cart)));
  });

  router.get(retailerPaths.editor, () => html(hostPage));

  router.get(retailerPaths.cart, async (call) => {
    const cart = carts.get((await sessions.of(call)).clientId);
    const shop = `<a class="button quiet" href="${retailerPaths.shop}">Continuer mes achats</a>`;
    const content = `${list(cart.items.map(describe))}<p>La quantité 0 retire un article.</p>
<form method="post" action="${saleUrl(cart)}&amp;tellOrder"><button id="order">Commander</button>
${shop}</form>`;
    const nothing = `<p>Votre panier est vide.</p>${shop}`;
    return html(page("Panier", cart.items.length > 0 ? content : nothing));
  });

  router.post(`${retailerPaths.cart}/:id`, async (call) => {
    const { clientId } = await sessions.of(call);
    const id = Number(call.param("id"));
    const quantity = (await call.form()).get("quantity");
    if (quantity === "0") {
      await carts.add(clientId, [], (item) => item.id === id);
    } else {
      const item = await carts.item(clientId, id);
      await carts.replace(clientId, id, readItem({ ...item, quantity }));
    }
    return redirect(retailerPaths.cart);
  });
}
