import type { NavigationExtras, Router } from "@angular/router";
import type { CartItemService } from "../cart/CartItemService";
import type { ComposerService } from "./ComposerService";

interface Services {
  readonly composer: Pick<ComposerService, "setProductChanged">;
  readonly cartItems: Pick<CartItemService, "setCartItem">;
  readonly router: Pick<Router, "navigate">;
}

/** The screen on which a design has begun that the older editor goes on with. */
export type DesignOrigin = "photobookWizard" | "themeWizard" | "gridPageLayoutEditor";

/** Goes on in the older editor with the design of another screen. */
export async function openInEditor(
  { composer, cartItems, router }: Services,
  item: qem.cart.CompositionCartItem,
  origin: DesignOrigin,
  extras: NavigationExtras = {},
): Promise<void> {
  composer.setProductChanged(false);
  cartItems.setCartItem(item);
  await router.navigate(["/composer", { cartItemId: item.getId() }], { ...extras, info: origin });
}
