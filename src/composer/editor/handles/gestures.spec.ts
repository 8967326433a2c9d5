import { beforeEach, describe, expect, it, onTestFinished, vi } from "vitest";
import { Cropping } from "@/picture/Cropping";
import { Config } from "@/zirca/Config";
import { toDegrees, toRadians } from "@/zirca/math";
import { Dimension } from "@/zirca/math/Dimension";
import { Direction } from "@/zirca/math/Direction";
import { ExifOrientation } from "@/zirca/math/ExifOrientation";
import { Point } from "@/zirca/math/Point";
import { createSeededRandom } from "@/zirca/testing/random";
import { sendMouse, sendTouch } from "@/zirca-ui/testing/input";
import type { PageElement } from "../../composition/PageElement";
import { PictureElement } from "../../composition/PictureElement";
import { TextElement } from "../../composition/TextElement";
import {
  addPicture,
  addText,
  type Box,
  createSticker,
  getBox,
  getStored,
  listen,
  useTestFont,
} from "../../testing/designs";
import { createQuarters, getColors } from "../../testing/drawings";
import type { Press } from "../../testing/EditorDriver";
import { EditorDriver, type Place } from "../../testing/EditorDriver";
import { BlindSpot } from "./BlindSpot";

let driver: EditorDriver;
let photo: PictureElement;

beforeEach(() => {
  driver = EditorDriver.open();
  photo = driver.addPhoto([70, 50, 60, 40]);
  driver.select(photo);
});

const free = { ctrlKey: true };
const degreesOf = (element: PageElement) => Math.round(toDegrees(element.getRotation()));
const getCrop = () => getBox(photo.getEffectiveCroppingInPixels());

describe.each<[string, Press]>([
  ["the mouse", {}],
  ["a finger", { finger: 1 }],
])("with %s", (_, press) => {
  it("a photo is dragged onto the facing page, and snaps to its centre", () => {
    driver.step(() => driver.drag([50, 40], [282, 63], press));
    expect(photo.getPage()).toBe(driver.facingPage);
    expect(getBox(photo)).toEqual([100, 75, 60, 40]);
    expect(driver.editor.getSelectedPages()).toEqual([driver.facingPage]);
    expect(driver.handle("north-west").getDistance(driver.locate([269, 54]))).toBeLessThan(3);
  });

  it("a photo is resized, turned and cropped", () => {
    driver.step(() =>
      driver.drag(driver.handle("south-east"), driver.handle("south-east", 45, 0), press),
    );
    expect(getBox(photo)).toEqual([92.5, 65, 105, 70]);
    driver.step(() => driver.drag(driver.handle("crop"), driver.handle("crop", 7, 0), press));
    expect(getCrop()).toEqual([180, 100, 300, 200]);
    driver.step(() => driver.drag(driver.handle("rotate"), [92.5 + 40, 65 + 21], press));
    expect(degreesOf(photo)).toBe(30);
  });
});

it("what is dragged onto the facing page lies on top there", () => {
  const there = addPicture(driver.facingPage, [100, 75, 90, 60]);
  photo.setOrder(-9);
  driver.step(() => driver.drag([50, 40], [282, 63]));
  expect(driver.facingPage.getPageElements()).toEqual([there, photo]);
});

it("follows the browser's own mouse and fingers", async () => {
  const at = (x: number, y: number) => [driver.locate([x, y]).x, driver.locate([x, y]).y] as const;
  await sendMouse("mousePressed", ...at(50, 40));
  await sendMouse("mouseMoved", ...at(82, 63));
  await sendMouse("mouseReleased", ...at(82, 63));
  expect(getBox(photo)).toEqual([100, 75, 60, 40]);

  driver.draw();
  await sendTouch("touchStart", [1, ...at(85, 75)], [2, ...at(115, 75)]);
  await sendTouch("touchMove", [1, ...at(70, 75)], [2, ...at(130, 75)]);
  await sendTouch("touchEnd");
  await expect.poll(() => getCrop()[2]).toBeCloseTo(150, -1);
  expect([getBox(photo), driver.history.isCommitted()]).toEqual([[100, 75, 60, 40], true]);
});

