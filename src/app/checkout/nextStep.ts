/** How far an order is that was begun. */
export type OrderStage =
  /** The server has the cart, and a partner's shop may sell it at any time. */
  | "uploaded"
  /** The server has made an order of it, which a payment may place at any time. */
  | "started"
  /** It was to be finished, and no answer has come. */
  | "inDoubt"
  /** The customer doesn't know it yet. */
  | "placed"
  /** They know it, and still have to pay. */
  | "unpaid";

/**
 * What is known of an order's money. "perhaps": a bank's page was open, and neither the bank nor the shop's server has said
 * how that ended. Only the customer knows, and the server may hear of it later.
 */
export type Money = "none" | "perhaps" | "paid";

/** What the customer has agreed to. */
export interface Content {
  /** How many of each thing, by what it is. */
  readonly items: Readonly<Record<string, number>>;
  /** The total, the addresses and the ways of shipping and paying. */
  readonly terms: string;
}

/** An order that was begun, and whose end the customer doesn't know yet. */
export interface Order {
  /** Null when a partner's shop takes it. */
  readonly id: string | null;
  /**
   * Whoever has it may ask how far the order is, also without a session. Not every server gives one. For a partner's shop
   * it is the client id, which names the cart.
   */
  readonly key: string | null;
  /** The server's ids of what it has. */
  readonly itemIds: readonly number[];
  /** The account; empty for a visitor. */
  readonly customerId: string;
  readonly payment: ReturnType<qem.cart.Payment["toObject"]> | null;
  readonly stage: OrderStage;
  readonly money: Money;
  /** Nothing once it has left the cart. */
  readonly content?: Content;
}

export type NextStep =
  /** The cart becomes an order of its own. */
  | { readonly step: "order" }
  | { readonly step: "pay" | "finish"; readonly order: Order }
  /** Only the customer can tell whether the bank has the money. `isSame`: of the very order that they want. */
  | { readonly step: "askCustomer"; readonly order: Order; readonly isSame: boolean };

/** What comes next for a cart, from what is known of its customer's orders. */
export function findNextStep(orders: readonly Order[], cart: Content): NextStep {
  const open = orders.filter(
    ({ content, stage }) => stage !== "uploaded" && content && hasCommonItem(content, cart),
  );
  // One that was placed while its customer was away only has to be told of.
  const owed = open.find(({ stage, money }) => stage !== "started" || money === "paid");
  if (owed) return { step: "finish", order: owed };
  const isWanted = ({ content }: Order) =>
    content?.terms === cart.terms && hasSameItems(content, cart);
  const uncertain = open.find(({ money }) => money === "perhaps");
  if (uncertain) return { step: "askCustomer", order: uncertain, isSame: isWanted(uncertain) };
  const order = open.findLast(isWanted);
  if (!order) return { step: "order" };
  return { step: order.payment?.checkoutType === "AFTER_UPLOAD" ? "pay" : "finish", order };
}

export const hasCommonItem = (first: Content, second: Content): boolean =>
  Object.keys(first.items).some((item) => Object.hasOwn(second.items, item));

export function hasSameItems(first: Content, second: Content): boolean {
  const items = Object.entries(first.items);
  const isSame = items.every(([item, quantity]) => second.items[item] === quantity);
  return isSame && items.length === Object.keys(second.items).length;
}
