/*
 * Checks that, without contents, the preview's id depends on the page's size: equal elements on
 * two sheets made with 200 get one id, that on a sheet made with 400 another.
 */
import { expect, it } from "vitest";
import { addPicture, createSheet, createSlicedFrame } from "../../testing/designs";
import { FramePreviewImageLoader } from "./FramePreviewImageLoader";

it("elements of one size share a frame's preview only on pages of one size", () => {
  const frame = createSlicedFrame();
  const [first, second, larger] = [200, 200, 400].map((width) => {
    const element = addPicture(createSheet(width), [50, 50, 60, 40]);
    return new FramePreviewImageLoader().getImageId({ frame, element });
  });
  expect(first).toBe(second);
  expect(first).not.toBe(larger);
});
