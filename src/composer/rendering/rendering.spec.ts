import { beforeAll, describe, expect, it, onTestFinished, vi } from "vitest";
import { Path } from "@/duvane/geometry/Path";
import { SceneElement } from "@/duvane/scene/SceneElement";
import { ImageCache } from "@/imagecache/ImageCache";
import { Cropping } from "@/picture/Cropping";
import { Dimension } from "@/zirca/math/Dimension";
import { Direction } from "@/zirca/math/Direction";
import { ExifOrientation } from "@/zirca/math/ExifOrientation";
import { Insets } from "@/zirca/math/Insets";
import { Rectangle } from "@/zirca/math/Rectangle";
import { HOLD_DELAY } from "@/zirca-ui/gestures";
import { sendMouse } from "@/zirca-ui/testing/input";
import { BackgroundImage } from "../composition/background/BackgroundImage";
import { ColorBackground } from "../composition/background/ColorBackground";
import { GradientBackground } from "../composition/background/GradientBackground";
import { ImageBackground } from "../composition/background/ImageBackground";
import { Sticker } from "../composition/design/Sticker";
import { UniformFrame } from "../composition/frame/UniformFrame";
import { PageLayout } from "../composition/layout/PageLayout";
import { PictureElementLayout } from "../composition/layout/PictureElementLayout";
import type { Page } from "../composition/Page";
import type { PictureElement } from "../composition/PictureElement";
import { BleedArea } from "../model/areas/BleedArea";
import { CutmaskArea } from "../model/areas/CutmaskArea";
import { PageGroupArea } from "../model/areas/PageGroupArea";
import { NinePatch } from "../model/NinePatch";
import { EMPTY_NAME } from "../model/View";
import { View2D } from "../model/View2D";
import {
  addPicture,
  addText,
  createBook,
  createSheet,
  listen,
  useTestFont,
} from "../testing/designs";
import {
  createArtwork,
  createQuarters,
  createSpreadView,
  getColors,
  ViewStage,
} from "../testing/drawings";
import "./image/designImages";
import { PageImageLoader } from "./image/PageImageLoader";
import { PageLayoutImageLoader } from "./image/PageLayoutImageLoader";
import { ViewImageLoader } from "./image/ViewImageLoader";

beforeAll(async () => void (await useTestFont()));

const viewOf = (page: Page) => createSpreadView(page.getPageGroup());
const render = (view: View2D) => ViewImageLoader.loadImage(view, { size: view.getSize().max() });

/** Checks the editor's scene and the rendered image alike. */
async function expectColors(stage: ViewStage, points: number[], colors: string): Promise<void> {
  expect(getColors(await stage.draw(), ...points), "on the scene").toBe(colors);
  expect(getColors(await render(stage.viewNode.getView()), ...points), "rendered").toBe(colors);
}

describe("a picture", () => {
  const quarters = [80, 40, 120, 40, 120, 60, 80, 60];

  it.each<[string, ExifOrientation, (element: PictureElement) => unknown, string]>([
    ["as it is", 1, () => {}, "red green blue black"],
    ["mirrored", 1, (it) => it.setMirrored(true), "green red black blue"],
    ["turned", 1, (it) => it.setRotation(Math.PI / 2), "black red green blue"],
    [
      "cropped",
      1,
      (it) => it.setCropping(new Cropping(0.75, 0.5, 0.5, 0.5)),
      "green green blue blue",
    ],
    ["stored on its side", ExifOrientation.ROTATE_90, () => {}, "black red green blue"],
    [
      "stored on its side and mirrored, along its stored rows",
      ExifOrientation.ROTATE_90,
      (it) => it.setMirrored(true),
      "blue green red black",
    ],
  ])("is drawn %s", async (_, orientation, change, colors) => {
    const page = createSheet();
    const element = addPicture(page, [100, 50, 120, 60], createQuarters(orientation));
    const stage = new ViewStage(viewOf(page));
    await stage.draw();
    change(element);
    await expectColors(stage, quarters, colors);
  });

  it("that fails is marked, and is there in the next thumbnail once it loads", async () => {
    const picture = createQuarters();
    const prototype = Object.getPrototypeOf(picture) as typeof picture;
    const failure = vi.spyOn(prototype, "loadImage").mockRejectedValue(new Error("Offline"));
    onTestFinished(() => failure.mockRestore());
    const page = createSheet();
    addPicture(page, [100, 50, 120, 60], picture);
    const look = async () =>
      getColors(await PageImageLoader.loadImage(page, { size: 200 }), 40, 50, 120, 40);
    expect(await look()).toBe("red white");
    failure.mockRestore();
    expect(await look()).toMatch(/ green$/);
  });
});

