import Konva from "konva";
import { bench, describe } from "vitest";
import { Path } from "@/duvane/geometry/Path";
import { Scene } from "@/duvane/scene/Scene";
import { SceneNode } from "@/duvane/scene/SceneNode";
import { ImageNode } from "@/duvane/shape/ImageNode";
import { Shape } from "@/duvane/shape/Shape";
import { ShapeNode } from "@/duvane/shape/ShapeNode";
import { DocumentLayout } from "@/duvane/text/DocumentLayout";
import { TextDocument } from "@/duvane/text/TextDocument";
import { TextNode } from "@/duvane/text/TextNode";
import roboto from "@/fonts/node_modules/@expo-google-fonts/roboto/400Regular/Roboto_400Regular.ttf?url";
import { UrlImageLoader } from "@/imagecache/UrlImageLoader";
import { getFont, setDefaultFont } from "@/zirca/font/Font";
import { FontFamily, registerFontFamily } from "@/zirca/font/FontFamily";
import { FontFile } from "@/zirca/font/FontFile";
import { FontStyle } from "@/zirca/font/FontStyle";
import { createCanvasContext2D, loadImage } from "@/zirca/graphics";
import { URI } from "@/zirca/URI";

// 20 pages of 50 elements each: pictures, shapes and texts in turn, some of them rotated.
const PAGES = 20;
const ELEMENTS = 50;
const [WIDTH, HEIGHT] = [1000, 800];
const SIZE = 40;

interface Place {
  readonly x: number;
  readonly y: number;
  readonly angle: number;
}

const getPagePlace = (page: number) => ({ x: (page % 5) * 200, y: Math.floor(page / 5) * 200 });
const getPlace = (element: number): Place => ({
  x: 20 + (element % 8) * 22,
  y: 20 + Math.floor(element / 8) * 25,
  angle: element % 4,
});

const uri = URI.fromString(new URL(roboto, location.href).href);
registerFontFamily(new FontFamily("Roboto", [new FontFile(uri, FontStyle.REGULAR)]));
setDefaultFont(getFont("Roboto"));
await document.fonts.add(await new FontFace("Roboto", `url(${uri})`).load()).ready;

const photo = createCanvasContext2D(64, 64);
photo.fillStyle = "green";
photo.fillRect(0, 0, 64, 48);
const url = photo.canvas.toDataURL();
const star = "M0,-20 L5,-5 L20,-5 L8,4 L12,20 L0,10 L-12,20 L-8,4 L-20,-5 L-5,-5 Z";
const starPath = new Path2D(star);

async function createScene() {
  const scene = new Scene();
  const view = new SceneNode();
  const loader = new UrlImageLoader();
  const picture = {
    getUrl: () => url,
    getThumbUrls: () => ({}),
    getWidth: () => 64,
    getHeight: () => 64,
  };
  const shape = new Shape(new Path(star)).setFillStyle("gold").setStrokeStyle("black");
  const layout = new DocumentLayout(TextDocument.fromPlainText("Spring"), SIZE);
  const create = [
    () => new ImageNode(SIZE, SIZE, loader, picture),
    () => new ShapeNode(shape),
    () => new TextNode(layout),
  ];
  for (let page = 0; page < PAGES; page++) {
    const pageNode = new SceneNode();
    const { x, y } = getPagePlace(page);
    pageNode.translate(x, y);
    for (let element = 0; element < ELEMENTS; element++) {
      const node = create[element % create.length]();
      const place = getPlace(element);
      node.translate(place.x, place.y);
      node.rotate(place.angle);
      pageNode.appendChild(node);
    }
    view.appendChild(pageNode);
  }
  scene.getRootNode().appendChild(view);
  await scene.preload(WIDTH, HEIGHT);
  return { scene, view };
}

