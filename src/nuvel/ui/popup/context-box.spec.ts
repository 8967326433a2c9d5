import { afterEach, describe, expect, it } from "vitest";
import { IllegalStateError } from "../../core/errors";
import { get } from "../component";
import { clearStage, show } from "../testing/pointer";
import { ContextBox } from "./context-box";

afterEach(clearStage);

describe("a context box", () => {
  const parent = { width: 300, height: 200, scrollX: 0, scrollY: 0 };
  const createBox = () =>
    get(
      show('<p style="position: absolute; margin: 0; width: 60px; height: 40px"></p>'),
      ContextBox,
    )!;

  it.each([
    ["below the area", { left: 120, top: 50 }, "bottom", 110, 90],
    ["to its left at the lower edge", { left: 120, top: 150 }, "left", 60, 150],
    ["above it in the lower left corner", { left: 20, top: 150 }, "top", 10, 110],
    ["to its right", { left: 5, top: 100 }, "right", 45, 100],
    ["in the corner when there is no room", { left: 5, top: 190 }, "", 0, 0],
  ])("stands %s", (_, area, side, x, y) => {
    const box = createBox().setAlignArea({ ...area, width: 40, height: 40, parent });
    box.addClass("top").show();
    expect([box.getX(), box.getY()]).toEqual([x, y]);
    expect(box.element.className.replace(/nuvel-\S+ ?/g, "").trim()).toBe(side);
  });

  it("measures a component in its scrolled parent", () => {
    const stage = show(
      '<div style="position: relative; width: 300px; height: 200px; overflow: auto">' +
        '<i style="position: absolute; left: 10px; top: 400px; width: 20px; height: 500px"></i></div>',
    );
    stage.scrollTop = 100;
    const box = createBox().setAlignArea(get(stage.firstElementChild));
    expect(box.getAlignArea()).toMatchObject({
      top: 400,
      left: 10,
      height: 500,
      parent: { height: 200, scrollY: 100 },
    });
    expect(() => box.setAlignArea(null).show()).toThrow(IllegalStateError);
  });
});
