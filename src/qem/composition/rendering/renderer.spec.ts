/*
 * Checks the drawing of pages and views by reading pixels back from real canvases, and the timing
 * of jobs by counting passes, decodings and requests. The canvases made here have two pixels for a
 * millimetre, so a pixel coordinate is twice the position on the page. Where order matters, a test
 * holds back loading or decoding with a promise that it resolves itself.
 */
import { expect, it, onTestFinished, vi } from "vitest";
import {
  composeViews,
  createFrame,
  createItem,
  createPage,
  createText,
  ProductId,
} from "../../testing/designs";
import { colorAt, createQuarters } from "../../testing/drawing";
import { useShop } from "../../testing/shop";

/**
 * Taken from the global namespace, under the name that the class registers for itself.
 */
const { Renderer } = qem.composition.rendering;

useShop();

/** Two pixels for a millimetre. */
function createCanvas(): HTMLCanvasElement {
  const canvas = Object.assign(document.createElement("canvas"), { width: 200, height: 200 });
  canvas.getContext("2d")!.scale(2, 2);
  return canvas;
}

// The colours are those of the upper left and upper right quarters. Orientation 6 turns the
// picture a quarter clockwise: red moves from the upper left to the upper right, and blue comes up
// from the lower left. Mirroring then swaps the two sides.
it.each([
  ["as stored", 1, false, ["red", "green"]],
  ["mirrored", 1, true, ["green", "red"]],
  ["upright", 6, false, ["blue", "red"]],
  ["upright and mirrored", 6, true, ["red", "blue"]],
])("draws a picture %s", async (_, orientation, mirrored, expected) => {
  const frame = createFrame([50, 50, 80, 80], createQuarters(orientation));
  frame.setMirrored(mirrored);
  const canvas = await new Renderer().renderPage(createPage(100, 100, frame), createCanvas());
  // The frame is centred on 50 and 80 wide, so it covers pixels 20 to 180. 60 and 140 lie left and
  // right of its middle, and 10 lies outside, where the canvas stays clear.
  expect([60, 140, 10].map((x) => colorAt(canvas, x, 60))).toEqual([...expected, "none"]);
});

it("warns of a text that is cut off, whichever of its sizes is drawn last", async () => {
  const { preload } = nuvel.ui.Image;
  const decoding: (() => void)[] = [];
  // Each decoding waits until the test calls its resolver, so the first size is still pending when
  // the second is drawn.
  const decode = vi.spyOn(nuvel.ui.Image, "preload").mockImplementation(async (...call) => {
    await new Promise<void>((resolve) => decoding.push(resolve));
    return preload(...call);
  });
  onTestFinished(() => decode.mockRestore());
  const text = createText([50, 50, 90, 20], "Nous vous embrassons très fort");
  text.setHtmlAttribute("fontSize", 4);
  const page = createPage(100, 100, text);
  const drawings: PromiseLike<unknown>[] = [];
  const draw = async (factor: number) => {
    text.scaleText(factor);
    drawings.push(new Renderer().renderPage(page, createCanvas()));
    // The third drawing brings the text back to its first size, 1 * 4 * 1/4 = 1, and must do
    // without a new decoding: it would be held back with nobody to release it.
    await expect.poll(() => decoding.length).toBe(Math.min(drawings.length, 2));
  };
  await draw(1);
  await draw(4);
  for (const proceed of decoding) proceed();
  await Promise.all(drawings);
  expect(text.getValidator().hasProblem("overflow")).toBe(true);
  await draw(1 / 4);
  await Promise.all(drawings);
  // The verdict has to follow the size drawn last, even though that size was decoded before the
  // larger one was drawn.
  expect(text.getValidator().hasProblem("overflow")).toBe(false);
});

it("cuts a filtered picture to its mask and the pages to the view's outline", async () => {
  const frame = createFrame([50, 50, 100, 100], createQuarters());
  frame.setDecoEffectGroupId("arrondi");
  frame.setFilters([
    new qem.picedit.ColorizeFilter({ blue: { value: 100 }, tint: { value: 100 } }),
  ]);
  const record = composeViews([createPage(100, 100, frame)]).toObject();
  const views = [{ ...record.views[0], clipPath: "M0 0H100L0 100Z" }];
  const view = qem.composition.Composition.fromObject({ ...record, views }).getView(0);
  const canvas = await new Renderer().renderView(view, createCanvas());
  // Pixel 3 is inside the triangle but cut off by the rounded corner. Pixel 40, at 20 mm, is
  // inside both. Pixel 150, at 75 mm, is beyond the slanting edge, where x + y = 100.
  expect([3, 40, 150].map((at) => colorAt(canvas, at, at))).toEqual(["none", "blue", "none"]);
});

