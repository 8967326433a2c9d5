import { ProductTag } from "../../src/qem/records/catalogue";
import type { Carts, StoredItem } from "../cart/Carts";
import { saleUrl } from "../checkout/externalShop";
import { html } from "../http/Answer";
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
  const editorOf = (productId: number, parameter: string) => {
    const { tags } = catalogue.get(productId);
    const category = catalogue.record.categories.find(({ productIds }) =>
      productIds.includes(productId),
    );
    const screen = tags.includes(ProductTag.PHOTO_PRODUCT)
      ? `printsClient;category=${category?.name}`
      : `editorSelector;${parameter}`;
    return `${retailerPaths.editor}#/${screen}`;
  };

  const describe = ({ id, productId, quantity }: StoredItem) => {
    const edit = link("Modifier", editorOf(productId, `cartItemId=${id}`));
    return `${quantity} × ${escapeHtml(catalogue.get(productId).name)} ${edit}`;
  };

  router.get(retailerPaths.shop, () => {
    const links = catalogue.record.products
      .filter(({ editable, state }) => editable && state !== "EXPIRED")
      .map(({ id, name }) => link(name, editorOf(id, `productId=${id}`)));
    return html(page("Boutique partenaire", list(links) + link("Panier", retailerPaths.cart)));
  });

  router.get(retailerPaths.editor, () => html(hostPage));

  router.get(retailerPaths.cart, async (call) => {
    const cart = carts.get((await sessions.of(call)).clientId);
    const shop = `<a class="button quiet" href="${retailerPaths.shop}">Continuer mes achats</a>`;
    const content = `${list(cart.items.map(describe))}
<form method="post" action="${saleUrl(cart)}&amp;tellOrder"><button>Commander</button>
${shop}</form>`;
    const nothing = `<p>Votre panier est vide.</p>${shop}`;
    return html(page("Panier", cart.items.length > 0 ? content : nothing));
  });
}