describe("a uniform frame", () => {
  const resource = (width: number, height: number, isMasked: boolean) => ({
    originalSize: { width, height },
    padding: { top: 20 },
    overlay: createArtwork(width, height, `<rect width="${width}" height="20" fill="cyan"/>`),
    mask: isMasked ? createArtwork(width, height, `<rect width="50%" height="100%"/>`) : null,
  });
  const frame = (...uniformFrameResources: ReturnType<typeof resource>[]) =>
    UniformFrame.fromJSON({
      id: "f",
      type: "UniformFrame",
      locales: [],
      uniformFrameResources,
      allowAutoRotation: true,
    });

  it.each([
    ["turns a wide resource", resource(150, 100, false), "red cyan"],
    ["leaves a tall resource upright", resource(100, 150, false), "cyan blue"],
  ])("on a tall element %s", async (_, artwork, colors) => {
    const page = createSheet();
    addPicture(page, [100, 50, 60, 90], createQuarters()).setFrame(frame(artwork)).setSize(60, 90);
    await expectColors(new ViewStage(viewOf(page)), [90, 10, 125, 70], colors);
  });

  it("takes on the mask of the resource that fits, and never shows the mask itself", async () => {
    const page = createSheet();
    const element = addPicture(page, [100, 50, 120, 60], createQuarters());
    element.setFrame(frame(resource(200, 100, true), resource(100, 100, false)));
    const stage = new ViewStage(viewOf(page));
    await expectColors(stage, [80, 40, 120, 40], "red none");
    element.setSize(80, 80);
    await expectColors(stage, [80, 40, 120, 40], "red green");
    element.setSize(120, 60);
    element.setPicture(null);
    expect(getColors(await render(viewOf(page)), 80, 40)).toBe("none");
  });
});

describe("a text", () => {
  it.each([
    ["top", false, "black none none"],
    ["bottom", false, "none black none"],
    ["bottom", true, "none none black"],
  ] as const)("stands at the %s, mirrored: %s", async (alignment, isMirrored, colors) => {
    const page = createSheet();
    const text = addText(page, [100, 50, 100, 60], "AB");
    text.setVerticalAlignment(alignment);
    text.setMirrored(isMirrored);
    await expectColors(new ViewStage(viewOf(page)), [55, 24, 55, 74, 145, 74], colors);
  });
});

