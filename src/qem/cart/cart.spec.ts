import { beforeEach, describe, expect, it, vi } from "vitest";
import { Dimension } from "@/nuvel/core/geometry";
import { URLPicture } from "@/nuvel/io/files";
import { portfolio } from "../portfolio/portfolio";
import { PriceFormula, PriceFormulas, ProductPriceCalculationInfo } from "../portfolio/prices";
import { Product } from "../portfolio/product";
import { type ProductRecord, ProductTag } from "../records/catalogue";
import { optionRecord, productRecord } from "../testing/catalogue";
import { Cart } from "./cart";
import { CartItem, PhotoCartItem } from "./items";

const product = (members: Partial<ProductRecord> = {}) =>
  Product.fromObject(productRecord(members));
const book = product();

let cart: Cart;
beforeEach(() => {
  cart = new Cart();
});

describe("an item that is added", () => {
  it("is a copy with an id of its own, and replaces the one with the same id", () => {
    const item = new CartItem(0, book);
    const first = cart.addItem(item);
    const second = cart.addItem(item);
    expect(cart.getItems()).toEqual([first, second]);
    expect(first.getId()).not.toBe(second.getId());
    const edited = first.clone();
    edited.setQuantity(5);
    cart.addItem(edited);
    expect(cart.getItems().map((each) => each.getQuantity())).toEqual([1, 5]);
    expect(cart.getItem(first.getId())).not.toBe(edited);
  });

  it("pushes out those of another laboratory", () => {
    cart.addItem(book);
    const mug = product({ id: 2, orderMixId: 2 });
    expect(cart.allowsProduct(mug)).toBe(false);
    cart.addItem(mug);
    expect(cart.getItems().map((item) => item.getProduct())).toEqual([mug]);
  });

  it("tells first of itself, then of the cart, and later of its changes", () => {
    const events: string[] = [];
    cart.onItemAdded().add(() => events.push("onItemAdded"));
    cart.on("add", () => events.push("add"));
    cart.onChanged().add(() => events.push("onChanged"));
    cart.on("change", () => events.push("change"));
    const item = cart.addItem(book);
    expect(events.splice(0)).toEqual(["onItemAdded", "add", "onChanged", "change"]);
    item.setQuantity(2);
    expect(events.splice(0)).toEqual(["onChanged", "change"]);
    cart.removeItem(item.getId());
    item.setQuantity(3);
    expect(events).toEqual(["onChanged", "change"]);
    const message = `No cart item with id ${item.getId()} found for deletion`;
    expect(() => cart.removeItem(item.getId())).toThrow(message);
  });
});

it("follows the catalogue's prices while somebody looks", () => {
  const item = cart.addItem(book);
  const [itemChange, change] = [vi.fn(), vi.fn()];
  item.on("change", itemChange);
  portfolio.onChanged().trigger(portfolio);
  expect(itemChange).not.toHaveBeenCalled();
  cart.onChanged().add(change);
  portfolio.onChanged().trigger(portfolio);
  expect(itemChange).toHaveBeenCalledOnce();
  expect(change).toHaveBeenCalledOnce();
  cart.onChanged().remove(change);
  portfolio.onChanged().trigger(portfolio);
  expect(itemChange).toHaveBeenCalledOnce();

  cart.one("change", change);
  portfolio.onChanged().trigger(portfolio);
  portfolio.onChanged().trigger(portfolio);
  expect([itemChange.mock.calls.length, change.mock.calls.length]).toEqual([2, 2]);
});

describe("prints", () => {
  // From five prints on each costs half.
  const formulas = [new PriceFormula(1, 1, 0.2, 0.2, null, null)];
  formulas.push(new PriceFormula(5, 1, 0.5, 0.1, null, null));
  const prices = new PriceFormulas(formulas);
  const info = new ProductPriceCalculationInfo(7, {}, [], [], {}, null, prices, null);
  const format = product({
    id: 7,
    priceCalculationInfo: { 7: info.toObject() },
    tags: [ProductTag.PRINT, ProductTag.PHOTO_PRODUCT],
    options: [
      optionRecord("paperType", ["matt", "glossy"]),
      optionRecord("crop", ["true", "false"]),
    ],
  });
  const photo = new URLPicture("a.jpg", new Dimension(3, 2));
  const print = (quantity: number, options: Record<string, string> = {}) => {
    const item = new PhotoCartItem(0, format, quantity, photo);
    item.setOptions(options);
    return cart.addItem(item);
  };

  it("of one kind are priced as one item", () => {
    const first = print(1);
    print(2);
    const glossy = print(4, { paperType: "glossy" });
    print(3);
    const priceCart = cart.getPriceCart();
    expect(priceCart.getItems().map((item) => [item.getId(), item.getQuantity()])).toEqual([
      [first.getId(), 6],
      [glossy.getId(), 4],
    ]);
    expect(priceCart.getSourceItems(first.getId())).toHaveLength(3);
    expect(cart.getTotalQuantity()).toBe(10);
    const rows = cart.getGroupedItems();
    expect(rows.map((row) => [row.getPrice(), row.getUnitPrice()])).toEqual([
      [0.6, 0.1],
      [0.8, 0.2],
    ]);
  });

  it("stand together in the cart, one row for each paper", () => {
    print(1);
    cart.addItem(book);
    print(2, { paperType: "glossy" });
    print(3, { crop: "false" });
    const rows = cart.getGroupedItems();
    expect(rows.map((row) => [row.getOptions(), row.getQuantity()])).toEqual([
      [{ paperType: "matt" }, 4],
      [{ paperType: "glossy" }, 2],
      [{}, 1],
    ]);
    expect(() => rows[0]!.setQuantity(9)).toThrow("2 photos");
    rows[2]!.setQuantity(9);
    expect(cart.getTotalQuantity()).toBe(15);
  });
});
