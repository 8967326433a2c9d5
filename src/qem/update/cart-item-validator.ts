/*
 * Looks up an item's product in the portfolio and, if the item has a design, asks that for missing
 * resources. The result carries the item along with the problems, and `repairCartItem` takes it
 * back to remove what is missing.
 */
import { IllegalStateError } from "@/nuvel/core/errors";
import { register } from "@/nuvel/core/registry";
import { type CartItem, CompositionCartItem } from "../cart/items";
import { isNotFound } from "../core/server-errors";
import { portfolio } from "../portfolio/portfolio";
import { UpdateValidationProblem, ValidationResult } from "./validation";

export class CartItemValidationResult extends ValidationResult {
  constructor(
    private readonly sourceCartItem: CartItem,
    problems?: readonly UpdateValidationProblem[],
  ) {
    super(problems);
  }

  getSourceCartItem(): CartItem {
    return this.sourceCartItem;
  }
}

/** Finds the cart items that an update of the offline data has left without product or resources. */
export class CartItemValidator {
  static {
    register(this, "qem.update.CartItemValidator");
  }

  async checkCartItem(item: CartItem): Promise<CartItemValidationResult> {
    const { PRODUCT_MISSING, RESOURCES_MISSING } = UpdateValidationProblem;
    try {
      // What counts is whether this succeeds; the product itself isn't used.
      await portfolio.loadProduct(item.getProduct().getId());
    } catch (error) {
      // A server that can't tell must not empty the cart.
      const problems = isNotFound(error) ? [PRODUCT_MISSING] : [];
      return new CartItemValidationResult(item, problems);
    }
    // Without a design this is null, `isIncomplete` becomes undefined, and the item counts as
    // complete.
    const composition = item instanceof CompositionCartItem ? item.getComposition() : null;
    const isIncomplete = await composition?.areResourcesMissing();
    return new CartItemValidationResult(item, isIncomplete ? [RESOURCES_MISSING] : []);
  }

  async repairCartItem(result: CartItemValidationResult): Promise<CartItem> {
    // A missing product can't be repaired, whereas an item that just lacks resources is still
    // valid and passes.
    if (!result.isValid()) throw new IllegalStateError("Cart item not valid");
    const item = result.getSourceCartItem();
    if (item instanceof CompositionCartItem && result.hasProblems()) {
      const composition = item.getComposition();
      const repaired = await composition?.removeMissingResources();
      // The item is left untouched if the repair gives back nothing or the very same composition.
      if (repaired && repaired !== composition) item.setComposition(repaired);
    }
    return item;
  }
}
