import { afterEach, expect, it } from "vitest";
import { clearStage, show, TestPointer } from "@/nuvel/ui/testing/pointer";
import { productRecord } from "../testing/catalogue";
import { createFrame } from "../testing/designs";
import { colorAt, createQuarters } from "../testing/drawing";

const { AdjustFilter, EditablePictureViewer, Filters, PictureEditor } = qem.picedit;

afterEach(clearStage);

it.each([
  ["No Filter", [200, 100, 50]],
  ["Brighter", [250, 142, 88]],
  ["Moody", [178, 108, 73]],
  ["Warmer", [203, 98, 50]],
])("filters a pixel with the preset %s, read from its stored form", (name, expected) => {
  const image = new ImageData(new Uint8ClampedArray([200, 100, 50, 77]), 1);
  Filters.fromObject(Filters.fromObject(new Filters().defaultFilters[name]).toObject()).execute(
    image,
  );
  expect([...image.data]).toEqual([...expected, 77]);
});

it("edits a copy, takes a section back, and applies what is left as one change", () => {
  const frame = createFrame([9, 9, 9, 9], createQuarters());
  const changes: number[] = [];
  frame.onEditablePictureChanged().add(() => changes.push(frame.getFilters().length));
  const editor = new PictureEditor();
  editor.setup(frame);
  editor.addFilters([...editor.getDefaultFilters()["Sepia"], new AdjustFilter()]);
  editor.saveTemporarySettings();
  editor.addFilters(editor.getDefaultFilters()["Darker"]);
  editor.loadTemporarySettings();
  expect(editor.getActiveDefaultFilterName()).toBe("Sepia");
  editor.apply();
  expect(changes).toEqual([2]);
});

it("prints of a phone's upright photo what the crop tool showed", async () => {
  const product = qem.portfolio.Product.fromObject(
    productRecord({ size: { width: 150, height: 100 } }),
  );
  const print = new qem.cart.PhotoCartItem(1, product, 1, createQuarters(6));
  const canvas = show(
    '<canvas style="position:fixed;left:0;top:0;width:900px;height:500px"></canvas>',
  );
  const cropper = new qem.cropper.Cropper(canvas).setEditablePicture(print);
  cropper.setAspectRatio(3 / 2);
  // The photo stands 300 × 450 in the middle; the box, 300 × 200, goes to its top.
  new TestPointer().down(canvas, 450, 250).move(450, 0).up(450, 0);
  expect(cropper.getAspectRatio()).toBeCloseTo(1.5);
  await expect
    .poll(() => [350, 550].map((x) => colorAt(cropper.element, x, 100)))
    .toEqual(["blue", "red"]);
  print.prepareForOrder();
  const stored = new nuvel.Dimension(600, 400);
  expect(print.getCropping()?.toRectangle(stored).round().toObject()).toEqual({
    x: 0,
    y: 0,
    width: 267,
    height: 400,
  });

  // Its lower right corner, inwards: the proportions stay, and the box keeps 50 pixels.
  new TestPointer().down(canvas, 600, 225).move(0, 0).up(0, 0);
  expect(print.getCropping()?.toRectangle(stored).getSize().round().toString()).toBe("50x75");

  // The first of two fingers has moved the box, which goes back and then grows about its middle.
  print.setCropping(new qem.io.Cropping(0.5, 0.5, 0.2, 0.45));
  const first = new TestPointer({ pointerType: "touch" }).down(canvas, 430, 250).move(410, 250);
  new TestPointer({ pointerType: "touch", isPrimary: false })
    .down(canvas, 470, 250)
    .move(530, 250)
    .up(530, 250);
  first.move(300, 250).up(300, 250);
  expect(print.getCropping()?.toRectangle(stored).round().toObject()).toEqual({
    x: 180,
    y: 20,
    width: 240,
    height: 360,
  });
  cropper.destroy();
});

it("previews a photo that was turned in its frame about the middle of the viewer", async () => {
  const viewer = new EditablePictureViewer(show('<div style="width:300px;height:240px"></div>'));
  const frame = createFrame([9, 9, 30, 20], createQuarters());
  frame.setContentRotation(Math.PI / 2);
  viewer.setup(frame, true);
  await expect.poll(() => viewer.element.querySelector(".rotation-90")).not.toBeNull();
  const [inner, outer] = [viewer.element.children[0], viewer.element].map((each) =>
    each.getBoundingClientRect(),
  );
  expect([inner.x - outer.x, inner.y - outer.y, inner.width, inner.height]).toEqual([
    0, 20, 300, 200,
  ]);
  viewer.destroy();
});
