/*
 * Compares a frame of the older editor, while a photo is dragged on a spread of eight, with bare
 * canvas calls that draw a similar scene. The editor is set up once and its photos are loaded
 * before the timing. The pointer is pressed before the benchmarks and stays down, so the
 * iterations all belong to one drag.
 */
import "@/qem/testing/late";
import { bench, describe } from "vitest";
import { show, TestPointer } from "@/nuvel/ui/testing/pointer";
import { composeViews, createFrame, createPage, createPicture } from "@/qem/testing/designs";

const ZOOM = 3;
/**
 * The spread of 420 by 210 at three pixels a unit, with 20 pixels to spare: 1280 by 650.
 */
const [WIDTH, HEIGHT] = [420 * ZOOM + 20, 210 * ZOOM + 20];
const createCanvas = (width: number, height: number) =>
  Object.assign(document.createElement("canvas"), { width, height }).getContext("2d")!;
/** The editor's code takes that long to be compiled for speed. */
const warm = { warmupTime: 2000, time: 2000 };
const flush = (context: CanvasRenderingContext2D) => void context.getImageData(0, 0, 1, 1);

const source = createCanvas(512, 384);
source.fillStyle = "teal";
source.fillRect(0, 0, 512, 384);
const picture = Object.assign(createPicture(source.canvas.toDataURL(), 512, 384), {
  getId: () => "teal",
});
const image = await picture.loadImage();
const centres = [57, 152].flatMap((x) => [57, 152].map((y) => [x, y]));
const pages = [0, 1].map(() =>
  createPage(210, 210, ...centres.map(([x, y]) => createFrame([x, y, 84, 84], picture))),
);

const editor = new qem.composer.Editor(
  show(`<div style="position: fixed; inset: 0; width: ${WIDTH}px; height: ${HEIGHT}px"></div>`),
);
editor.setComposition(composeViews(pages));
// Gives the editor a frame before its canvases are looked up.
await new Promise((resolve) => requestAnimationFrame(resolve));
const layers = [...editor.element.querySelectorAll("canvas")].map(
  (canvas) => canvas.getContext("2d")!,
);
const preloading: PromiseLike<unknown>[] = [];
// Puts its promises into the array that it is given; awaiting them keeps loading out of the first
// frames.
editor.getRenderer().preloadView(editor.getView()!, ZOOM, preloading);
await Promise.all(preloading);
/**
 * Near 57 × 3 = 171, the centre of the first photo, so the press lands on that photo.
 */
const pointer = new TestPointer().down(editor.getHud().element, 180, 180);

describe("older editor: dragging a photo on a spread of eight", () => {
  const [design, overlay] = [createCanvas(WIDTH, HEIGHT), createCanvas(WIDTH, HEIGHT)];
  let step = 0;

  bench(
    "the editor",
    () => {
      // Runs from 200 to 299 and starts over, so the position differs from the last frame's each
      // time.
      pointer.move(200 + (step++ % 100), 200);
      // Both are called directly, so that the drawing happens within the iteration and not in a
      // later frame.
      editor.paint();
      editor.getHud().redrawInternal();
      layers.forEach(flush);
    },
    warm,
  );

  bench(
    "the bare canvas calls",
    () => {
      design.clearRect(0, 0, WIDTH, HEIGHT);
      design.save();
      design.scale(ZOOM, ZOOM);
      design.fillStyle = "#fff";
      design.imageSmoothingQuality = "high";
      for (const left of [0, 210]) {
        design.fillRect(left, 0, 210, 210);
        // Cuts the middle square out of the picture, (512 − 384) / 2 = 64 from the left, so no
        // clip is needed.
        for (const [x, y] of centres)
          design.drawImage(image, 64, 0, 384, 384, left + x - 42, y - 42, 84, 84);
      }
      design.restore();
      overlay.clearRect(0, 0, WIDTH, HEIGHT);
      // The outline of a photo: 84 × 3 = 252 pixels. The circles below add the drawing of twelve
      // handles.
      overlay.strokeRect(50, 50, 252, 252);
      for (let handle = 0; handle < 12; handle++) {
        overlay.beginPath();
        overlay.arc(50 + 20 * handle, 50, 7, 0, 2 * Math.PI);
        overlay.fill();
        overlay.stroke();
      }
      [design, overlay].forEach(flush);
    },
    warm,
  );
});
