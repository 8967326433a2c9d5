import { expect, it } from "vitest";
import "./global";
import { getAbsoluteUrl, getBaseUrl } from "./core/urls";
import { useShop } from "./testing/shop";

useShop();

it("opens a session and sells the shop's products", async () => {
  await qem.core.session.open();
  const portfolio = await qem.portfolio.portfolio.load();
  const [book] = portfolio.getProductsByTag("books");
  expect(book).toBeInstanceOf(qem.portfolio.Product);

  const options = Object.fromEntries(
    book!.getOptions().map((option) => [option.getId(), option.getDefaultValue()!.getId()]),
  );
  const price = book!.calculatePrice(options, 1)!.price;
  expect(price).toBe(book!.getProductPrice()?.getPrice());
  const surcharges = book!.getOptions().flatMap((option) => {
    const id = option.getId();
    const values = book!.getValidOptionValues(option, options);
    return values.map(
      (value) => book!.calculatePrice({ ...options, [id]: value.getId() }, 1)!.price - price,
    );
  });
  expect(Math.max(...surcharges)).toBeGreaterThan(0);
});

it("reads and writes the addresses through the global name", () => {
  const { qem } = globalThis as unknown as { qem: { baseUrl: string; localBaseUrl: string } };
  qem.baseUrl = "https://shop.example/";
  qem.localBaseUrl = "file:///data/";
  expect(getAbsoluteUrl("/qem/cart")).toBe("https://shop.example/qem/cart");
  expect(getBaseUrl(true)).toBe("file:///data/");
  qem.baseUrl = "https://other.example/";
  expect(qem.baseUrl).toBe("https://other.example/");
  expect(getBaseUrl()).toBe(qem.baseUrl);
});
