import { afterEach, describe, expect, it, vi } from "vitest";
import { createCartService, giftCard, productOf } from "../checkout/testing/carts";
import { useShop } from "../testing/application";
import { stub } from "../testing/stub";

useShop();
afterEach(() => vi.restoreAllMocks());

const { cartService } = qem.cart;
const picture = stub<nuvel.io.Picture>({
  isLocal: () => true,
  getId: () => "beach",
  getOrientation: () => 1,
  getLastModified: () => 0,
  getSize: () => 1,
  getDimension: () => new nuvel.Dimension(3000, 2000),
});
const print = (quantity: number) =>
  new qem.cart.PhotoCartItem(0, productOf(1013), quantity, picture);
const addFault = (fault: object) =>
  fetch("/test/faults", {
    method: "POST",
    headers: { "Content-Type": "application/json" },
    body: JSON.stringify(fault),
  });
const idsOf = (cart: qem.cart.Cart) => cart.getItems().map((item) => item.getId());

describe("the cart", () => {
  it("replaces an item by its edited copy, and remembers the id under which that came", async () => {
    const { carts } = createCartService();
    const first = await carts.addItem(giftCard());
    await carts.addItem(giftCard());
    expect(carts.lastAddedItemId).toBe(0);

    await carts.addItem(giftCard("50", first.getId()));
    expect([carts.lastAddedItemId, idsOf(carts.getCart())]).toEqual([1, [2, 1]]);
    expect(carts.getCartTotalPrice()).toBe(nuvel.formatter.formatPrice(70));
  });

  it.each([
    ["steps", { type: "STEP", minimum: 10, allowedValues: [] }],
    ["fixed quantities", { type: "FIXED_VALUES", minimum: 0, allowedValues: [10, 50] }],
  ] as const)("begins with ten pieces of what is sold in %s from ten on", async (_, allowed) => {
    vi.spyOn(productOf(1016), "getQuantityRestriction").mockReturnValue(
      new qem.portfolio.QuantityRestriction({ maximum: 50, stepSize: 10, ...allowed }),
    );
    const { carts } = createCartService();
    expect((await carts.addItem(giftCard())).getQuantity()).toBe(10);
  });

  it("takes nothing whose pictures can't be reserved", async () => {
    const { carts } = createCartService();
    vi.spyOn(cartService, "reservePictures").mockRejectedValue(new Error("gone"));
    await expect(carts.addItem(giftCard())).rejects.toThrow("gone");
    expect(carts.getCart().isEmpty()).toBe(true);
  });

  it("loses all prints of a row at once", async () => {
    const { carts } = createCartService();
    await carts.addItem(print(2));
    await carts.addItem(print(3));
    expect(carts.removeItem(carts.getCartProducts()[0])).toBe(true);
    expect(carts.getCart().isEmpty()).toBe(true);
  });

  it("loses what was ordered, and neither an edited copy nor what came later", async () => {
    const { carts } = createCartService();
    const cards = [await carts.addItem(giftCard()), await carts.addItem(giftCard("50"))];
    const ordered = new Map(cards.map((card) => [card, 1]));
    carts.updateItemQuantity(1, 3);
    await carts.addItem(cards[1]!.clone());
    carts.clearCart(ordered);
    const left = carts.getCart().getItems();
    expect(left.map((item) => [item.getId(), item.getQuantity()])).toEqual([
      [1, 2],
      [2, 1],
    ]);
  });

  it("loses every print behind an entry that the server refuses", async () => {
    const { carts } = createCartService();
    for (const item of [print(2), giftCard(), print(3)]) await carts.addItem(item);
    expect(await carts.validateCartItems()).toBe(true);

    await addFault({ path: "qem/cart/validate", status: 200, body: [{ id: 1 }] });
    expect(await carts.validateCartItems()).toBe(false);
    expect(idsOf(carts.getCart())).toEqual([2]);
  });

  it("keeps an item whose product has other options by now, unless no editor could put it right", async () => {
    const { carts } = createCartService();
    const record = productOf(1016).toObject();
    const [amount] = record.options;
    const withdrawn = { ...amount!, values: [{ ...amount!.values[0]!, id: "10" }] };
    const tags = [qem.portfolio.ProductTag.TENZO_PRODUCT];
    for (const members of [{ options: [] }, { options: [withdrawn] }, { options: [], tags }]) {
      const older = qem.portfolio.Product.fromObject({ ...record, ...members });
      await carts.addItem(new qem.cart.CartItem(0, older));
    }
    expect(await carts.validateCartItems()).toBe(false);
    const left = carts.getCart().getItems();
    expect(left.map((item) => item.getOptions())).toEqual([{ amount: "20" }]);
  });

  it("shows the server's prices once it has them, and tells where they differ", async () => {
    const { carts } = createCartService();
    for (const item of [print(2), print(3), giftCard()]) await carts.addItem(item);
    await carts.loadOnlinePrices();
    const [prints, card] = carts.getCartProducts();
    vi.spyOn(card, "getPrice").mockReturnValue(19.994);

    expect([carts.hasChangedPrice(prints), carts.hasChangedPrice(card)]).toEqual([false, true]);
    expect(carts.getCartItemQuantityPrice(card)).toBe(nuvel.formatter.formatPrice(20));
    carts.removeCartPrice();
    expect(carts.getCartItemQuantityPrice(card)).toBe(nuvel.formatter.formatPrice(19.99));

    // Some servers price only the whole quantity.
    const price = await carts.loadOnlinePrices();
    vi.spyOn(price.getItemPrice(card.getCartItem().getId())!, "getUnitPrice").mockReturnValue(null);
    vi.mocked(card.getPrice).mockReturnValue(20);
    expect(carts.hasChangedPrice(card)).toBe(false);
  });

  it("keeps no coupon that the server has refused", async () => {
    const { carts } = createCartService();
    await carts.addItem(giftCard());
    await expect(carts.setCoupon("NON")).rejects.toThrow("n’est pas valable");
    vi.spyOn(cartService, "loadCartPrice").mockRejectedValueOnce(new Error("offline"));
    await expect(carts.setCoupon("UNCHECKED")).rejects.toThrow("offline");
    expect(carts.getCart().getCouponCodes()).toEqual(["UNCHECKED"]);
    expect((await carts.setCoupon("BIENVENUE10")).totalPrice).toBe(18);
    expect(carts.getCart().getCouponCodes()).toEqual(["BIENVENUE10"]);

    carts.getCart().setCouponCode("EXPIRED");
    await carts.loadOnlinePrices();
    expect(carts.getCart().getCouponCodes()).toEqual(["BIENVENUE10"]);
  });

  it("knows a refused coupon by the server's spelling, too", async () => {
    const { carts } = createCartService();
    await carts.addItem(giftCard());
    const load = cartService.loadCartPrice.bind(cartService);
    vi.spyOn(cartService, "loadCartPrice").mockImplementation(async (cart) => {
      const price = await load(cart);
      for (const coupon of price.getRejectedCoupons()) {
        const code = coupon.getCouponCode().trim().toUpperCase();
        vi.spyOn(coupon, "getCouponCode").mockReturnValue(code);
      }
      return price;
    });
    await expect(carts.setCoupon(" noel25")).rejects.toThrow("n’est pas valable");
    carts.getCart().setCouponCode("noel24");
    await carts.setCoupon("bienvenue10");
    expect(carts.getCart().getCouponCodes()).toEqual(["bienvenue10"]);
  });

  it("lies on the server in the web edition, where an item that is added twice stands once", async () => {
    const { carts } = createCartService("lumora");
    const item = await carts.addItem(giftCard("20", 77));
    item.setQuantity(3);
    await addFault({ path: "qem/cart/items/", status: 404, body: "" });
    await expect(carts.addItem(item)).rejects.toBeDefined();
    await carts.addItem(item);

    const stored = (await cartService.loadCart()).getItems();
    expect(stored.map((each) => [each.getId(), each.getQuantity()])).toEqual([[item.getId(), 3]]);
    expect(carts.getCart().isEmpty()).toBe(true);
  });
});
