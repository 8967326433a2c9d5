/*
 * Tests that the loader for cropped pictures reuses one decoded photo when the cropping of a frame
 * changes.
 */
import "../../testing/late";
import { expect, it, vi } from "vitest";
import { croppedEditablePictureImageLoader } from "./editable-picture-image-loader";

it("decodes a photo once for all its croppings", async () => {
  const canvas = Object.assign(document.createElement("canvas"), { width: 600, height: 400 });
  const picture = new nuvel.io.URLPicture(canvas.toDataURL(), new nuvel.Dimension(600, 400));
  // The spy sits on the picture itself, so it counts decodings and not requests to the loader.
  const decode = vi.spyOn(picture, "loadImage");
  const frame = new qem.composition.PictureElement({
    position: new nuvel.Point(0, 0),
    size: new nuvel.Dimension(90, 120),
    picture,
  });
  const shapes: number[][] = [];
  // The croppings take 300 by 150 and 300 by 300 pixels of the 600 by 400 photo. Fitted into 128,
  // they give 128 by 64 and 128 by 128.
  for (const height of [0.375, 0.75]) {
    frame.setCropping(new qem.io.Cropping(0.5, 0.5, 0.5, height));
    const cached = croppedEditablePictureImageLoader.loadImage(frame, 128, qem.imageCache);
    const image = await cached.getPromise();
    shapes.push([image.width, image.height]);
  }
  expect(shapes).toEqual([
    [128, 64],
    [128, 128],
  ]);
  expect(decode).toHaveBeenCalledOnce();
});
