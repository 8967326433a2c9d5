import { DestroyRef, Injectable, inject } from "@angular/core";
import { CartService } from "../cart/CartService";
import { countItems } from "../cart/describeItem";
import { ConfirmService } from "../services/dialog/ConfirmService";
import { UserService } from "../user/UserService";
import { keepInTab, readFromTab } from "../utils/tabStorage";
import {
  type Content,
  findNextStep,
  hasCommonItem,
  hasSameItems,
  type Money,
  type NextStep,
  type Order,
  type OrderStage,
} from "./nextStep";
import { hideFailure } from "./parts/failure";

const KEY = "vrx.orders";

/**
 * The orders that carts of this window have become, from their beginning until the customer knows their end. The server's
 * answers change them, and `findNextStep` tells what follows.
 */
@Injectable({ providedIn: "root" })
export class CartOrder {
  private readonly carts = inject(CartService);
  private readonly confirms = inject(ConfirmService);
  private readonly users = inject(UserService);
  private readonly lifetime = inject(DestroyRef);
  /** The newest last. A reload empties the cart, and leaves the orders that it has become. */
  private orders = readFromTab<readonly Order[]>(KEY) ?? [];
  /** The account in which the server has last seen this browser: another window may log somebody else in. */
  private customerId = "";
  /** What the thank-you page shows. */
  private thanked?: Order;
  /** How many pages lead an order on. */
  private leaders = 0;

  /** How far the cart is, as it stands. */
  get stage(): OrderStage | "none" {
    const cart = this.describeCart();
    const order = this.orders.findLast(({ content }) => content && hasSameItems(content, cart));
    return order?.stage ?? "none";
  }

  get latest(): Order | undefined {
    return this.orders.at(-1);
  }

  /** Whether something in the cart belongs to an order that only has to be finished. */
  get mustBeFinished(): boolean {
    return this.orders.length > 0 && this.findNextStep().step === "finish";
  }

  /** Whether the customer is to be thanked for an order that was the whole cart. */
  get isPlaced(): boolean {
    return this.findOwn("placed").length > 0;
  }

  /** `terms`: what the customer has agreed to for the cart as it stands. */
  findNextStep(terms?: string): NextStep {
    return findNextStep(this.orders.filter(this.isOwn), this.describeCart(terms));
  }

  private describeCart(terms = ""): Content {
    return { items: countItems(this.carts.getCart().getItems()), terms };
  }

  /** The customer may have logged in since the server was asked. */
  private readonly isOwn = ({ customerId }: Order): boolean =>
    customerId === "" || customerId === (this.customerId || this.users.user.id);

  private findOwn(stage: OrderStage): readonly Order[] {
    return this.orders.filter((order) => order.stage === stage && this.isOwn(order));
  }

  /** The cart may now go to a partner's shop. */
  setUploaded(): void {
    this.begin({ id: null, key: qem.core.session.getClientId(), stage: "uploaded" });
  }

  /** The partner's shop gets the cart in another way. */
  forget(): void {
    this.keep(this.orders.filter(({ stage }) => stage !== "uploaded"));
  }

  /** Has the server make an order of the uploaded cart. Rejects with a text when it refuses. */
  async start(ordered: qem.checkout.OrderedCartRecord, terms?: string): Promise<string | null> {
    const result = await qem.checkout.checkoutService.startOrder(ordered);
    const id = idOf(result);
    this.begin({ id, key: result.getKey(), stage: "started" }, terms);
    return id;
  }

  private begin(order: Pick<Order, "id" | "key" | "stage">, terms?: string): Order {
    const begun: Order = {
      ...order,
      itemIds: qem.cart.cartService.getUploadedItemIds(),
      customerId: this.customerId,
      payment: this.carts.getCart().getPayment()?.toObject() ?? null,
      money: "none",
      content: this.describeCart(terms),
    };
    // Nothing in the cart is any more of somebody who was here before.
    const earlier = this.orders
      .filter((each) => !isSameOrder(each, begun))
      .map((each) => (this.isOwn(each) ? each : { ...each, content: undefined }));
    this.keep([...earlier, begun]);
    return begun;
  }