describe("a spread", () => {
  const pagesOf = (merged = false) => createBook({ merged }).getPageGroups()[1].getPages();

  it("shows the pages' backgrounds over its own", async () => {
    const [left] = pagesOf();
    const stage = new ViewStage(viewOf(left));
    left.setBackground(
      new GradientBackground({ startColor: "red", endColor: "blue", direction: Direction.WEST }),
    );
    left.getPageGroup().setBackground(new ColorBackground("yellow"));
    await expectColors(stage, [10, 50, 190, 50, 300, 50], "blue red yellow");
  });

  it.each([
    [false, "white"],
    [true, "green"],
  ])(
    "that is merged (%s) lets an element reach into the facing page's image",
    async (merged, color) => {
      const [left, right] = pagesOf(merged);
      const look = async () =>
        getColors(await PageImageLoader.loadImage(right, { size: 200 }), 20, 40);
      await look();
      addPicture(left, [190, 50, 120, 60], createQuarters());
      expect(await look()).toBe(color);
    },
  );

  it("stacks the same nodes as the design does, also among equal orders", () => {
    const [left, right] = pagesOf();
    const stage = new ViewStage(viewOf(left));
    const [a, b, c] = [left, right, left].map((page) => addPicture(page, [50, 50, 20, 20]));
    const nodes = [a, b, c].map(stage.getElementNode);
    const stack = () =>
      stage.viewNode
        .getPageNode(left)
        ?.getPageElementNodes()
        .map((node) => nodes.indexOf(node));
    expect(stack()).toEqual([0, 2, 1]);
    a.setOrder(2);
    b.setOrder(1);
    expect(stack()).toEqual([2, 1, 0]);
    a.setOrder(1);
    expect(stack()).toEqual([2, 0, 1]);
  });

  it("moves elements along with their pages, and back on undo", async () => {
    const [left] = pagesOf();
    const history = left.getTransactionManager()!;
    const stage = new ViewStage(viewOf(left));
    addPicture(left.getPageGroup().getPages()[1], [100, 50, 120, 60], createQuarters());
    history.commit();
    await expectColors(stage, [80, 40, 280, 40], "none red");
    left.remove(true);
    history.commit();
    await expectColors(stage, [80, 40, 280, 40], "red none");
    history.undo();
    await expectColors(stage, [80, 40, 280, 40], "none red");
  });

  it("is left alone by the nodes of a finished rendering", async () => {
    const page = createSheet();
    const text = addText(page, [100, 50, 100, 60]);
    await render(viewOf(page));
    expect(page.onBoundsChange.isEmpty()).toBe(true);
    expect(text.getDocumentLayout()?.onChange.isEmpty()).toBe(true);
  });
});

it("a sticker and a background of the same id show their own images", async () => {
  const createSquare = (color: string) => ({
    id: "12",
    type: "",
    locales: [],
    originalSize: { width: 100, height: 100 },
    ...createArtwork(100, 100, `<rect width="100" height="100" fill="${color}"/>`),
  });
  const page = createSheet();
  page.setBackground(new ImageBackground(BackgroundImage.fromJSON(createSquare("red"))));
  page.addStickerElement(Sticker.fromJSON(createSquare("blue"))).setRectangle(100, 50, 40, 40);
  await expectColors(new ViewStage(viewOf(page)), [10, 10, 100, 50], "red blue");
});

