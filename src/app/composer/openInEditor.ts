import type { NavigationExtras, Router } from "@angular/router";
import type { CartItemService } from "../cart/CartItemService";
import type { ComposerService } from "./ComposerService";

type Origin = "originPhotobookWizard" | "originThemeWizard" | "originGridPageLayoutEditor";

interface Services {
  readonly composer: Pick<ComposerService, Origin | "setProductChanged">;
  readonly cartItems: Pick<CartItemService, "setCartItem">;
  readonly router: Pick<Router, "navigate">;
}

/** Goes on in the older editor with the design of another screen. */
export async function openInEditor(
  { composer, cartItems, router }: Services,
  item: qem.cart.CompositionCartItem,
  origin: Origin,
  extras: NavigationExtras = {},
): Promise<void> {
  composer.setProductChanged(false);
  cartItems.setCartItem(item);
  composer[origin] = true;
  let isOpen = false;
  try {
    isOpen = await router.navigate(["/composer", { cartItemId: item.getId() }], extras);
  } finally {
    // Else the next design would be taken for this one.
    if (!isOpen) composer[origin] = false;
  }
}
