/*
 * Checks a canvas's pixel size against its displayed size and a mocked device pixel ratio, frame
 * by frame. Each test gets a new canvas in the document, and the tests wait for frames because
 * fitting and drawing are put off until then.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { CanvasElement } from "./CanvasElement";

const ratio = vi.spyOn(window, "devicePixelRatio", "get").mockReturnValue(1);
/**
 * Callbacks run in the order requested, so a redraw asked for earlier has happened when this
 * resolves.
 */
const frame = () => new Promise(requestAnimationFrame);

let canvas: CanvasElement;

beforeEach(() => {
  ratio.mockReturnValue(1);
  canvas = new CanvasElement();
  document.body.replaceChildren(canvas.valueOf());
});

afterEach(() => {
  // The last test has destroyed it already.
  if (!canvas.isDestroyed()) canvas.destroy();
});

const pixels = () => {
  const { width, height } = canvas.valueOf();
  return `${width}x${height}`;
};

describe("a canvas element", () => {
  it("has pixels for its displayed size without borders", async () => {
    ratio.mockReturnValue(1.5);
    canvas.getStyle().cssText =
      "width: 301px; height: 0; border: solid; border-width: 0 1px; box-sizing: border-box";
    await frame();
    // 301 less two 1px borders is 299, times 1.5 is 448.5, rounded to 449. The height of 0 is
    // raised to 1.
    expect(pixels()).toBe("449x1");
  });

  it("follows its element's size and the pixel ratio", async () => {
    const drawn: string[] = [];
    canvas.onDraw.connect(() => drawn.push(pixels()));
    await frame();
    canvas.getStyle().cssText = "width: 200px; height: 100px";
    window.dispatchEvent(new Event("resize"));
    await frame();
    ratio.mockReturnValue(2);
    window.dispatchEvent(new Event("resize"));
    await frame();
    expect(drawn).toEqual(["300x150", "200x100", "400x200"]);
  });

  it("is sharp from its first frame and keeps its size, also one that no style gives it", async () => {
    const element = document.createElement("canvas");
    element.width = 300;
    element.height = 150;
    canvas.valueOf().replaceWith(element);
    canvas.destroy();
    canvas = new CanvasElement(element);
    ratio.mockReturnValue(2);
    // Without a style, 600x300 pixels would also double the displayed size, and further frames
    // would double it again. Three frames show that it stays at 300x150.
    for (let i = 0; i < 3; i++) {
      await frame();
      canvas.invalidate();
      expect([pixels(), String(canvas.getSize())]).toEqual(["600x300", "300x150"]);
    }
  });

  it("is drawn once a frame", async () => {
    const draw = vi.fn();
    canvas.onDraw.connect(draw);
    for (let i = 0; i < 5; i++) canvas.invalidate();
    await frame();
    canvas.setSize(20, 10);
    // The pixels change at once; only the drawing waits for the frame.
    expect(pixels()).toBe("20x10");
    await frame();
    expect(draw).toHaveBeenCalledTimes(2);
  });

  it("does nothing more once destroyed", async () => {
    const draw = vi.fn();
    const error = vi.spyOn(console, "error");
    canvas.onDraw.connect(draw);
    // A frame requested by the constructor may still be due here and has to end without drawing.
    canvas.destroy();
    ratio.mockReturnValue(3);
    window.dispatchEvent(new Event("resize"));
    await frame();
    expect(draw).not.toHaveBeenCalled();
    expect(error).not.toHaveBeenCalled();
  });
});
