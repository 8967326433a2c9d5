import { register } from "@/nuvel/core/registry";
import type { Picture } from "@/nuvel/io/files";
import type { TextElement } from "../../core/composition-model";
import { getCopyId } from "../../io/hybrid";
import type { ProgressStep } from "../../progress";
import type { Cart } from "../cart";
import { CartItem, CompositionCartItem } from "../items";
import type { PictureUpload } from "../items/picture-sizes";
import { AbstractUpload } from "./abstract-upload";
import { CartItemsUploadStep, CartItemUploadStep } from "./upload-items";

/**
 * In pixels, by the ids of copies that the server has made smaller than that. They won't grow by a second upload of the
 * same length.
 */
const lengthsTried = new Map<string, number>();

/** The upload of the pictures and texts of some items. */
export abstract class ItemsUpload<T = unknown> extends AbstractUpload<T> {
  private attemptsLeft: number;

  constructor(
    items: readonly CartItem[],
    findReservations: (items: readonly CartItem[]) => readonly Picture[] = getServerPictures,
    /** For items that are stored and not yet ordered: later they may get a larger format. */
    private readonly keepsAllPixels = false,
  ) {
    super(items, () => ({
      pictures: findPictures(items, keepsAllPixels),
      texts: items.flatMap(getLocalTexts),
      reservations: findReservations(items),
    }));
    this.attemptsLeft = items.length;
  }

  /** As many items as there are can hold one photo. */
  protected override findRemainingPictures(): readonly PictureUpload[] {
    if (this.attemptsLeft-- <= 0) return [];
    const remaining = findPictures(this.items, this.keepsAllPixels);
    for (const { picture, size } of remaining) {
      if (!picture.isLocal()) lengthsTried.set(getCopyId(picture), size.getMaximum());
    }
    return remaining.filter(({ picture }) => picture.isLocal());
  }
}

/** The order of a whole cart. */
export class CartUpload extends ItemsUpload {
  static {
    register(this, "qem.cart.progress.CartUpload");
  }

  constructor(private readonly cart: Cart) {
    super(cart.getItems(), getServerPictures);
  }

  protected override uploadItems(items: readonly CartItem[]): ProgressStep {
    const { cart } = this;
    return new CartItemsUploadStep(
      items,
      cart.getOptions(),
      cart.getShipping(),
      cart.getPayment(),
      cart.getCouponCodes(),
    );
  }
}

/** One item on its way into the cart on the server, from which it can be opened again and be made larger. */
export class CartItemUpload extends ItemsUpload {
  static {
    register(this, "qem.cart.progress.CartItemUpload");
  }

  constructor(private readonly item: CartItem) {
    super([item], getServerPictures, true);
  }

  protected override uploadItems(): ProgressStep {
    return new CartItemUploadStep(this.item);
  }
}

function findPictures(items: readonly CartItem[], keepsAllPixels: boolean): PictureUpload[] {
  const reserve = keepsAllPixels ? Number.POSITIVE_INFINITY : undefined;
  return CartItem.getLocalIdealPictureSizes(items, reserve).filter(
    ({ picture, size }) =>
      picture.isLocal() || size.getMaximum() > (lengthsTried.get(getCopyId(picture)) ?? 0),
  );
}

function getLocalTexts(item: CartItem): readonly TextElement[] {
  const composition = item instanceof CompositionCartItem ? item.getComposition() : null;
  return (composition?.getTextElements() ?? []).filter(
    (element) => !element.isEmpty() && element.getTextImage().isLocal(),
  );
}

function getServerPictures(items: readonly CartItem[]): readonly Picture[] {
  return items.flatMap((item) => item.getPictures()).filter((picture) => !picture.isLocal());
}
