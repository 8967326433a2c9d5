/*
 * Compares the cost of one frame while a photo is dragged on a spread of 60: in the editor, with
 * bare canvas calls and in Konva. All three draw the same images at the same centers and scale.
 * The scenes are built once, before the benchmarks, so that loading is not timed. Each iteration
 * then takes a new distance from move and ends with flush, which makes the drawing itself count.
 */
import Konva from "konva";
import { bench, describe } from "vitest";
import { Editor } from "@/composer/editor/Editor";
import { addPicture } from "@/composer/testing/designs";
import { createQuarters } from "@/composer/testing/drawings";
import { createPlainBook, EditorDriver } from "@/composer/testing/EditorDriver";
import { createCanvasContext2D, loadImage } from "@/zirca/graphics";
import { TransactionManager } from "@/zirca/undo/TransactionManager";

const [WIDTH, HEIGHT] = [1200, 600];
/** In pixels a millimetre, at which the spread of 400 by 150 fits. */
const SCALE = 3;
/**
 * Centres the spread vertically: 150 millimetres take 450 of the 600 pixels, which leaves 75 above
 * and below.
 */
const TOP = 75;
/**
 * In millimetres. The grid below has cells of 40 by 24, so neighbours stay 4 and 6 apart.
 */
const [PHOTO_WIDTH, PHOTO_HEIGHT] = [36, 18];

/**
 * Ten columns and six rows, in millimetres. Index 22 is column 2 of row 2, at 100 and 63.
 */
const centers = Array.from({ length: 60 }, (_, i) => [
  20 + 40 * (i % 10),
  15 + 24 * Math.floor(i / 10),
]);
const DRAGGED = 22;
const [startX, startY] = centers[DRAGGED];

let step = 0;
/** A new distance in millimetres for each frame. */
function move(): number {
  // Gives 0.5, 1 and so on up to 49.5, then 0 again. The benchmarks share the counter.
  step = (step + 1) % 100;
  return step / 2;
}

/**
 * Reading a pixel back forces the pending drawing to finish; otherwise a frame would end when its
 * commands are merely queued.
 */
function flush(canvas: HTMLCanvasElement): void {
  canvas.getContext("2d")?.getImageData(0, 0, 1, 1);
}

/**
 * A picture for each photo, so that none of them profits from another's.
 */
const pictures = centers.map(() => createQuarters());
const images = await Promise.all(
  pictures.map(async (picture) => loadImage((await picture.loadImage(400)).src)),
);

/**
 * Builds the editor's scene with the dragged photo already selected. The photos are preloaded
 * before the driver starts, so the first frames do not wait for them. Centers from x = 200 on go
 * to the facing page, whose own coordinates begin at 0: 220 becomes 20.
 */
async function createEditor(): Promise<EditorDriver> {
  const host = document.body.appendChild(document.createElement("div"));
  host.style.cssText = `position: fixed; top: 0; left: 0; width: ${WIDTH}px; height: ${HEIGHT}px`;
  const editor = new Editor(host);
  editor.setTransactionManager(new TransactionManager());
  editor.setProject(createPlainBook());
  const driver = new EditorDriver(editor).showSpread();
  const elements = centers.map(([x, y], i) =>
    addPicture(
      x < 200 ? driver.page : driver.facingPage,
      [x % 200, y, PHOTO_WIDTH, PHOTO_HEIGHT],
      pictures[i],
    ),
  );
  await editor.getScene().preload(WIDTH, HEIGHT);
  return driver.start().select(elements[DRAGGED]);
}

/**
 * Builds the Konva scene. The layer's scale lets the nodes use millimetres, and the offsets of
 * half a photo make x and y its centre, as in centers. The transformer matches the editor's
 * selection.
 */
function createPeer() {
  const stage = new Konva.Stage({
    container: document.createElement("div"),
    width: WIDTH,
    height: HEIGHT,
  });
  const layer = new Konva.Layer({ y: TOP, scaleX: SCALE, scaleY: SCALE });
  layer.add(new Konva.Rect({ width: 400, height: 150, fill: "white" }));
  const size = {
    width: PHOTO_WIDTH,
    height: PHOTO_HEIGHT,
    offsetX: PHOTO_WIDTH / 2,
    offsetY: PHOTO_HEIGHT / 2,
  };
  const nodes = centers.map(([x, y], i) => new Konva.Image({ image: images[i], x, y, ...size }));
  layer.add(...nodes, new Konva.Transformer({ nodes: [nodes[DRAGGED]] }));
  stage.add(layer);
  return { layer, dragged: nodes[DRAGGED] };
}

const driver = await createEditor();
const peer = createPeer();
const context = createCanvasContext2D(WIDTH, HEIGHT);

describe("dragging one photo on a spread of 60", () => {
  const { canvas } = driver;
  // 8 millimetres beside the centre, still well inside a photo that reaches 18 to each side.
  const press = driver.locate([startX + 8, startY]);

  bench(
    "the editor, from the pointer's event to the frame",
    () => {
      // The pointer moves in pixels, so a distance of 10 millimetres becomes 30.
      driver.move(press.translate(SCALE * move(), 0));
      flush(canvas);
    },
    {
      time: 2000,
      // The button goes down once before the iterations, which are then all moves of one drag.
      setup: () => void driver.down(press),
      // Undoes the drag, so that the next run starts with the photo in its old place.
      teardown: () => void driver.up().key("z", { ctrlKey: true }),
    },
  );

  bench(
    "bare canvas calls",
    () => {
      const shift = move();
      // Clearing obeys the transform, so the one of the last frame has to go first.
      context.resetTransform();
      context.clearRect(0, 0, WIDTH, HEIGHT);
      context.setTransform(SCALE, 0, 0, SCALE, 0, TOP);
      context.fillStyle = "white";
      context.fillRect(0, 0, 400, 150);
      for (const [i, [x, y]] of centers.entries()) {
        const [left, top] = [
          x - PHOTO_WIDTH / 2 + (i === DRAGGED ? shift : 0),
          y - PHOTO_HEIGHT / 2,
        ];
        // Clips only ever shrink, so without save and restore the second photo would fall outside
        // the first one's clip.
        context.save();
        context.beginPath();
        context.rect(left, top, PHOTO_WIDTH, PHOTO_HEIGHT);
        context.clip();
        context.drawImage(images[i], left, top, PHOTO_WIDTH, PHOTO_HEIGHT);
        context.restore();
      }
      // The guide, and the line that the photo snaps to.
      context.strokeRect(
        startX + shift - PHOTO_WIDTH / 2,
        startY - PHOTO_HEIGHT / 2,
        PHOTO_WIDTH,
        PHOTO_HEIGHT,
      );
      // A third of a millimetre, which is one pixel at this scale.
      context.fillRect(0, startY, 400, 1 / SCALE);
      flush(context.canvas);
    },
    { time: 2000 },
  );

  bench(
    "Konva with its transformer",
    () => {
      peer.dragged.x(startX + move());
      // Draws at once, so that flush finds the new frame.
      peer.layer.draw();
      flush(peer.layer.getNativeCanvasElement());
    },
    { time: 2000 },
  );
});
