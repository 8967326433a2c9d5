/*
 * Checks the presentation image with its magnifier, the geometry of the stencil's handles, and the
 * stencil editor as drawn. The widgets are driven by synthetic pointer and wheel events and judged
 * by cropping, visibility and canvas pixels, while the handle functions are called directly with
 * boxes and points.
 */
import { describe, expect, it } from "vitest";
import { show } from "../testing/items";
import { dragBox, findHandle, getCursor } from "./stencil-handles";

const { Box2, Vector2 } = nuvel.graphics;
const { WEST, NORTH_WEST, SOUTH_EAST } = nuvel.Direction;

/**
 * Takes x and y from the target's top left corner and turns them into the window coordinates that
 * events carry.
 */
function point(target: Element, type: string, x: number, y: number, more: WheelEventInit = {}) {
  const { left, top } = target.getBoundingClientRect();
  const init = {
    clientX: left + x,
    clientY: top + y,
    bubbles: true,
    pointerType: "mouse",
    ...more,
  };
  target.dispatchEvent(new (type === "wheel" ? WheelEvent : PointerEvent)(type, init));
}

describe("a presentation image of 1000 by 800", () => {
  function present(side: number) {
    // The zoomed view must be on the page with its id before the widget is created, because the
    // widget looks it up once, while it is constructed.
    const zoom = show(new qem.ui.ZoomedPresentationImage()).setId("zoom").setSize(200, 200);
    const element = Object.assign(document.createElement("div"), {
      style: "position: fixed; top: 0",
    });
    element.dataset["zoom"] = "zoom";
    const size = new nuvel.Dimension(1000, 800);
    const widget = show(new qem.ui.PresentationResource(element)).setSize(side, side);
    widget.setPresentationResource(
      new qem.presentation.PresentationImage("a", true, "a-%WIDTH%", size),
    );
    const image = widget.getFirstChild()!.element;
    // The last pixel of the fitted image of 300 by 240, to test the far edges.
    point(image, "pointerenter", 299, 239);
    return { zoom, image };
  }

  it("is fitted, asked for in that size, and magnified up to its edges", () => {
    const { zoom, image } = present(300);
    expect([image.offsetWidth, image.offsetHeight, image.offsetTop]).toEqual([300, 240, 30]);
    expect(image.style.backgroundImage).toContain(`a-${300 * devicePixelRatio}`);
    // One shown pixel stands for 1 / 0.3 of the resource. Centred on the pointer, x would be 299 /
    // 0.3 - 100, about 897, but it stops at 1000 - 200 = 800; y stops likewise at 800 - 200 = 600.
    expect(zoom.getCropping().toObject()).toEqual({ x: 800, y: 600, width: 200, height: 200 });
    // Twelve turns by 1.2 would bring 200 to about 1783, but the cropping ends at the image's
    // height of 800. The pointer is over (500, 400) of the resource, which gives x = 500 - 400 =
    // 100 and y = 0.
    for (let turns = 0; turns < 12; turns++) point(image, "wheel", 150, 120, { deltaY: -100 });
    expect(zoom.getCropping().round().toObject()).toEqual({
      x: 100,
      y: 0,
      width: 800,
      height: 800,
    });
    point(image, "pointerleave", 301, 0);
    expect(zoom.isVisible()).toBe(false);
  });

  it("has no magnifier where it shows almost whole", () => {
    // 1.25 * 900 is more than 1000, so the pointer's entry has nothing to start and the view stays
    // hidden.
    expect(present(900).zoom.isVisible()).toBe(false);
  });
});

describe("the box of a stencil, 200 by 100 at zoom 2", () => {
  const box = new Box2(128, 128, 200, 100);

  // Points count from the box's centre, so the right side lies at 100: 101 still catches it, 101.5
  // doesn't. A handle is named after the opposite side or corner, hence "w-resize" on the right.
  it.each([
    [101, 0, "w-resize"],
    [101.5, 0, "auto"],
    [100, 50, "nw-resize"],
    [-100, 50, "ne-resize"],
    [20, 20, "move"],
    [0, -62, "crosshair"],
  ])("shows at %d, %d the cursor %s", (x, y, cursor) => {
    expect(getCursor(findHandle(new Vector2(x, y), box, 2), 0)).toBe(cursor);
  });

  // The anchor stays in place, and x and y are the centre. Pulling the right side by 30 gives a
  // width of 230 and moves the centre by 15, so the left edge remains at 28. A corner keeps the
  // ratio of 2 to 1: 40 more in width brings 20 in height, although the pointer went down by 60.
  it.each([
    ["a side", WEST, [30, 9], [143, 128, 230, 100]],
    ["a corner, in its shape", NORTH_WEST, [40, 60], [148, 138, 240, 120]],
    ["a corner, down to its least size", SOUTH_EAST, [500, 500], [223, 173, 10, 10]],
  ] as const)("is resized by %s", (_, anchor, [dx, dy], expected) => {
    const to = new Vector2(dx, dy);
    const { x, y, width, height } = dragBox(box, { mode: "resize", anchor }, new Vector2(), to);
    expect([x, y, width, height]).toEqual(expected);
  });

  // The angle settles on a multiple of five and is given as a positive one: -3 goes to -5, which
  // is 355.
  it.each([
    [7, 5],
    [-3, 355],
  ])("turned by %d degrees rests at %d", (turn, expected) => {
    const to = new Vector2(0, -60).rotate(nuvel.math.toRadians(turn));
    const { rotation } = dragBox(box, { mode: "rotate" }, new Vector2(0, -60), to);
    expect(nuvel.math.toDegrees(rotation)).toBeCloseTo(expected);
  });
});

it("the stencil editor shows the design within the mask, and moves it with the pointer", async () => {
  const picture = (width: number, height: number, shape: string) =>
    `data:image/svg+xml,<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}">${shape}</svg>`;
  const editor = show(new qem.ui.StencilEditor()).setSize(400, 400);
  editor.setCompositionUrl(picture(9, 9, '<rect width="9" height="9" fill="red"/>'));
  editor.setCutmaskUrl(picture(200, 200, '<rect width="100" height="200" fill="blue"/>'));
  const canvas = editor.element.querySelector("canvas")!;
  // The canvas is read in device pixels, so the coordinates of the page are scaled first.
  const colorAt = (x: number, y: number) =>
    canvas
      .getContext("2d")!
      .getImageData(x * devicePixelRatio, y * devicePixelRatio, 1, 1)
      .data.join();
  // Polled because the pictures load asynchronously. The three points show the mask without the
  // design, the design within the mask, and nothing outside the mask.
  await expect
    .poll(() => [colorAt(20, 250), colorAt(100, 250), colorAt(300, 250)])
    .toEqual(["0,0,255,255", "255,0,0,255", "0,0,0,0"]);
  point(canvas, "pointerdown", 150, 250);
  point(canvas, "pointermove", 90, 270);
  point(canvas, "pointerup", 90, 270);
  expect(editor.getCompositionBox()).toMatchObject({ x: 98, y: 138 });
  // The design has moved left with the pointer and now covers the point where only the mask showed
  // before.
  expect(colorAt(20, 250)).toBe("255,0,0,255");
});
