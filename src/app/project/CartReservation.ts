import type { CartService } from "../cart/CartService";

const CONTEXT = "cart-tmp";

interface PictureKeeper {
  createOrUpdatePictureReservation(context: string, ids: readonly string[]): Promise<void>;
  releasePictures(context: string): Promise<void>;
}

/**
 * Has the device keep the cart's pictures. Those that were downloaded or imported with a project of the older
 * editor lie in no folder, and would go with that project.
 */
export class CartReservation {
  /** The cart of the last run is gone. */
  private readonly released: Promise<void> | undefined;

  constructor(
    private readonly device: PictureKeeper | null,
    private readonly carts: Pick<CartService, "getCart">,
  ) {
    this.released = device
      ?.releasePictures(CONTEXT)
      .catch((error) => console.warn("The pictures of an earlier cart stay reserved:", error));
  }

  async update(): Promise<void> {
    await this.released;
    const ids = new Set(this.carts.getCart().getItems().flatMap(getDevicePictureIds));
    if (ids.size > 0) await this.device?.createOrUpdatePictureReservation(CONTEXT, [...ids]);
  }
}

function getDevicePictureIds(item: qem.cart.CartItem): string[] {
  // A design also has the images of its texts.
  if (item instanceof qem.cart.CompositionCartItem) {
    return item.getComposition()?.getLocalPictureIds() ?? [];
  }
  return item
    .getPictures()
    .filter((picture) => picture instanceof qem.io.HybridPicture)
    .map((picture) => picture.getId());
}
