/*
 * Runs the validator against the test shop: a lost product makes an item invalid, a failing server
 * changes nothing, and missing resources can be removed. Faults are cleared after each test, so
 * that the next one finds the shop working.
 */
import { afterEach, expect, it } from "vitest";
import { CartItem, CompositionCartItem } from "../cart/items";
import { portfolio } from "../portfolio/portfolio";
import type { Product } from "../portfolio/product";
import { createDesign } from "../testing/designs";
import { addFault, clearFaults, useShop } from "../testing/shop";
import { CartItemValidator } from "./cart-item-validator";

useShop();
afterEach(clearFaults);
const validator = new CartItemValidator();
/**
 * The shop has no product with the id 1. The cast lets this pass as a product with just the
 * methods that these tests need.
 */
const vanished = { getId: () => 1, getOptions: () => [], hasDependentOptions: () => false };

it("refuses an item whose product is gone", async () => {
  const result = await validator.checkCartItem(new CartItem(1, vanished as unknown as Product));
  expect(result.isValid()).toBe(false);
  expect(result.getProblems()).toEqual(["PRODUCT_MISSING"]);
  await expect(validator.repairCartItem(result)).rejects.toThrow("Cart item not valid");
});

it.each([
  ["there is no connection", { drop: "before" }],
  ["the server fails", { status: 502, body: "Bad gateway" }],
] as const)("keeps an item when %s", async (_, fault) => {
  await addFault({ path: "qem/portfolio", ...fault });
  const result = await validator.checkCartItem(new CartItem(1, vanished as unknown as Product));
  // Neither a lost connection nor a 502 says that the product is gone, so no problem may be
  // reported.
  expect([result.isValid(), result.hasProblems()]).toEqual([true, false]);
});

it("removes missing resources from a design", async () => {
  const [product] = await portfolio.loadProducts();
  const design = createDesign([]);
  const withdrawn = new qem.composition.PageBackground("qem:/resources/SMP/backgrounds/withdrawn");
  design.getPages()[0].setBackground(withdrawn);
  const item = new CompositionCartItem(1, product!, 1, null, design);
  const result = await validator.checkCartItem(item);
  // Missing resources leave the item valid, which `repairCartItem` requires.
  expect([result.isValid(), result.getProblems()]).toEqual([true, ["RESOURCES_MISSING"]]);
  // The item stays the same object and gets a new design, so the cart needn't replace it.
  expect(await validator.repairCartItem(result)).toBe(item);
  expect((await validator.checkCartItem(item)).hasProblems()).toBe(false);
});