it("lets no shadow through a picture with rounded corners", async () => {
  // Covers pixels 10 to 190 across and 40 to 160 down, so each strip below keeps 6 pixels away
  // from the edge it is named for.
  const frame = createFrame([50, 50, 90, 60], createQuarters());
  frame.setDecoEffectGroupId("arrondi");
  const canvas = await new Renderer().renderPage(createPage(100, 100, frame), createCanvas());
  const context = canvas.getContext("2d")!;
  // Each lies in one quarter of the picture and begins or ends near its edge: north, south, west, east.
  const strips = [
    [140, 46, 1, 40],
    [60, 114, 1, 40],
    [16, 130, 40, 1],
    [144, 70, 40, 1],
  ];
  // Reading the bytes as 32-bit numbers gives one number for a pixel, so the set's size is the
  // count of different colours. A shadow reaching into the picture would add shades to the 1
  // expected.
  const colours = strips.map(
    ([x, y, width, height]) =>
      new Set(new Uint32Array(context.getImageData(x, y, width, height).data.buffer)).size,
  );
  expect(colours).toEqual([1, 1, 1, 1]);
});

it("goes on drawing under the caller's transform until a late picture has come", async () => {
  const picture = createQuarters(2);
  let release = () => {};
  const held = new Promise<void>((resolve) => {
    release = resolve;
  });
  const load = picture.loadImage.bind(picture);
  // Loading starts on release and takes a fixed size, whatever size the renderer asks for.
  Object.assign(picture, { getId: () => "late", loadImage: () => held.then(() => load(600)) });
  const canvas = createCanvas();
  const view = composeViews([createPage(100, 100, createFrame([50, 50, 90, 60], picture))]).getView(
    0,
  );
  const rendering = new Renderer().renderView(view, canvas, true);
  // The first pass has run before renderView returned, still without the picture.
  expect(colorAt(canvas, 170, 60)).toBe("white");
  // Later passes must use the transform that the canvas had at the start. Without it the page
  // would cover 100 pixels instead of 200, and pixel 170 would never turn green.
  canvas.getContext("2d")!.resetTransform();
  release();
  await rendering;
  expect(colorAt(canvas, 170, 60)).toBe("green");
});

it("draws at once and then every 40 ms, until it is done or cancelled", () => {
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  onTestFinished(() => void vi.useRealTimers());
  const picture = Object.assign(createQuarters(), {
    getId: () => "never",
    loadImage: () => new Promise(() => {}),
  });
  const renderer = new Renderer();
  const drawPage = vi.spyOn(renderer, "drawPage");
  const countPassesAfter = (time: number) => {
    vi.advanceTimersByTime(time);
    return drawPage.mock.calls.length;
  };
  const frame = createFrame([50, 50, 80, 80], picture);
  const page = createPage(100, 100, frame);
  // Not awaited, since the picture never comes and the job can end by cancelling alone.
  renderer.renderPage(page, createCanvas(), true);
  // The times add up to 0, 39, 40, 79 and 80 ms: a pass at once, the second at 40 and the third at
  // 80.
  expect([0, 39, 1, 39, 1].map(countPassesAfter)).toEqual([1, 1, 2, 2, 3]);
  renderer.cancel();
  expect(countPassesAfter(400)).toBe(3);

  renderer.renderPage(page, createCanvas(), true);
  frame.setPicture(null);
  // The count goes on from 3. The fourth pass ran at the start, while the picture was still
  // missing; the fifth finds nothing left to wait for and ends the job, so 400 ms more add none.
  expect([0, 40, 400].map(countPassesAfter)).toEqual([4, 5, 5]);
});

