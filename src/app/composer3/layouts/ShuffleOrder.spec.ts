import { expect, it } from "vitest";
import { ShuffleOrder } from "./ShuffleOrder";

/** The layouts that this many taps apply, starting from the first. */
function shuffle(ids: string, taps: number): string[] {
  const previews = [...ids].map((layoutId) => ({ layoutId }));
  const order = new ShuffleOrder();
  let selected = ids[0];
  order.refresh(previews, selected);
  return Array.from({ length: taps }, () => {
    selected = order.take(previews, selected)!.layoutId;
    return selected;
  });
}

it("lets two layouts alternate", () => {
  expect(shuffle("ab", 5).join("")).toBe("babab");
});

it("shows every other layout once, then all of them, starting with the last but one", () => {
  const shown = shuffle("abcde", 9);
  expect(shown.slice(0, 4).sort().join("")).toBe("bcde");
  expect(shown[4]).toBe(shown[2]);
  expect(shown.slice(4).sort().join("")).toBe("abcde");
});

it("never spends a tap on the layout that is applied", () => {
  expect(`a${shuffle("abcd", 40).join("")}`).not.toMatch(/(.)\1/);
});