async function createPeer() {
  const stage = new Konva.Stage({
    container: document.createElement("div"),
    width: WIDTH,
    height: HEIGHT,
  });
  const layer = new Konva.Layer();
  const image = await loadImage(url);
  const create = [
    () => new Konva.Image({ image, width: SIZE, height: SIZE, offsetX: 20, offsetY: 20 }),
    () => new Konva.Path({ data: star, fill: "gold", stroke: "black", strokeWidth: 1 }),
    () => new Konva.Text({ text: "Spring", width: SIZE, fontFamily: "Roboto", fontSize: 12 }),
  ];
  for (let page = 0; page < PAGES; page++) {
    const group = new Konva.Group(getPagePlace(page));
    for (let element = 0; element < ELEMENTS; element++) {
      const { x, y, angle } = getPlace(element);
      const node = create[element % create.length]();
      node.position({ x, y });
      node.rotation((180 * angle) / Math.PI);
      group.add(node);
    }
    layer.add(group);
  }
  stage.add(layer);
  return { stage, layer };
}

const { scene, view } = await createScene();
const { stage, layer } = await createPeer();
const context = createCanvasContext2D(WIDTH, HEIGHT);

let step = 0;
/** A new place for each frame. */
function move(): number {
  step = (step + 1) % 100;
  return step / 10;
}

/** A canvas only records what it is told, until somebody asks for its pixels. */
const flush = (target: CanvasRenderingContext2D) => target.getImageData(0, 0, 1, 1);
const peerContext = layer.getNativeCanvasElement().getContext("2d")!;

/** The floor: the same picture with nothing but calls of the canvas. */
function drawBare(offset: number): void {
  context.clearRect(0, 0, WIDTH, HEIGHT);
  context.font = "12px Roboto";
  for (let page = 0; page < PAGES; page++) {
    const corner = getPagePlace(page);
    for (let element = 0; element < ELEMENTS; element++) {
      const { x, y, angle } = getPlace(element);
      const [cos, sin] = [Math.cos(angle), Math.sin(angle)];
      context.setTransform(cos, sin, -sin, cos, offset + corner.x + x, corner.y + y);
      context.fillStyle = element % 3 === 1 ? "gold" : "black";
      if (element % 3 === 0) context.drawImage(photo.canvas, -20, -20, SIZE, SIZE);
      else if (element % 3 === 2) context.fillText("Spring", 0, 0);
      else {
        context.fill(starPath);
        context.stroke(starPath);
      }
    }
  }
  context.resetTransform();
}

// The scene shows its texts as cached images, as it does in the editors; the others draw letters.
describe("1,000 nodes moved and redrawn", () => {
  bench("a scene", () => {
    view.getTransform().setTranslate(move(), 0);
    context.clearRect(0, 0, WIDTH, HEIGHT);
    scene.update(WIDTH, HEIGHT);
    if (!scene.draw(context)) throw new Error("Unfinished");
    flush(context);
  });

  bench("Konva", () => {
    layer.x(move());
    layer.draw();
    flush(peerContext);
  });

  bench("Konva, without the second canvas for its hit tests", () => {
    layer.x(move());
    layer.drawScene();
    flush(peerContext);
  });

  bench("bare canvas calls", () => {
    drawBare(move());
    flush(context);
  });
});

// Printed text is filled from its outlines, to look the same everywhere. fillText copies each letter from a
// cache of small images instead, so the floor for outlines is a ready path.
describe("300 words drawn directly", () => {
  const text = new DocumentLayout(TextDocument.fromPlainText("Spring"), SIZE);
  const outline = text.getWordFragmentLayoutAtIndex(0).getFragment().getPath().toPath2D();
  const drawWords = (draw: () => void) => () => {
    context.clearRect(0, 0, WIDTH, HEIGHT);
    context.font = "12px Roboto";
    for (let i = 0; i < 300; i++) {
      context.setTransform(1, 0, 0, 1, (i % 20) * 48 + move(), 20 + Math.floor(i / 20) * 50);
      draw();
    }
    context.resetTransform();
    flush(context);
  };

  bench(
    "a text layout",
    drawWords(() => text.draw(context)),
  );
  bench(
    "a ready path",
    drawWords(() => context.fill(outline)),
  );
  bench(
    "fillText",
    drawWords(() => context.fillText("Spring", 0, 0)),
  );
});

describe("100 hit tests among 1,000 nodes", () => {
  const points = Array.from({ length: 100 }, (_, i) => [(i * 97) % WIDTH, (i * 53) % HEIGHT]);

  bench("a scene", () => {
    for (const [x, y] of points) scene.getNodesAt(x, y);
  });

  bench("Konva", () => {
    for (const [x, y] of points) stage.getIntersection({ x, y });
  });
});
