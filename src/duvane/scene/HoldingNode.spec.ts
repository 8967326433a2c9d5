/*
 * Checks that holding still children changes the cost of a frame but not its picture. Held and
 * unheld rows go through the same changes and are compared as images, while spies on `draw` count
 * which boxes are really drawn.
 */
import { describe, expect, it, vi } from "vitest";
import { createCanvasContext2D } from "@/zirca/graphics";
import { Box, createScene, Picture } from "../testing/scene";
import { HoldingNode } from "./HoldingNode";

/** Twenty overlapping boxes in a row, of which the one in the middle is being dragged. */
function createRow({ isHeld }: { isHeld: boolean }) {
  const group = new HoldingNode();
  const boxes = Array.from({ length: 20 }, (_, index) => new Box(`hsl(${18 * index} 90% 50%)`, 6));
  for (const [index, box] of boxes.entries()) {
    // Steps of 1 are smaller than the boxes, so a wrong drawing order would show in the picture.
    box.translate(index - 10, index % 3);
    group.appendChild(box);
  }
  const scene = createScene(group);
  const draw = (size = 40) => {
    const context = createCanvasContext2D(size, size);
    new Picture(scene, size, context);
    return context.canvas.toDataURL();
  };
  const drag = (size?: number) => {
    boxes[10].translate(1, 1);
    return draw(size);
  };
  // New nodes start out invalid, and holding takes invalid children for changed ones; hence a
  // frame before `hold`.
  draw();
  if (isHeld) group.hold();
  drag();
  return { group, boxes, draw, drag };
}

type Row = ReturnType<typeof createRow>;

describe("a group that holds its still children", () => {
  it.each<[string, (row: Row) => void]>([
    ["nothing else changes", () => {}],
    ["a child below changes", ({ boxes }) => boxes[8].setSize(12)],
    ["a child above is removed", ({ boxes }) => boxes[19].remove()],
    ["children change places", ({ group, boxes }) => group.insertBefore(boxes[4], boxes[3])],
    ["the group moves", ({ group }) => group.translate(0, -5)],
    ["the group fades", ({ group }) => group.setOpacity(0.5)],
  ])("looks as without holding when %s", (_, change) => {
    const rows = [createRow({ isHeld: true }), createRow({ isHeld: false })];
    rows.forEach(change);
    // Removing the last box still leaves eight above the dragged one, just enough for a bitmap.
    expect(rows[0].drag()).toBe(rows[1].drag());
    // Another canvas size forces held bitmaps to be drawn anew.
    expect(rows[0].drag(50)).toBe(rows[1].drag(50));
  });

  it("draws only the dragged child until it is released, also while the pointer rests", () => {
    const { group, boxes, draw, drag } = createRow({ isHeld: true });
    const [below, dragged, above] = [0, 10, 19].map((index) => vi.spyOn(boxes[index], "draw"));
    const count = () => [below, dragged, above].map((spy) => spy.mock.calls.length);
    drag();
    draw();
    drag();
    // The bitmaps date from `createRow`, before the spies, so the outer boxes count 0.
    expect(count()).toEqual([0, 3, 0]);
    group.release();
    draw();
    expect(count()).toEqual([1, 4, 1]);
  });

  it("draws a child again that was still loading", () => {
    const { group, boxes, drag } = createRow({ isHeld: false });
    const loading = vi.spyOn(boxes[2], "draw").mockReturnValueOnce(false);
    group.hold();
    for (let frame = 0; frame < 3; frame++) drag();
    // The first frame leaves the bitmap unfinished, the second completes it and the third reuses
    // it.
    expect(loading).toHaveBeenCalledTimes(2);
  });
});
