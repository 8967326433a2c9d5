/*
 * Registers a canvas class and checks that `createCanvas` then makes instances of it with the size
 * asked for, while an element of the page no longer counts as a canvas.
 */
import { afterEach, expect, it } from "vitest";
import {
  createCanvas,
  isCanvas,
  resetCustomCanvasTypes,
  resetCustomImageType,
} from "@/zirca/graphics";
import { isHeadless, registerHostTypes } from "./hostTypes";

// Undoes the registration, which would otherwise outlast the test.
afterEach(() => {
  resetCustomCanvasTypes();
  resetCustomImageType();
});

it("a process without a page lends its canvas types", () => {
  class Canvas {
    width = 0;
    height = 0;
  }
  registerHostTypes({ Canvas: Canvas as never });
  const canvas = createCanvas(3, 2);
  expect(canvas).toBeInstanceOf(Canvas);
  expect(canvas).toMatchObject({ width: 3, height: 2 });
  expect(isCanvas(document.createElement("canvas"))).toBe(false);
  expect(isHeadless()).toBe(false);
});
