import { describe, expect, it } from "vitest";
import { OverflowingSections, type SectionKey } from "./OverflowingSections";

/** 150 px that always stay, and 440 px with all sections. */
function createBar(widths: Partial<Record<SectionKey, number>> = {}) {
  const all = { mirror: 80, layer: 60, cutAndPaste: 110, delete: 40, ...widths };
  let hidden: readonly string[] = [];
  const shown = () => Object.entries(all).filter(([key]) => !hidden.includes(key));
  return new OverflowingSections({
    getWidth: () => shown().reduce((sum, [, width]) => sum + (width ?? 0), 150),
    measure: (key) => Object.fromEntries(shown())[key],
    update: (keys) => {
      hidden = keys;
    },
  });
}

describe("the toolbar's sections", () => {
  it.each([
    [[440], []],
    [[439], ["mirror"]],
    [[200], ["mirror", "layer", "cutAndPaste"]],
    [
      [100, 360],
      ["mirror", "layer"],
    ],
    [[100, 361], ["mirror"]],
  ])("with room for %j px leave out %j", (widths, hidden) => {
    const sections = createBar();
    for (const width of widths) sections.fit(width);
    expect(sections.hiddenElements).toEqual(hidden);
  });

  it("all stay while the first one has never been measured", () => {
    const sections = createBar({ mirror: undefined });
    sections.fit(100);
    expect(sections.hiddenElements).toEqual([]);
  });

  it("can be given the same order again", () => {
    const order: SectionKey[] = ["delete", "layer"];
    const sections = createBar();
    sections.setOrderOfHide(order);
    sections.fit(400);
    sections.setOrderOfHide(order);
    sections.fit(100);
    expect([order, sections.hiddenElements]).toEqual([
      ["delete", "layer"],
      ["delete", "layer"],
    ]);
  });
});