it.each([
  ["a photo", () => driver.locate([50, 40])],
  ["a photo that only moves in its frame", () => photo.restrict("move") && driver.locate([50, 40])],
  ["its corner", () => driver.handle("south-east")],
  ["the handle that turns it", () => driver.handle("rotate")],
])("a tap on %s with an unsteady hand changes nothing", (_, locate) => {
  const place = locate();
  driver.page.setAutoLayouting(true);
  driver.start();
  photo.setMirrored(true);
  driver.history.commit();
  driver.history.undo();
  driver.draw().down(place).move(place.translate(2, 1)).up();
  expect([driver.history.canUndo(), driver.history.canRedo()]).toEqual([false, true]);
  expect(driver.page.isAutoLayouting()).toBe(true);
});

it("a slow press moves by the pixel", () => {
  const place = driver.locate([50, 40]);
  driver.step(() => driver.drag(place, place.translate(1, 0), free));
  expect(photo.getX()).toBe(70.5);
});

it("a pinch leaves the photo in its place, whichever finger stays longer", () => {
  driver.page.setAutoLayouting(true);
  const place = driver.locate([70, 50]);
  const [first, second] = [{ finger: 1 }, { finger: 2 }];
  driver.down(place.translate(-20, 0), first).down(place.translate(20, 0), second);
  driver.move(place.translate(-60, 0), first).move(place.translate(60, 0), second);
  driver.up(second).move(place.translate(-59, 0), first).up(first);
  expect([getBox(photo), driver.page.isAutoLayouting()]).toEqual([[70, 50, 60, 40], true]);
  expect(getCrop()[2]).toBeLessThan(200);
});

describe("moving", () => {
  it("by the arrow keys ends the page's automatic layout, as by the pointer", () => {
    driver.page.setAutoLayouting(true);
    driver.step(() => driver.key("ArrowRight"));
    expect([photo.getX(), driver.page.isAutoLayouting()]).toEqual([70.5, false]);
  });

  it("leaves a sticker on a text that is emptied and written anew", async () => {
    await useTestFont();
    const { page } = driver;
    page.setAutoLayouting(false);
    const text = page.addTextElement();
    await text.setText("Title");
    const sticker = page.addStickerElement(createSticker());
    await text.setText("");
    await text.setText("Other");
    expect(page.getPageElements().at(-1)).toBe(sticker);
  });

  describe.each([
    ["below", "2x2-4-tN"],
    ["in front of", "landscape-65-tN"],
  ])("on a page whose layout has put the text %s the photos", (_, layoutId) => {
    let text: TextElement;
    const isInFront = () => driver.page.getPageElements().at(-1) === text;

    beforeEach(async () => {
      await useTestFont();
      const { page } = driver;
      text = page.setAutoLayouting(true).withoutLayouting(() => page.addTextElement());
      const [group] = page.getLayoutGroups();
      group
        .getLayouts()
        .find((layout) => layout.getId().endsWith(layoutId))!
        .apply(page);
    });

    it("has its words in front", async () => {
      await text.setText("Title");
      driver.step(() => driver.key("ArrowRight"));
      expect(isInFront()).toBe(true);
    });

    it.each<[string, () => unknown]>([
      ["moved", () => driver.select(text).key("ArrowRight")],
      ["written", () => text.setText("Title")],
    ])("lets photos cover an empty one until it is %s", (_, use) => {
      driver.step(() => driver.key("ArrowRight"));
      expect(isInFront()).toBe(false);
      driver.step(() => {
        use();
        driver.history.commit();
      });
      expect(isInFront()).toBe(true);
    });
  });

  it("keeps several elements together and in their order, also across pages", () => {
    const other = driver.addPhoto([150, 110, 20, 20]);
    const changes = listen(driver.select().select(other, photo).editor.onElementSelectionChange);
    driver.drag([50, 40], [121, 43], free);
    expect([getBox(photo), getBox(other)]).toEqual([
      [141, 53, 60, 40],
      [21, 113, 20, 20],
    ]);
    expect(driver.editor.getSelectedElements()).toEqual([other, photo]);
    expect(changes).toHaveLength(1);
  });

  it("puts a photo on top of another page, and the caption that comes along on top of the photo", async () => {
    await useTestFont();
    const caption = addText(driver.page, [70, 50, 60, 40]);
    const other = addPicture(driver.facingPage, [100, 75, 90, 90]).setOrder(5);
    driver.select().select(photo, caption);
    driver.step(() => driver.drag([50, 40], [282, 63], free));
    expect(driver.facingPage.getPageElements()).toEqual([other, photo, caption]);
  });

  it("leaves the caption in front of a photo over both pages when its centre crosses the fold", () => {
    const wide = addPicture(driver.page, [199, 75, 360, 140]);
    const caption = addPicture(driver.page, [100, 75, 40, 20]);
    driver.select(wide).step(() => driver.drag([150, 120], [154, 120], free));
    expect(wide.getPage()).toBe(driver.facingPage);
    expect(wide.getNextElement()).toBe(caption);
  });

  it("to the other page lifts neither what comes back nor what stays there", () => {
    const caption = addPicture(driver.page, [70, 50, 20, 20]);
    const below = addPicture(driver.facingPage, [60, 75, 100, 100]);
    const onTop = addPicture(driver.facingPage, [80, 75, 20, 20]);
    driver.select(below, photo).down([50, 40]).move([250, 40], free);
    expect(driver.facingPage.getPageElements()).toEqual([below, onTop, photo]);
    driver.move([55, 40], free).up();
    expect(driver.page.getPageElements()).toEqual([photo, caption]);
  });

  it("ends with the centre on the page's edge, and commits when cancelled", () => {
    driver.step(() => driver.down([50, 40]).move([-45, 40], free).cancel());
    expect(getBox(photo)).toEqual([0, 50, 60, 40]);
    expect(driver.editor.isHudVisible()).toBe(true);
  });

  it.each([
    ["restricted", () => photo.restrict("move")],
    ["locked by the screen", () => driver.editor.setLockedElement(photo)],
  ])("pans the picture of an element that is %s", (_, fix) => {
    fix();
    driver.step(() => driver.drag([50, 40], [46, 40]));
    expect(getBox(photo)).toEqual([70, 50, 60, 40]);
    expect(getCrop()).toEqual([220, 100, 300, 200]);
  });

  it("leaves zoom and keys alone until it ends", () => {
    driver.step(() => {
      driver.down([50, 40]).move([55, 40], free).wheel([300, 100], -1).key("Delete");
      driver.move([60, 40], free).up();
    });
    expect([photo.getX(), driver.editor.getZoom()]).toEqual([80, 1]);
  });

  it("reports a fight with the snapping", () => {
    const reports = listen(driver.editor.onSnapStruggleDetected);
    const clock = vi.spyOn(Date, "now").mockReturnValue(Date.now());
    driver.down([50, 40]);
    for (let turn = 0; turn < 20; turn++) driver.move([78 + 4 * (turn % 2), 40]);
    driver.up();
    clock.mockRestore();
    expect(reports).toHaveLength(1);
  });
});

