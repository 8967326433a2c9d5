/*
 * Draws one scene that combines clips, images, blending, strokes, text and codes, and compares it
 * with a stored picture. The images are painted on canvases here and reach the nodes as data URLs
 * through the ordinary loader. Everything must be preloaded before the scene is drawn, and drawn
 * before its pixels are read. The comparison counts colour channels that are clearly off, instead
 * of asking for equality.
 */
import { expect, it } from "vitest";
import roboto from "@/fonts/node_modules/@expo-google-fonts/roboto/400Regular/Roboto_400Regular.ttf?url";
import { UrlImageLoader } from "@/imagecache/UrlImageLoader";
import { RGBColor } from "@/zirca/Color";
import { FontFamily } from "@/zirca/font/FontFamily";
import { FontFile } from "@/zirca/font/FontFile";
import { FontStyle } from "@/zirca/font/FontStyle";
import { createCanvasContext2D, createImageData, loadImage } from "@/zirca/graphics";
import { Insets } from "@/zirca/math/Insets";
import { URI } from "@/zirca/URI";
import { Barcode } from "../barcode/Barcode";
import { BarcodeNode } from "../barcode/BarcodeNode";
import { QRCode } from "../barcode/QRCode";
import { QRCodeNode } from "../barcode/QRCodeNode";
import { Path } from "../geometry/Path";
import { ImageNode } from "../shape/ImageNode";
import { NinePatchNode } from "../shape/NinePatchNode";
import { Shape } from "../shape/Shape";
import { ShapeNode } from "../shape/ShapeNode";
import { createScene, Picture } from "../testing/scene";
import { DocumentLayout } from "../text/DocumentLayout";
import { TextBlock } from "../text/TextBlock";
import { TextDocument } from "../text/TextDocument";
import { TextFragment } from "../text/TextFragment";
import { TextNode } from "../text/TextNode";
import { TextStyle } from "../text/TextStyle";
import { ClipNode } from "./ClipNode";
import reference from "./design.png";
import { SceneNode } from "./SceneNode";

const SIZE = 200;
const loader = new UrlImageLoader();

function createSource(draw: (context: CanvasRenderingContext2D) => void, size: number) {
  const context = createCanvasContext2D(size, size);
  draw(context);
  // Taken once, after drawing, so every call of getUrl gives the same finished image.
  const url = context.canvas.toDataURL();
  return {
    getUrl: () => url,
    getThumbUrls: () => ({}),
    getWidth: () => size,
    getHeight: () => size,
    // A quarter of the 16 pixel frame is 4, the side of its corner squares, so the split falls
    // exactly along their edges.
    getSplitting: () => new Insets(size / 4),
  };
}

const photo = createSource((context) => {
  const sky = context.createLinearGradient(0, 0, 0, 60);
  sky.addColorStop(0, "#4af");
  sky.addColorStop(1, "#fff");
  context.fillStyle = sky;
  context.fillRect(0, 0, 60, 60);
  context.fillStyle = "#284";
  context.fillRect(0, 40, 60, 20);
}, 60);

const frame = createSource((context) => {
  context.fillStyle = "#963";
  context.fillRect(0, 0, 16, 16);
  context.fillStyle = "#fc6";
  for (const [x, y] of [
    [0, 0],
    [12, 0],
    [0, 12],
    [12, 12],
  ])
    context.fillRect(x, y, 4, 4);
  // Leaves a border 4 pixels wide around a transparent middle, through which the photo drawn
  // before the frame stays visible.
  context.clearRect(4, 4, 8, 8);
}, 16);

/**
 * Children are appended in the order given, so the last one is drawn on top. The node comes back
 * with its own type, which lets calls be nested.
 */
function place<Node extends SceneNode>(x: number, y: number, node: Node, ...children: SceneNode[]) {
  node.getTransform().translate(x, y);
  for (const child of children) node.appendChild(child);
  return node;
}

/**
 * Two half circles of radius 15 go 30 to the right and 30 back. A single arc could not do it,
 * since an arc that ends where it starts draws nothing.
 */
