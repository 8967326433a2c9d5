import { describe, expect, it } from "vitest";
import type { PriceCalculationRecord } from "../records/catalogue";
import { calculatePrice, optionFactor } from "./price";

const product: PriceCalculationRecord = {
  productId: 1,
  optionPrices: { format: { large: 5 } },
  multiplicatorOptions: [],
  dependsOnOptions: [],
  dependentOptionPrices: {},
  productPrice: null,
  priceFormulas: null,
  basePrice: 10,
};

const formula = (
  minQuantity: number,
  addonStep: number,
  basePrice: number,
  addonPrice: number,
) => ({
  minQuantity,
  addonStep,
  basePrice,
  addonPrice,
  origBasePrice: null,
  origAddonPrice: null,
});

describe("a price", () => {
  it.each([
    ["base price by quantity", {}, {}, 3, 30],
    ["chosen option", {}, { format: "large" }, 2, 30],
    ["option that multiplies", { multiplicatorOptions: ["n"] }, { n: "4", format: "large" }, 1, 60],
    [
      "surcharge by several options",
      {
        dependsOnOptions: ["paper", "pages"],
        dependentOptionPrices: { paper: { "thick,36": 4 } },
      },
      { pages: "36", paper: "thick" },
      1,
      14,
    ],
    [
      "formula of the quantity reached",
      { priceFormulas: { formulas: [formula(1, 1, 0.15, 0.15), formula(50, 10, 6, 1)] } },
      {},
      61,
      8,
    ],
  ])("has its %s", (_, more, options, quantity, price) => {
    expect(calculatePrice({ ...product, ...more }, options, quantity).price).toBe(price);
  });

  it("is rounded to whole cents, half cents up", () => {
    expect(calculatePrice({ ...product, basePrice: 1.005 }, {}, 1).price).toBe(1.01);
  });

  it("remembers what it was before a reduction", () => {
    const reduced = { ...formula(1, 1, 15, 15), origBasePrice: 20, origAddonPrice: 20 };
    const info = { ...product, priceFormulas: { formulas: [reduced] } };
    expect(calculatePrice(info, {}, 2)).toEqual({ price: 30, unitPrice: 15, originalPrice: 40 });
  });
});

it.each([
  ["panels", "3 x 2", 6],
  ["frameSize", "20 X 30", 100],
  ["itemCount", "12", 12],
])("multiplies by the value of %s", (id, value, factor) => {
  expect(optionFactor(id, value)).toBe(factor);
});
