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

it("is another one as soon as something in the cart changes, or what the customer agrees to", async () => {
  await order.start({}, "24,95");
  expect([order.isSame("24,95"), order.isSame("19,95")]).toEqual([true, false]);
  const changes = [
    () => carts.updateItemQuantity(1, 2),
    () => carts.getCart().addItem(carts.getCart().getItem(1)!.clone()),
    () => carts.removeItem(1),
  ];
  for (const change of changes) {
    change();
    expect(order.isSame("24,95")).toBe(false);
    await order.start({}, "24,95");
  }
});

it("of a partner's shop may be sold again when the server can't tell what has become of it", async () => {
  order.setUploaded();
  const answer = qem.error.ServerErrorData.fromObject({ message: "No such page" });
  const ask = vi
    .spyOn(server, "isCartOrdered")
    .mockRejectedValue(new qem.error.ServerException(answer));
  await order.settle();
  expect(order.stage).toBe("uploaded");
  for (const error of [new qem.error.NetworkError("offline"), new Error("502")]) {
    ask.mockRejectedValue(error);
    await expect(order.settle()).rejects.toBeInstanceOf(qem.error.NetworkError);
  }
});
