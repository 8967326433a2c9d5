import { expect, it } from "vitest";
import { useShop } from "../../testing/application";
import { CartItemOptionData } from "./CartItemOptionData";

const BOOK = 1017;

useShop();

it("values tell what they cost more or less, without touching the item", async () => {
  const { CompositionCartItem } = await import("@/composer/project/CompositionCartItem");
  const item = new CompositionCartItem(
    0,
    qem.portfolio.portfolio.getProductWithFallbackToGroupIdAndOptions(BOOK, null, {}),
  );
  const values = item.getValidOptionValues("pagecount");
  await item.setOptionValue("pagecount", values[1]);
  const before = [{ ...item.getOptions() }, item.getUnitPrice()];

  const option = item
    .getProduct()
    .getOptions()
    .filter((each) => each.getId() === "pagecount")[0];
  const { valueItems, currentValueItem } = new CartItemOptionData(option, values, item);

  expect(currentValueItem).toBe(valueItems[1]);
  expect(valueItems.slice(0, 3).map(({ subTitle }) => subTitle.slice(0, 2))).toEqual([
    "- ",
    "",
    "+ ",
  ]);
  expect([item.getOptions(), item.getUnitPrice()]).toEqual(before);
});