const createCircle = (color: string) =>
  new ShapeNode(
    new Shape(new Path("M-15,0 a15,15 0 1,1 30,0 a15,15 0 1,1 -30,0 Z")).setFillStyle(color),
  );

/** A photo in a round frame, blending circles, a masked photo, a dashed star, a text and codes. */
function createDesign(): SceneNode[] {
  // The circles span -23 to 7 and -7 to 23, so they share a strip 14 wide where blending shows.
  const overlapping = place(
    35,
    -60,
    new SceneNode(),
    place(-8, 0, createCircle("#f44")),
    place(8, 0, createCircle("#48f")),
  );
  // The last child is the upper circle, which multiplies with the one before it. It already has a
  // parent here, so the setter itself corrects the parent's count of blending children.
  overlapping.getLastChild()!.setCompositeOperation("multiply");
  overlapping.setOpacity(0.6);

  const masked = new ImageNode(60, 60, loader, photo);
  // Keeps the photo only where the circle drawn before it has paint, whatever that circle's
  // colour. Set before the node has a parent, it is counted when the node is appended.
  masked.setCompositeOperation("source-atop");
  const star = new Shape(new Path("M0,-5 L3,4 L-5,-2 L5,-2 L-3,4 Z")).setNormalize(true);
  // Dashes and line width are in the star's own small units: scaled by 35, a width of 0.04 becomes
  // 1.4 and a dash of 0.1 becomes 3.5.
  star.setFillStyle("gold").setStrokeStyle("#333").setLineDash([0.1, 0.05]).setLineWidth(0.04);
  const starNode = place(75, -20, new ShapeNode(star));
  starNode.scale(35);

  // The imported font URL may be relative to the page, so it is made absolute first.
  const uri = URI.fromString(new URL(roboto, location.href).href);
  const [font] = new FontFamily("Roboto", [new FontFile(uri, FontStyle.REGULAR)]).getFonts();
  const text = new TextFragment(
    "Summer at the sea",
    new TextStyle(font, 18, new RGBColor(0.1, 0.2, 0.5)),
  );
  const layout = new DocumentLayout(new TextDocument([new TextBlock([text])]), 90);
  const textNode = place(-90, 0, new TextNode(layout, true));
  textNode.rotate(0.15);

  const barcode = place(50, 50, new BarcodeNode(60, 60, new Barcode("96385074", "ean8")));
  // Listed from back to front; the background has to come first or it would cover the rest.
  return [
    new ShapeNode(new Shape(new Path(SIZE, SIZE)).setFillStyle("#fffaf0")),
    place(
      -50,
      -50,
      new ClipNode(new Path("M-30,0 a30,25 0 1,1 60,0 a30,25 0 1,1 -60,0 Z")),
      new ImageNode(60, 60, loader, photo),
    ),
    place(-50, -50, new NinePatchNode(80, 70, frame)),
    overlapping,
    place(35, -20, new SceneNode(), createCircle("#000"), masked),
    starNode,
    textNode,
    // The digits are written in a font of the system.
    place(0, 0, new ClipNode(new Path(20, 20, 60, 45)), barcode),
    place(-60, 70, new QRCodeNode(42, 42, new QRCode("Summer"))),
  ];
}

it("a design with everything in it looks as it should", async () => {
  const scene = createScene(...createDesign());
  await scene.preload(SIZE, SIZE);
  const context = createCanvasContext2D(SIZE, SIZE);
  // An unfinished picture fails here, before its gaps could be mistaken for wrong pixels.
  expect(new Picture(scene, SIZE, context).finished).toBe(true);

  const expected = createImageData(await loadImage(reference)).data;
  const actual = context.getImageData(0, 0, SIZE, SIZE).data;
  // Edges may be smoothed otherwise elsewhere; a missing or moved part differs in far more pixels.
  const different = actual.reduce(
    (sum, value, i) => sum + Number(Math.abs(value - expected[i]) > 48),
    0,
  );
  // With 200 by 200 pixels of four channels, fewer than 320 of the 160000 values may differ.
  expect(different).toBeLessThan(0.002 * actual.length);
});
