import { filter } from "../../utils/bridge/marks";

/** How much more or less `price` is, such as "+ 2,50 €". Empty without a difference. */
export function deltaPriceString(price: number, comparePrice: number): string {
  const difference = price - comparePrice;
  if (!difference) return "";
  return `${difference > 0 ? "+" : "-"} ${nuvel.formatter.formatPrice(Math.abs(difference))}`;
}

filter(deltaPriceString, "deltaPriceString");
