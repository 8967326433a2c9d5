import "../testing/late";
import { expect, it, vi } from "vitest";
import { addFault, useShop } from "../testing/shop";
import { Recommendation } from ".";

useShop();

it("asks for the next step until the server has chosen, and then for the layout", async () => {
  const answer = (name: string, body: object) =>
    addFault({ path: `qem/recommendation/${name}`, status: 200, body });
  await answer("chooseImages", { result: "final", progress: 1 });
  await answer("layoutRecommendedProduct", {});
  const open = vi.spyOn(XMLHttpRequest.prototype, "open");
  const heard: unknown[] = [];
  const recommendation = new Recommendation(
    12,
    0.8,
    (progress) => heard.push(progress),
    () => heard.push("layout"),
  );
  await recommendation.calculationCallback({ result: "continue", next: 3, progress: 0.5 });
  expect(heard).toEqual([0.4, 0.8, "layout"]);
  expect(open.mock.calls.map(([, url]) => url)).toEqual([
    expect.stringContaining("/chooseImages?next=3&cartItemId=12"),
    expect.stringContaining("/layoutRecommendedProduct?cartItemId=12"),
  ]);
});