describe("resizing", () => {
  it.each<[string, string, [number, number], Press, Box]>([
    ["a side", "east", [30, 9], {}, [85, 50, 90, 40]],
    ["a side in proportion", "east", [30, 0], { shiftKey: true }, [85, 50, 90, 60]],
    ["about the centre", "west", [-10, 0], { shiftKey: true, ctrlKey: true }, [70, 50, 80, 40]],
    ["a corner freely", "south-east", [35, 30], { shiftKey: true }, [87.5, 65, 95, 70]],
    ["to the picture's own shape", "east", [18, 0], {}, [80, 50, 80, 40]],
    ["to the page's middle line", "south", [0, 4], {}, [70, 52.5, 60, 45]],
    ["across the fixed side", "east", [-90, 0], {}, [41.875, 50, 3.75, 40]],
  ])("%s", (_, handle, way, press, expected) => {
    driver.step(() => driver.drag(driver.handle(handle), driver.handle(handle, ...way), press));
    expect(getBox(photo)).toEqual(expected);
  });

  it("changes only the width of a text that sizes itself", async () => {
    await useTestFont();
    const text = addText(driver.page, [100, 110, 60, 20]).setAutoSizeMode("resize-element");
    driver.select(text);
    expect([...driver.getHandles().keys()]).toEqual(["rotate", "east", "west"]);
    const height = text.getHeight();
    driver.step(() => driver.drag(driver.handle("east"), driver.handle("east", 20, 15), free));
    expect([text.getX(), text.getWidth(), text.getHeight()]).toEqual([110, 80, height]);
  });

  it("follows the sides of a turned element", () => {
    photo.setRotation(toRadians(30));
    const way = new Point(20, 5).rotate(toRadians(30));
    driver.start().drag(driver.handle("east"), driver.handle("east", way.x, way.y), free);
    expect(photo.getWidth()).toBeCloseTo(80, 0);
    expect(photo.getHeight()).toBe(40);
    expect(photo.getY()).toBeCloseTo(55, 0);
  });
});