  /** Rejects with a text when the server refuses. */
  async finish(order: Order | undefined): Promise<string | null> {
    if (!order) throw new Error("There is no order to finish");
    this.change(order, { stage: "inDoubt" });
    try {
      const id = idOf(await qem.checkout.checkoutService.finishOrder(order.id));
      if (!id) throw new Error("The server has finished the order without a number");
      this.place(id, order);
      return id;
    } catch (reason) {
      if (typeof reason === "string") this.change(order, { stage: "started" });
      // Be it refused or unanswered, the order may be placed: a payment does that without any session.
      const known = await this.ask(order).catch(() => undefined);
      if (known?.stage !== "placed") throw reason;
      return order.id;
    }
  }

  place(id: string | null, placed = this.latest): Order {
    const order = this.find(placed) ?? this.begin({ id, key: null, stage: "started" });
    if (order.stage === "placed") return order;
    const changed = this.change(order, { stage: "placed", id });
    return this.isOwn(order) ? this.takeOut(changed) : changed;
  }

  private takeOut(order: Order): Order {
    const { content } = order;
    if (!content || Object.keys(content.items).length === 0) return order;
    const changed = this.change(order, { content: { ...content, items: {} } });
    this.carts.clearCart(content.items);
    return changed;
  }

  /** As the bank's window has ended, or the customer says. */
  noteMoney(money: Money, order: Order): void {
    this.change(order, { money });
  }

  /** Has the server say how far an order is. Rejects when it doesn't answer; nothing when it doesn't know the order. */
  async ask(asked: Order): Promise<Order | undefined> {
    const order = this.find(asked) ?? asked;
    if (order.stage === "uploaded") return this.askPartner(order);
    if (!order.id || !order.key) return order;
    const state = await qem.checkout.checkoutService.loadOrderState(order.id, order.key);
    const present = this.find(order);
    // The answer came too late: more is known by now.
    return present === order ? this.learn(order, state) : present;
  }

  private async askPartner(order: Order): Promise<Order | undefined> {
    if (await isSold(order)) return this.place(null, order);
    const isAtServer = String(order.itemIds) === String(qem.cart.cartService.getUploadedItemIds());
    if (isAtServer) return order;
    // Another cart has taken its place there.
    this.keep(this.orders.filter((each) => each !== order));
    return undefined;
  }

  private learn(order: Order, state: StateAnswer): Order | undefined {
    if (!state) {
      this.keep(this.orders.filter((each) => each !== order));
      return undefined;
    }
    // The bank's message may still be on its way.
    const money = state.paid ? "paid" : order.money === "none" ? "none" : "perhaps";
    if (order.stage === "placed" || order.stage === "unpaid") return this.change(order, { money });
    const changed = this.change(order, { money, stage: "started" });
    return state.placed ? this.place(order.id, changed) : changed;
  }

  /**
   * Has the server say how far the orders are, and finish those that are paid. Rejects when that fails for one that the
   * cart repeats.
   */
  private async settle(orders: readonly Order[]): Promise<void> {
    await this.findCustomer();
    await Promise.all(
      orders.map((order) =>
        this.settleOne(order).catch((reason) => {
          const isRepeated = order.content && hasCommonItem(order.content, this.describeCart());
          if (isRepeated && this.isOwn(order)) throw reason;
          console.warn(`Nobody knows how far the order ${order.id} is:`, reason);
        }),
      ),
    );
  }

  private async settleOne(asked: Order): Promise<void> {
    const order = await this.ask(asked);
    if (!order || !this.isOwn(order)) return;
    // Where no key opens its state, finishing it shows whether it is paid.
    const isPaid = order.money === "paid" || (order.money === "perhaps" && !order.key);
    if (order.stage === "inDoubt" || (order.stage === "started" && isPaid))
      await this.finish(order);
  }

  private async findCustomer(): Promise<void> {
    const { whose, user } = await this.users.whoseAccount();
    // Who was here stays when the session runs out, but not when they log out.
    this.customerId = whose === "none" ? this.users.user.id : user.id;
  }

  /**
   * Where the customer goes on in place of ordering, since an order was placed without their knowing. What they have added
   * or changed since stays in the cart.
   */
  async findWayPast(): Promise<string | null> {
    await this.settle(this.orders.filter(isOpen));
    return this.tell();
  }

  /** Of what is placed. The thank-you page does it where nothing else is in the cart. */
  async tell(): Promise<string | null> {
    const placed = this.collectPlaced();
    if (placed.length === 0) return null;
    const isWhole = this.carts.getCart().isEmpty();
    await this.announce(isWhole ? placed.slice(0, -1) : placed);
    return isWhole ? "/checkout/finish" : "/checkout/cart";
  }