describe("a view", () => {
  it("cuts areas to their mask, and marks the bleed only in an editor that asks", async () => {
    const page = createSheet();
    page.setBackground(new ColorBackground("blue"));
    const whole = new Rectangle(100, 50, 200, 100);
    const { url } = createArtwork(200, 100, '<rect width="100" height="100"/>');
    const mask = new CutmaskArea(whole, new NinePatch(page.getSize(), Insets.NONE, url));
    const view = new View2D(EMPTY_NAME, new Dimension(200, 100), [
      mask,
      new PageGroupArea(
        whole,
        page.getPageGroup(),
        page.getBounds(),
        false,
        0,
        false,
        false,
        null,
        mask,
      ),
      new BleedArea(whole, new Path(0, 0, 200, 10), "red"),
    ]);
    const stage = new ViewStage(view);
    await expectColors(stage, [50, 5, 150, 50], "blue none");
    stage.bleedShown = true;
    expect(getColors(await stage.draw(), 50, 5)).toBe("red");
  });

  it("is rendered once until it changes", async () => {
    const page = createSheet(300, 150);
    const view = viewOf(page);
    const image = await ViewImageLoader.loadImage(view);
    expect([image.width, image.height]).toEqual([256, 128]);
    page.restrict("add-texts");
    expect(await ViewImageLoader.loadImage(view)).toBe(image);
    page.setBackground(new ColorBackground("red"));
    expect(getColors(await ViewImageLoader.loadImage(view), 9, 9)).toBe("red");
  });

  it("leaves nothing in the cache that shows an earlier look", async () => {
    const page = createSheet();
    const [view, layout, imageCache] = [viewOf(page), page.createLayout(), new ImageCache()];
    const drawAll = () =>
      Promise.all([
        ViewImageLoader.loadImage(view, { imageCache }),
        PageImageLoader.loadImage(page, { imageCache }),
        PageLayoutImageLoader.loadImage(layout, page, { imageCache, keepContents: true }),
      ]);
    await drawAll();
    const usage = imageCache.toString();
    page.setBackground(new ColorBackground("red"));
    await drawAll();
    expect(imageCache.toString()).toBe(usage);
  });

  it("a page, a view and a layout give images in the page's shape", async () => {
    const page = createSheet().setBackground(new ColorBackground("red"));
    const images = [
      await page.createImage(64),
      await viewOf(page).createImageBitmapLike(64),
      await page.createLayout().createImage(page, { size: 64 }),
    ];
    expect(images.map(({ width, height }) => `${width}x${height}`)).toEqual(Array(3).fill("64x32"));
  });

  it("previews a layout on a copy, with or without its pictures", async () => {
    const page = createSheet();
    const element = addPicture(page, [150, 50, 40, 20], createQuarters());
    const slot = new PictureElementLayout({ x: 0.25, y: 0.5, width: 0.5, height: 0.5 });
    const layout = new PageLayout({ id: "left", elements: [slot] });
    const look = async (keepContents: boolean) =>
      getColors(
        await PageLayoutImageLoader.loadImage(layout, viewOf(page), { size: 200, keepContents }),
        10,
        30,
        150,
        50,
      );
    expect([await look(true), await look(false)]).toEqual(["red none", "white none"]);
    expect(element.getX()).toBe(150);
  });
});

describe("in an editor", () => {
  async function show(page: Page) {
    const stage = new ViewStage(viewOf(page));
    const element = new SceneElement();
    element.getStyle().cssText += "position: fixed; left: 0; top: 0; width: 200px; height: 100px";
    document.body.append(element.valueOf());
    onTestFinished(() => element.destroy());
    stage.viewNode.translate(-100, -50);
    element.setScene(stage.scene);
    await stage.draw();
    return stage;
  }

  async function click(x: number, y: number) {
    await sendMouse("mousePressed", x, y);
    await sendMouse("mouseReleased", x, y);
  }

  it("a placeholder's plus asks for a picture, and the rest of it is the element", async () => {
    const page = createSheet();
    const element = addPicture(page, [100, 50, 100, 100], null);
    const { interactor } = await show(page);
    const requests = listen(interactor.onSelectPicture);
    const taps = listen(interactor.onPageElementNodeTap);
    // Beside the plus, as a finger does.
    await click(98, 65);
    await click(60, 10);
    await expect.poll(() => taps.length).toBe(1);
    expect(requests).toEqual([element]);

    await sendMouse("mousePressed", 98, 65);
    await new Promise((resolve) => setTimeout(resolve, HOLD_DELAY));
    await sendMouse("mouseReleased", 98, 65);
    await expect.poll(() => requests.length).toBe(2);
  });

  it("a coarse picture gets a warning at its visible corner, which selects it", async () => {
    const page = createSheet();
    const element = addPicture(page, [150, 50, 200, 100], createQuarters());
    const stage = await show(page);
    expect(stage.getElementNode(element)?.getWarningNode()).toBeNull();
    stage.printResolution = 12;
    stage.onPrintResolutionChange.emit(12);
    await stage.draw();
    await click(168, 68);
    await expect.poll(() => stage.selected).toBe(element);
  });
});