describe("turning", () => {
  it.each<[string, number, number, Press, number]>([
    ["snaps to another element's angle", 80, 27, {}, 30],
    ["snaps to its quarter turns", 80, 122, {}, 120],
    ["is free with Control", 80, 27, free, 27],
    ["steps near the centre, also with Control", 40, 43, free, 45],
  ])("%s", (_, radius, degrees, press, expected) => {
    driver.addPhoto([100, 75, 20, 20], driver.facingPage).setRotation(toRadians(30));
    const { x, y } = new Point(radius, 0).rotate(toRadians(degrees));
    driver.drag(driver.handle("rotate"), [70 + x, 50 + y], press);
    expect(degreesOf(photo)).toBe(expected);
  });
});

describe("cropping", () => {
  it.each([
    [ExifOrientation.NORMAL, false, 0],
    [ExifOrientation.NORMAL, true, 0],
    [ExifOrientation.ROTATE_90, false, 0],
    [ExifOrientation.ROTATE_90, true, 0],
    [ExifOrientation.NORMAL, false, 90],
  ])("takes a photo of orientation %d along, mirrored: %s, turned by %d°", async (...args) => {
    const [orientation, mirrored, degrees] = args;
    const element = addPicture(driver.page, [100, 75, 100, 100], createQuarters(orientation));
    const cropping = new Cropping(0.5, 0.5, 0.2, 0.2, toRadians(degrees));
    element.setCropping(cropping).setMirrored(mirrored);
    driver.select(element).start();
    // The four colours around the place where the photo's quarters meet.
    const readAround = (x: number, y: number) => {
      const places = [-12, 12].flatMap((dx) =>
        [-12, 12].map((dy) => driver.locate([x + dx, y + dy])),
      );
      return getColors(driver.draw().canvas, ...places.flatMap((place) => [place.x, place.y]));
    };
    await expect.poll(() => new Set(readAround(100, 75).split(" ")).size).toBe(4);
    const colors = readAround(100, 75);
    driver.drag(driver.handle("crop"), [130, 105]);
    await expect.poll(() => readAround(130, 105)).toBe(colors);
  });

  it("by a pinch zooms the picture and not the view", () => {
    driver.step(() => driver.pinch([70, 50], 2));
    expect([getCrop(), driver.editor.getZoom()]).toEqual([[200, 100, 150, 100], 1]);
    expect(driver.editor.isHudVisible()).toBe(true);
  });

  it("by a pinch from its handle zooms, unless the other finger is beside the photo", () => {
    const [first, second] = [{ finger: 1 }, { finger: 2 }];
    const pinch = (x: number, y: number) => {
      const handle = driver.handle("crop");
      driver.down(handle, first).down([x, y], second).move(handle.translate(8, 0), first);
      driver
        .move([x - 10, y - 10], second)
        .up(second)
        .up(first);
      return getCrop()[2];
    };
    photo.setMirrored(true);
    driver.history.commit();
    driver.history.undo();
    expect([pinch(120, 120), driver.draw().history.canRedo()]).toEqual([300, true]);
    driver.step(() => expect(pinch(50, 40)).toBeLessThan(200));
  });

  it("by a pinch starts where a finger has dragged the element", () => {
    const [first, second] = [{ finger: 1, ...free }, { finger: 2 }];
    driver.down([50, 50], { finger: 1 }).move([60, 50], first).down([100, 50], second);
    driver.move([40, 50], first).move([120, 50], second).up(second).up(first);
    expect(getCrop()).toEqual([200, 100, 150, 100]);
  });

  it("by the wheel keeps the point under the pointer, and leaves no step at a limit", () => {
    driver.wheel([81, 50], 1);
    expect(driver.history.canUndo()).toBe(false);
    driver.step(() => driver.wheel([81, 50], -1));
    expect(getCrop()).toEqual([205, 100, 272.727, 181.818]);
  });
});

