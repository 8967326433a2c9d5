import { filter } from "../../utils/bridge/marks";

/** What costs nothing says so; what is no price stays empty. */
export function formatPrice(price: number | string | null | undefined): string {
  if (price === 0) return nuvel.message("app.price.free.text");
  const text = String(price ?? "").trim();
  const amount = Number(text);
  return text === "" || Number.isNaN(amount) ? "" : nuvel.formatter.formatPrice(amount);
}

filter(formatPrice, "formatPrice");