it("gets its pictures decoded before the thumbnails of a list, and after the one large picture", async () => {
  const decoder = new nuvel.Queue(1);
  const decoded: string[] = [];
  const createPicture = (name: string) => {
    const picture = createQuarters();
    const load = picture.loadImage.bind(picture);
    const decode = (size: number) => {
      decoded.push(name);
      return load(size);
    };
    const loadImage = (size: number, priority: number) => decoder.add(() => decode(size), priority);
    return Object.assign(picture, { getId: () => `queued ${name}`, loadImage });
  };
  let release = () => {};
  const busy = new Promise<void>((resolve) => {
    release = resolve;
  });
  // Takes the queue's one place until it is released, so the three pictures pile up and their
  // priorities decide. The spy is set afterwards, to leave this call out of the counts.
  decoder.add(() => busy, Infinity);
  const queued = vi.spyOn(decoder, "add");

  const list = new qem.media.PictureList();
  onTestFinished(() => list.remove().destroy());
  list.element.style.cssText = "width: 400px; height: 400px";
  document.body.append(list.element);
  list.setValues([createPicture("thumbnail")]);
  // The thumbnail has to be queued first: if it is still decoded last, that is due to its priority
  // and not to its arrival.
  await expect.poll(() => queued.mock.calls.length).toBe(1);
  const frame = createFrame([50, 50, 80, 80], createPicture("page"));
  new Renderer().renderPage(createPage(100, 100, frame), createCanvas());
  new qem.media.PicturePreview().setPicture(createPicture("large"));
  await expect.poll(() => queued.mock.calls.length).toBe(3);
  release();
  await expect.poll(() => decoded).toEqual(["large", "page", "thumbnail"]);
});

it("leaves the canvas of an overtaken job untouched", async () => {
  const renderer = new Renderer();
  const page = createPage(100, 100, createFrame([50, 50, 80, 80], createQuarters()));
  // Both jobs share one renderer, so the second call overtakes the first while that is waiting for
  // its images. The first promise still resolves, with a blank canvas.
  const jobs = [1, 2].map(() => renderer.renderPage(page, createCanvas()));
  expect((await Promise.all(jobs)).map((canvas) => colorAt(canvas, 60, 60))).toEqual([
    "none",
    "red",
  ]);
});

it("marks a text that is cut off, in its lower right corner", async () => {
  const text = createText([50, 50, 60, 40], "Too many lines\n".repeat(20));
  const renderer = new Renderer();
  renderer.setShowWarnings(true);
  await renderer.renderPage(createPage(100, 100, text), createCanvas());
  // The text's lower right corner is at 80, 70. With two CSS pixels for a millimetre the icon is
  // 24 / 2 = 12 wide and its padding 6 / 2 = 3, so its centre lies 12 / 2 + 3 = 9 from both edges.
  expect(text.getWarningIconPos()?.toObject()).toEqual({
    x: expect.closeTo(71),
    y: expect.closeTo(61),
  });
});

it("lists the views of a book with their previews and marks", async () => {
  const { composition } = await createItem(ProductId.BOOK);
  const list = new qem.composition.ViewList().setSize(300, 600);
  document.body.append(list.element);
  list.setComposition(composition);
  const getPreview = () => list.getComponent(1)?.element.querySelector("img")?.src;
  await expect.poll(getPreview).toMatch(/^data:/);
  // Kept for comparison: a different URL later on shows that the preview was drawn anew after the
  // page had changed.
  const before = getPreview();
  composition.getPages()[1].applyPictures([createQuarters()]);
  await expect.poll(getPreview).not.toBe(before);
  expect([0, 1].map((i) => list.getComponent(i)?.hasClass("warning"))).toEqual([false, true]);
  list.remove().destroy();
});

it("asks the platform server for an image that the content server lacks", async () => {
  const { imageRouter, cloudResourceConfiguration, resourceImageLoader, Clipart } = qem.resources;
  // The URI holds no image data, so the first attempt fails. Both mocks answer just once, and
  // later calls reach the real functions.
  const route = { imageUri: "data:,", isCrossOrigin: false, crossOriginMode: "anonymous" } as const;
  vi.spyOn(imageRouter, "route").mockReturnValueOnce(route);
  vi.spyOn(cloudResourceConfiguration, "isCloudUri").mockReturnValueOnce(true);
  const image = resourceImageLoader.loadImage(
    new Clipart("qem:/resources/SMP/backgrounds/pois"),
    100,
    new nuvel.ImageCache(),
  );
  expect(await image.getPromise()).toHaveProperty("src", expect.stringContaining("size=128"));
});