describe("the handles", () => {
  const getNames = () => [...driver.draw().getHandles().keys()].join(" ");

  it.each<[string, () => unknown, string]>([
    [
      "of a flat element",
      () => photo.setHeight(10),
      "rotate north-west north north-east south-east south south-west",
    ],
    ["of a restricted one", () => photo.restrict("resize"), "rotate crop"],
    [
      "with a menu",
      () => listen(driver.select(photo.restrict("resize")).editor.onElementContextMenu),
      "menu rotate crop",
    ],
    ["in a preview", () => driver.editor.setPreview(true), ""],
  ])("%s", (_, change, expected) => {
    change();
    expect(getNames()).toBe(expected);
  });

  it("avoid blind spots", () => {
    expect(driver.handle("rotate").x).toBeGreaterThan(driver.handle("east").x);
    driver.editor.setBlindSpots([
      new BlindSpot(Direction.EAST, Point.ORIGIN, new Dimension(680, 600)),
    ]);
    expect(driver.draw().handle("rotate").x).toBeLessThan(driver.handle("west").x);
  });

  it("leave a click on the photo's middle to the photo", () => {
    const taps = listen(driver.editor.onPictureElementTap);
    driver.tap(driver.handle("crop"));
    expect([taps, driver.editor.getSelectedElements()]).toEqual([[photo], [photo]]);
    driver.tap(driver.handle("crop"), free);
    expect(driver.editor.getSelectedElements()).toEqual([]);
  });

  it("put the menu inside an element that fills the canvas", () => {
    const menus = listen(driver.editor.onElementContextMenu);
    driver.editor.setViewPadding(0);
    driver.editor.zoomToElement(photo.setWidth(80).setHeight(48));
    expect(getNames()).toContain("menu");
    expect(getNames()).not.toContain("rotate");
    driver.tap(driver.handle("menu"));
    expect(menus).toHaveLength(1);
  });

  it("take no press while they are hidden", () => {
    const handle = driver.handle("rotate");
    driver.editor.hideHud();
    driver.drag(handle, [70, 140]);
    expect(degreesOf(photo)).toBe(0);
  });

  it.each([
    [1, 1],
    [8, 1],
    [1, 2],
    [8, 2],
  ])("have a sharp frame at zoom %d and pixel ratio %d", (zoom, ratio) => {
    const config = new Config("zirca.ui.window").setNumber("devicePixelRatio", ratio);
    onTestFinished(() => void config.setNumber("devicePixelRatio", devicePixelRatio));
    photo.setX(70.13);
    driver.editor.updateLayout();
    driver.editor.setZoom(zoom, new Point(40, 40));
    const { x, y } = driver.draw().locate([40.13, 40]).scale(ratio).round();
    const { data } = driver.canvas.getContext("2d")!.getImageData(x - 7 * ratio, y, 6 * ratio, 1);
    const reds = data.filter((_, index) => index % 4 === 0);
    expect([...reds]).toEqual([255, 64, 255].flatMap((red) => Array(2 * ratio).fill(red)));
  });
});

it.each([1, 2, 3, 4, 5, 6])(
  "random gestures of seed %d leave no error and can all be undone",
  (seed) => {
    const errors = vi.spyOn(console, "error");
    onTestFinished(() => errors.mockRestore());
    const { editor, history } = driver;
    driver.addPhoto([150, 90, 80, 90]);
    driver.addPhoto([100, 75, 200, 150], driver.facingPage);
    const first = getStored(editor.getComposition()!);
    const random = createSeededRandom(seed);
    const pick = <Item>(items: readonly Item[]) => items[Math.floor(random() * items.length)];
    const getPlace = (): Place => {
      const handle = pick([...driver.getHandles().keys()]);
      return handle && random() < 0.4
        ? driver.handle(handle)
        : [random() * 420 - 10, random() * 170 - 10];
    };

    const pressed = new Set<number>();
    for (let step = 0; step < 300; step++) {
      const finger = pick([0, 0, 1, 2]);
      const press = { finger, ctrlKey: random() < 0.2, shiftKey: random() < 0.2 };
      const chance = random();
      if (chance < 0.05) driver.wheel(getPlace(), random() - 0.5);
      else if (chance < 0.2) driver.key(pick([..."aaczyvx", "ArrowUp", "Delete"]), free);
      else if (!pressed.has(finger)) {
        pressed.add(finger);
        driver.down(getPlace(), press);
      } else if (chance < 0.55) driver.move(getPlace(), press);
      else {
        pressed.delete(finger);
        driver[chance < 0.65 ? "cancel" : "up"](press);
      }
    }
    for (const finger of pressed) driver.up({ finger });

    expect(errors).not.toHaveBeenCalled();
    expect([history.isCommitted(), editor.isHudVisible()]).toEqual([true, true]);
    expect(getStored(editor.getComposition()!)).not.toEqual(first);
    while (history.canUndo()) history.undo();
    expect(getStored(editor.getComposition()!)).toEqual(first);
  },
);
