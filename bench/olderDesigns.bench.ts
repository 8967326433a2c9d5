/*
 * Times two parts of the older designs: arranging photos into a book, and drawing a spread of
 * eight photos. The drawing is set against the plain canvas calls for the same picture and frames,
 * and both draw on the same canvas.
 */
import { bench, describe } from "vitest";
import { arrange, createArranger } from "@/qem/arranging/testing/books";
import { composeViews, createFrame, createPage, createPicture } from "@/qem/testing/designs";

describe("older designs: arranging 400 photos, with nothing cached", () => {
  for (const count of [400, 100]) {
    bench(`${count} photos`, () => {
      // A new arranger for each iteration keeps results from carrying over. For 400 photos the
      // bounds are 100 and 200.
      arrange(createArranger([1, 2, 3, 4, 5, 6], [count / 4, count / 2]), count);
    });
  }
});

const ZOOM = 3;
const createCanvas = (width: number, height: number) =>
  Object.assign(document.createElement("canvas"), { width, height }).getContext("2d")!;

const source = createCanvas(512, 384);
for (let x = 0; x < 512; x++) {
  source.fillStyle = `hsl(${x * 7} 60% 50%)`;
  source.fillRect(x, 0, 1, 384);
}
const picture = Object.assign(createPicture(source.canvas.toDataURL(), 512, 384), {
  getId: () => "stripes",
});
const image = await picture.loadImage();
/**
 * The upper left corners of four frames on a page, in each pairing of 15 and 110. createFrame gets
 * centres, hence the 42, half of 84.
 */
const corners = [15, 110].flatMap((x) => [15, 110].map((y) => [x, y]));
const pages = [0, 1].map(() =>
  createPage(210, 210, ...corners.map(([x, y]) => createFrame([x + 42, y + 42, 84, 84], picture))),
);
const view = composeViews(pages).getView(0);

const context = createCanvas(420 * ZOOM, 210 * ZOOM);
context.scale(ZOOM, ZOOM);
const renderer = new qem.composition.rendering.Renderer();
// Awaited once before the timing, because the benchmark calls drawView without waiting for
// anything.
await renderer.renderView(view, context.canvas);

describe("older designs: drawing a spread of eight photos", () => {
  const flush = () => void context.getImageData(0, 0, 1, 1);

  bench("the renderer", () => {
    renderer.drawView(context, view, ZOOM, true);
    flush();
  });

  bench("the bare canvas calls", () => {
    context.clearRect(0, 0, 420, 210);
    for (const left of [0, 210]) {
      for (const [x, y] of corners) {
        context.save();
        context.beginPath();
        context.rect(left + x, y, 84, 84);
        context.clip();
        // Set for each photo, as restore takes it back.
        context.imageSmoothingQuality = "high";
        // At a height of 84 the picture is 112 wide, so 14 on each side fall to the clip.
        context.drawImage(image, left + x - 14, y, 112, 84);
        context.restore();
      }
    }
    flush();
  });
});
