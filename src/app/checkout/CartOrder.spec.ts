import { TestBed } from "@angular/core/testing";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import "@/locales/fr";
import { CartService } from "../cart/CartService";
import { ConfirmService } from "../services/dialog/ConfirmService";
import { useShop } from "../testing/application";
import { stub } from "../testing/stub";
import { UserService } from "../user/UserService";
import { CartOrder } from "./CartOrder";
import { createCartService, giftCard } from "./testing/carts";

useShop();

const alert = vi.fn(async (_text: string) => true);
const user = { id: "marie" } as qem.user.User;
const whoseAccount = async () => ({ whose: "same", user }) as const;
const server = qem.checkout.checkoutService;
let carts: CartService;

/** As after a reload, when the cart is gone. */
function load(): CartOrder {
  carts = createCartService().carts;
  TestBed.resetTestingModule().configureTestingModule({
    providers: [
      { provide: CartService, useValue: carts },
      { provide: ConfirmService, useValue: { alert } },
      { provide: UserService, useValue: stub<UserService>({ user, whoseAccount }) },
    ],
  });
  return TestBed.inject(CartOrder);
}

const answer = (orderId: string | null, error: string | null = null) =>
  new qem.checkout.OrderResult({ successful: !error, orderId, error, key: "a" });

const askState = () => vi.spyOn(server, "loadOrderState");

beforeEach(() => {
  Object.assign(nuvel, { messages: nuvel.localizedMessages["fr"] });
  alert.mockClear();
  sessionStorage.clear();
  vi.spyOn(console, "warn").mockReturnValue();
  vi.spyOn(server, "startOrder").mockResolvedValue(answer("1001"));
  vi.spyOn(server, "finishOrder").mockRejectedValue(new Error("offline"));
});
afterEach(() => vi.restoreAllMocks());

async function startOrder(): Promise<CartOrder> {
  const order = load();
  carts.getCart().addItem(giftCard());
  await order.start({});
  return order;
}

it("takes what was ordered out of the cart, and leaves what came later", async () => {
  const order = await startOrder();
  const state = askState().mockRejectedValueOnce(new Error("offline"));
  await expect(order.finish(order.latest)).rejects.toThrow("offline");
  expect(order.stage).toBe("inDoubt");

  carts.updateItemQuantity(1, 3);
  expect(order.stage).toBe("none");
  carts.getCart().addItem(giftCard("50"));
  state.mockResolvedValue({ paid: true, placed: true });
  expect(await order.findWayPast()).toBe("/checkout/cart");
  expect(alert.mock.calls[0]![0]).toContain("1001");
  const items = carts.getCart().getItems();
  expect(items.map((item) => [item.getQuantity(), item.getOptions()["amount"]])).toEqual([
    [2, "20"],
    [1, "50"],
  ]);
  expect(await order.findWayPast()).toBeNull();
});

it("is placed although the server refuses whoever is logged in by now", async () => {
  const order = await startOrder();
  order.noteMoney("paid", order.latest!);
  vi.mocked(server.finishOrder).mockResolvedValue(answer(null, "Pas la vôtre."));
  const state = askState().mockResolvedValueOnce({ paid: false, placed: false });
  await expect(order.finish(order.latest)).rejects.toBe("Pas la vôtre.");
  expect(order.findNextStep()).toMatchObject({ step: "askCustomer" });
  state.mockResolvedValue({ paid: true, placed: true });
  expect(await order.findWayPast()).toBe("/checkout/finish");
});

it("believes no answer that is older than what it knows", async () => {
  const order = await startOrder();
  let answerLate: (state: { paid: boolean; placed: boolean }) => void = () => {};
  askState().mockReturnValue(new Promise((resolve) => (answerLate = resolve)));
  const asked = order.ask(order.latest!);
  order.noteMoney("paid", order.latest!);
  answerLate({ paid: false, placed: false });
  await asked;
  expect(order.latest?.money).toBe("paid");
});

it("is forgotten when the server doesn't know it, and leaves the way free", async () => {
  const order = await startOrder();
  askState().mockResolvedValue(null);
  expect(await order.findWayPast()).toBeNull();
  expect([order.latest, sessionStorage.length]).toEqual([undefined, 0]);
});

it("is finished after a reload, once it is paid", async () => {
  await startOrder();
  askState().mockResolvedValue({ paid: true, placed: false });
  vi.mocked(server.finishOrder).mockResolvedValue(answer("1001"));
  await load().watch();
  expect(server.finishOrder).toHaveBeenCalledWith("1001");
  expect(alert.mock.calls[0]![0]).toContain("1001");
});

it("of a partner's shop is sold again when the server can't tell what has become of it", async () => {
  const order = load();
  carts.getCart().addItem(giftCard());
  order.setUploaded();
  const answer = qem.error.ServerErrorData.fromObject({ message: "No such page" });
  const ask = vi
    .spyOn(server, "isCartOrdered")
    .mockRejectedValue(new qem.error.ServerException(answer));
  expect(await order.findWayPast()).toBeNull();
  for (const error of [new qem.error.NetworkError("offline"), new Error("502")]) {
    ask.mockRejectedValue(error);
    await expect(order.findWayPast()).rejects.toBeInstanceOf(qem.error.NetworkError);
  }
});

it("is told of after a reload, as soon as the customer comes back from paying it", async () => {
  await startOrder();
  const state = askState().mockResolvedValue({ paid: false, placed: false });
  await load().watch();
  state.mockRejectedValueOnce(new qem.error.NetworkError("offline"));
  window.dispatchEvent(new Event("focus"));
  await expect.poll(() => state.mock.calls.length).toBe(2);
  expect(alert).not.toHaveBeenCalled();
  state.mockResolvedValue({ paid: true, placed: true });
  window.dispatchEvent(new Event("online"));
  await expect.poll(() => alert.mock.calls.length).toBe(1);
  window.dispatchEvent(new Event("focus"));
  expect(state).toHaveBeenCalledTimes(3);
});

it("is told of when the thank-you page was gone before it showed the order", async () => {
  askState().mockResolvedValue({ paid: false, placed: true });
  for (const isShown of [false, true]) {
    const order = await startOrder();
    order.place("1001");
    expect([order.thank()?.id, carts.getCart().isEmpty()]).toEqual(["1001", true]);
    if (isShown) order.noteShown();
    await load().watch();
  }
  expect(alert).toHaveBeenCalledTimes(1);
});

it("lives in memory when the storage takes nothing", async () => {
  vi.spyOn(Storage.prototype, "setItem").mockImplementation(() => {
    throw new DOMException("full", "QuotaExceededError");
  });
  const order = await startOrder();
  askState().mockResolvedValue({ paid: true, placed: true });
  expect(await order.finish(order.latest)).toBe("1001");
});