  /** What was ordered leaves the cart. */
  private collectPlaced(): readonly Order[] {
    const placed = this.findOwn("placed");
    // Somebody else may have been here when it was placed.
    for (const order of placed) this.takeOut(order);
    return placed;
  }

  private async announce(orders: readonly Order[]): Promise<void> {
    for (const order of orders) this.noteTold(order);
    if (orders.length > 0) hideFailure();
    for (const { id } of orders) {
      await this.confirms.alert(
        id
          ? nuvel.message("app.checkout.startedOrder.placed", id)
          : nuvel.message("app.checkout.startedOrder.sold"),
        nuvel.message("app.checkout.startedOrder.title"),
      );
    }
  }

  /** For the thank-you page. */
  thank(): Order | undefined {
    this.thanked = this.findOwn("placed").at(-1) ?? this.thanked;
    return this.thanked;
  }

  /** Whether that page may show its details. */
  async isOfPresentCustomer(): Promise<boolean> {
    await this.findCustomer().catch(() => undefined);
    return !this.thanked || this.isOwn(this.thanked);
  }

  /** That page has shown it. */
  noteShown(): void {
    if (this.thanked) this.noteTold(this.thanked);
  }

  private noteTold(order: Order): void {
    this.change(order, { stage: "unpaid", content: undefined });
  }

  /** Placed orders that are still to be paid. Of those that were placed late their customer is told first. */
  async loadUnpaid(): Promise<readonly Order[]> {
    await this.look();
    return this.orders.filter((order) => !isOpen(order) && isDue(order) && this.isOwn(order));
  }

  findUnpaid(id?: string): Order | undefined {
    return this.orders.find((order) => order.id === id && isDue(order));
  }

  /** Their customer is told of placed orders as soon as they come back to this page, as from paying. */
  async watch(): Promise<void> {
    const look = () => this.look();
    for (const event of ["focus", "online"]) {
      addEventListener(event, look);
      this.lifetime.onDestroy(() => removeEventListener(event, look));
    }
    await look();
  }

  /** For a page that asks about the orders and tells of them by itself, until it calls what this returns. */
  lead(): VoidFunction {
    this.leaders++;
    return () => {
      this.leaders--;
    };
  }

  private async look(): Promise<void> {
    if (this.orders.length === 0 || this.leaders > 0) return;
    try {
      await this.settle(this.orders);
    } catch (error) {
      console.warn("Nobody knows how far the orders are:", error);
      return;
    }
    if (this.leaders > 0) return;
    const { thanked } = this;
    const isThanked = (order: Order) => thanked !== undefined && isSameOrder(order, thanked);
    await this.announce(this.collectPlaced().filter((order) => !isThanked(order)));
  }

  /** As it is by now. */
  private find(order: Order | undefined): Order | undefined {
    return order && this.orders.find((each) => isSameOrder(each, order));
  }

  private change(order: Order, changes: Partial<Order>): Order {
    const present = this.find(order) ?? order;
    const changed = { ...present, ...changes };
    this.keep(this.orders.map((each) => (each === present ? changed : each)));
    return changed;
  }

  private keep(orders: readonly Order[]): void {
    this.orders = orders.filter((order) => order.stage !== "unpaid" || isDue(order));
    const stored = this.orders.map(({ content, ...order }) => order);
    keepInTab(KEY, stored.length > 0 ? stored : null);
  }
}

type StateAnswer = Awaited<ReturnType<qem.checkout.CheckoutService["loadOrderState"]>>;

const isDue = ({ payment, money }: Order) =>
  payment?.checkoutType === "AFTER_FINISHING" && money !== "paid";

/** Whether it may still be placed. */
const isOpen = ({ stage }: Order) => stage !== "placed" && stage !== "unpaid";

/** A partner's shop may sell several carts of one client. */
const isSameOrder = (first: Order, second: Order) =>
  first.key === second.key && String(first.itemIds) === String(second.itemIds);

async function isSold({ itemIds, key }: Order): Promise<boolean> {
  try {
    return await qem.checkout.checkoutService.isCartOrdered(itemIds, key ?? "");
  } catch (error) {
    const isAnswer = error instanceof qem.error.ServerException || qem.error.isNotFound(error);
    // A proxy's page says as little as a lost connection.
    if (!isAnswer) throw new qem.error.NetworkError("Was the cart sold? No answer", error);
    console.warn("The server can't tell what a partner's shop has sold:", error);
    return false;
  }
}

function idOf(result: qem.checkout.OrderResult): string | null {
  if (!result.isSuccessful()) throw result.getError();
  return result.getOrderId();
}
