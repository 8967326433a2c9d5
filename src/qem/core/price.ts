import type { PriceCalculationRecord, PriceFormulaRecord } from "../records/catalogue";
import type { OptionChoice } from "../records/values";

/** Amounts for the whole quantity, except `unitPrice`; all in the shop's currency, whole cents. */
export interface CalculatedPrice {
  readonly price: number;
  readonly unitPrice: number;
  /** The price before a reduction, null without one. */
  readonly originalPrice: number | null;
}

/** The members of a product's price record that make up a price. */
export type PriceParts = Omit<PriceCalculationRecord, "productId" | "productPrice">;

/**
 * The price of one cart position. Client and server both use it: rows of the cart are marked as
 * changed in price as soon as the two differ.
 */
export function calculatePrice(
  info: PriceParts,
  options: OptionChoice,
  quantity: number,
): CalculatedPrice {
  const surcharge = optionSurcharge(info, options);
  let factor = 1;
  for (const id of info.multiplicatorOptions) {
    const value = options[id];
    if (value !== undefined) factor *= optionFactor(id, value);
  }

  const formula = info.priceFormulas && formulaFor(info.priceFormulas.formulas, quantity);
  if (!formula) {
    const unitPrice = toCents(((info.basePrice ?? 0) + surcharge) * factor);
    return { price: toCents(unitPrice * quantity), unitPrice, originalPrice: null };
  }

  const steps = Math.max(0, Math.ceil((quantity - formula.minQuantity) / (formula.addonStep || 1)));
  const total = (base: number, addon: number) =>
    toCents((base + steps * addon + surcharge * quantity) * factor);
  const price = total(formula.basePrice, formula.addonPrice);
  const original = formula.origBasePrice
    ? total(formula.origBasePrice, formula.origAddonPrice ?? formula.addonPrice)
    : null;
  return {
    price,
    unitPrice: quantity > 0 ? toCents(price / quantity) : price,
    originalPrice: original !== null && original > price ? original : null,
  };
}

/** Matches "N x M" in lower case and without blanks. */
export const MULTIPLIED_SIDES = /^(\d+(?:\.\d+)?)x(\d+(?:\.\d+)?)$/;

/**
 * The number by which an option value multiplies the price. "N x M" is an area, or the perimeter
 * when the option's id speaks of a size (frames and mouldings are sold by length).
 */
export function optionFactor(optionId: string, value: string): number {
  const sides = MULTIPLIED_SIDES.exec(value.toLowerCase().replace(/\s+/g, ""));
  if (!sides) return Number(value);
  const [width, height] = [Number(sides[1]), Number(sides[2])];
  return optionId.toLowerCase().includes("size") ? 2 * width + 2 * height : width * height;
}

function optionSurcharge(info: PriceParts, options: OptionChoice): number {
  let sum = 0;
  for (const [id, prices] of Object.entries(info.optionPrices))
    sum += prices[options[id] ?? ""] ?? 0;
  const chosen = info.dependsOnOptions.map((id) => options[id] ?? "").join(",");
  for (const prices of Object.values(info.dependentOptionPrices)) sum += prices[chosen] ?? 0;
  return sum;
}

/** The formula of the largest minimum that the quantity reaches, else the one that starts lowest. */
function formulaFor(
  formulas: readonly PriceFormulaRecord[],
  quantity: number,
): PriceFormulaRecord | undefined {
  let best: PriceFormulaRecord | undefined;
  for (const formula of formulas) {
    if (!best) best = formula;
    else if (formula.minQuantity <= quantity) {
      if (best.minQuantity > quantity || formula.minQuantity > best.minQuantity) best = formula;
    } else if (best.minQuantity > quantity && formula.minQuantity < best.minQuantity)
      best = formula;
  }
  return best;
}

/** Whole cents, which binary fractions such as 0.1 + 0.2 would miss. */
export function sumPrices(prices: readonly number[]): number {
  return toCents(prices.reduce((sum, price) => sum + price, 0));
}

/** Half cents go up; the small addition undoes binary rounding such as 1.005 * 100 = 100.49999. */
function toCents(amount: number): number {
  return Math.round((amount + Number.EPSILON * Math.abs(amount) * 4) * 100) / 100;
}
