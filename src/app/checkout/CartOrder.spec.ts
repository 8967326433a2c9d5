import { TestBed } from "@angular/core/testing";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { CartService } from "../cart/CartService";
import { useShop } from "../testing/application";
import { CartOrder } from "./CartOrder";
import { createCartService, giftCard } from "./testing/carts";

useShop();

const server = qem.checkout.checkoutService;
let carts: CartService;
let order: CartOrder;

beforeEach(() => {
  carts = createCartService().carts;
  carts.getCart().addItem(giftCard());
  TestBed.resetTestingModule().configureTestingModule({
    providers: [{ provide: CartService, useValue: carts }],
  });
  order = TestBed.inject(CartOrder);
  vi.spyOn(console, "warn").mockReturnValue();
  const started = { successful: true, orderId: "1001", error: null, key: "a" };
  vi.spyOn(server, "startOrder").mockResolvedValue(new qem.checkout.OrderResult(started));
});
afterEach(() => vi.restoreAllMocks());

it("is another one as soon as something in the cart changes, unless it is paid", async () => {
  const state = vi
    .spyOn(server, "loadOrderState")
    .mockResolvedValue({ paid: false, placed: false });
  await order.start({}, "24,95");
  expect(await order.findNextStep("24,95")).toBe("pay");
  expect(await order.findNextStep("19,95")).toBe("order");
  carts.updateItemQuantity(1, 2);
  expect(await order.findNextStep("24,95")).toBe("order");
  state.mockResolvedValue({ paid: true, placed: false });
  expect(await order.findNextStep("24,95")).toBe("finish");
  state.mockResolvedValue(null);
  expect(await order.findNextStep("24,95")).toBe("order");
});

it("of a partner's shop is sold again when the server can't tell what has become of it", async () => {
  order.setUploaded();
  const answer = qem.error.ServerErrorData.fromObject({ message: "No such page" });
  const ask = vi
    .spyOn(server, "isCartOrdered")
    .mockRejectedValue(new qem.error.ServerException(answer));
  expect(await order.isSold()).toBe(false);
  for (const error of [new qem.error.NetworkError("offline"), new Error("502")]) {
    ask.mockRejectedValue(error);
    await expect(order.isSold()).rejects.toBeInstanceOf(qem.error.NetworkError);
  }
});
