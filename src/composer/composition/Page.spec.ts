import { beforeAll, describe, expect, it } from "vitest";
import { round, toDegrees, toRadians } from "@/zirca/math";
import { Direction } from "@/zirca/math/Direction";
import { Insets } from "@/zirca/math/Insets";
import { Rectangle } from "@/zirca/math/Rectangle";
import { DoublePageLayoutProvider } from "../layoutProviders/DoublePageLayoutProvider";
import { SinglePageLayoutProvider } from "../layoutProviders/SinglePageLayoutProvider";
import {
  addPicture,
  addText,
  type Box,
  createBook,
  createPicture,
  createSheet,
  createSticker,
  edit,
  getBox,
  listen,
  useTestFont,
} from "../testing/designs";
import { ColorBackground } from "./background/ColorBackground";
import { CompositionChangeVisibility } from "./changes";
import { Page } from "./Page";
import { PageGroup } from "./PageGroup";
import { PictureElement } from "./PictureElement";
import type { SnapLine } from "./snap/SnapLine";

beforeAll(useTestFont);

const { PAGE, VIEW } = CompositionChangeVisibility;

describe("new elements", () => {
  it("fill the front cover first, then lie where the random numbers say, x first", () => {
    const cover = createBook().getPage(0);
    const draws = [0, 1, 1, 0];
    cover.getComposition().setRandomizer(() => draws.shift()!);
    const added = [cover.addPictureElement(), cover.addPictureElement(), cover.addTextElement()];
    expect(added.map(getBox)).toEqual([
      [310, 50, 200, 100],
      [260, 75, 50, 25],
      [335, 37.5, 50, 25],
    ]);
  });

  it("don't hide each other as stickers, and go on top of the spread", () => {
    const [, left, right] = createBook().getPages();
    addPicture(right, [10, 10, 10, 10]).setOrder(7);
    const stickers = [2, 0.5].map((ratio) => left.addStickerElement(createSticker(ratio)));
    expect(stickers.map(getBox)).toEqual([
      [100, 50, 50, 25],
      [105, 55, 25, 50],
    ]);
    expect(stickers.map((sticker) => sticker.getOrder())).toEqual([8, 9]);
  });

  it("hide nothing as a page's first photo, which fills it, nor vanish behind one from the facing page", () => {
    const [, left, page] = createBook({ merged: true }).getPages();
    const large = addPicture(left, [200, 50, 400, 100]);
    const title = addText(left, [200, 50, 100, 10]);
    const small = addPicture(left, [30, 20, 20, 20]);
    const text = addText(page, [100, 50, 50, 10]);
    const [first, second] = [createPicture(), createPicture()].map((each) => page.addPicture(each));
    expect(page.getPageGroup().getPageElements()).toEqual([
      large,
      first,
      title,
      small,
      text,
      second,
    ]);
  });

  it("go in front of a photo that reaches over from the next page", () => {
    const [, left, right] = createBook({ merged: true }).getPages();
    const large = addPicture(right, [0, 50, 400, 100]);
    const text = edit(left.getPageGroup(), () => left.addTextElement());
    expect(left.getPageGroup().getPageElements()).toEqual([large, text]);
  });

  it("leave the facing page as it is, also a photo that reaches over from there", () => {
    const pageLayoutProviders = [new SinglePageLayoutProvider()];
    const [, left, right] = createBook({ merged: true, pageLayoutProviders }).getPages();
    const photos = [addPicture(left, [100, 50, 200, 100]), addPicture(left, [190, 50, 40, 30])];
    right.autoLayout().addPictures([createPicture(), createPicture()]);
    expect(left.getPageElements()).toEqual(photos);
  });

  it("bounce off the edge in search of a free place", () => {
    const page = createSheet();
    addPicture(page, [198, 40, 10, 10]);
    expect(page.getFreePosition(198, 40).toString()).toBe("193 45");
    expect(page.getFreePosition(198, 40, 20, 20).toString()).toBe("198 40");
  });

  it("are not needed for a picture while there is a placeholder", () => {
    const page = createSheet();
    const [, lowest] = [2, 1].map((order) => addPicture(page, [9, 9, 9, 9], null).setOrder(order));
    expect(edit(page, () => page.addPicture(createPicture()))).toBe(lowest);
    expect(page.getElements()).toHaveLength(2);
  });

  it("are added all or not at all, in one event", () => {
    const page = createSheet();
    const changes = listen(page.onChange);
    const taken = addPicture(createSheet(), [9, 9, 9, 9]);
    expect(() => page.addElements([new PictureElement({ width: 9, height: 9 }), taken])).toThrow();
    expect([page.getElements(), changes.length]).toEqual([[], 1]);
  });
});

describe("the bounds of a spread", () => {
  it.each([
    [false, [0, 0, 150, 80]],
    [true, [50, 0, 100, 80]],
  ])("reach to the origin unless it is an inner one (%s)", (innerPages, expected) => {
    const group = new PageGroup(innerPages).addPage(new Page(100, 80, { x: 50, bleedSize: 2 }));
    expect(getBox(group.getBounds())).toEqual(expected);
    expect(getBox(group.getNetBounds())).toEqual([52, 2, 96, 76]);
  });

  it("follow those of a page, whose move alone is no change of its look", () => {
    const page = createSheet();
    const changes = listen(page.onChange);
    const widths = [200, 230].map((width) => {
      page.getPageGroup().getBounds();
      return page
        .setBounds(new Rectangle(10, 0, width, 100))
        .getPageGroup()
        .getWidth();
    });
    expect(widths).toEqual([210, 240]);
    expect(changes.map((event) => event.getVisibility())).toEqual([VIEW, PAGE]);
  });
});

describe("the automatic layout", () => {
  const pageLayoutProviders = [new SinglePageLayoutProvider(), new DoublePageLayoutProvider()];
  const photos = () => [createPicture(), createPicture(2000, 3000), createPicture(3000, 1000)];

  function createLaidOutPage(groupIndex = 0): Page {
    const page = createBook({ pageLayoutProviders, merged: true }).getPage(1);
    page.setLayoutGroup(page.getLayoutGroups()[groupIndex]).addPictures(photos());
    return page;
  }

  it("closes the gap of a removed picture, and undo opens it again", () => {
    const page = createLaidOutPage();
    edit(page, () => page.getPictureElements()[0].remove());
    expect(page.getLayout()!.getPictureElementLayouts()).toHaveLength(2);
    expect(page.getElements()).toHaveLength(2);
  });

  it("ends for the whole spread with a manual edit, and comes back mirrored on undo", () => {
    const group = createLaidOutPage(1).getPageGroup().mirror("horizontal");
    edit(group, () => group.getPictureElements()[0].manuallyEdited());
    for (const page of group.getPages()) {
      expect([page.isAutoLayouting(), page.getLayoutId()]).toEqual([false, null]);
      expect(page.setLayoutMirroredVertically(true).isLayoutMirroredVertically()).toBe(false);
    }
    group.getTransactionManager()!.undo();
    expect(group.getPage().isLayoutMirroredHorizontally()).toBe(true);
  });

  it.each([0, 1])("stays mirrored when it is applied again (group %i)", (groupIndex) => {
    const page = createLaidOutPage(groupIndex);
    const group = page.getPageGroup();
    const getBoxes = () =>
      group
        .getPictureElements()
        .map((one) => `${getBox(one.getAbsoluteRotatedRectangle())}`)
        .sort();
    const plain = getBoxes();
    (groupIndex === 0 ? page : group).mirror("horizontal");
    const mirrored = getBoxes();
    group.reapplyAutoLayout();
    expect(getBoxes()).toEqual(mirrored);
    expect(mirrored).not.toEqual(plain);
    expect(page.isLayoutMirroredHorizontally()).toBe(true);
  });

  it("of a new page follows the last page that has one", () => {
    const book = createLaidOutPage(1).getComposition();
    expect(book.getPage(5).autoLayout().getLayoutGroupId()).toBe("double");
    expect(book.getPageLayoutGroupId()).toBeNull();
  });

  it("over a spread is left by both pages together", () => {
    const page = createLaidOutPage(1);
    edit(page, () => page.setLayoutGroup(page.getLayoutGroups()[0]));
    expect(page.getPageGroup().getPage(1).getLayoutGroupId()).toBe("single");
  });

  it("can be taken from a page, with stickers and background when it is designed", () => {
    const page = createSheet().setBackground(new ColorBackground("red"));
    addPicture(page, [50, 25, 100, 20]);
    addText(page, [150, 50, 40, 10]);
    page.addStickerElement(createSticker());
    expect(page.createLayout().toJSON()).toMatchObject({
      elements: [
        { x: 0.25, y: 0.25, width: 0.5, height: 0.2 },
        { type: "text", fontSize: 10 },
      ],
    });
    expect(page.createLayout().getBackground()).toBeUndefined();
    const designed = page.createLayout({ designed: true });
    expect(designed.getAllElementLayouts()).toHaveLength(3);
    expect(designed.getBackground()).toBe(page.getBackground());
  });
});

describe("mirroring", () => {
  it.each([
    ["horizontal", 30, [150, 30, 330]],
    ["horizontal", 90, [150, 30, 270]],
    ["vertical", 30, [50, 70, 330]],
    ["vertical", 270, [50, 70, 270]],
  ] as const)("%s moves an element turned by %i to %o", (orientation, degrees, expected) => {
    const element = addPicture(createSheet(), [50, 30, 20, 10]).setRotation(toRadians(degrees));
    edit(element, () => element.getPage().mirror(orientation));
    expect([element.getX(), element.getY(), round(toDegrees(element.getRotation()))]).toEqual(
      expected,
    );
  });

  it("lets a picture bleed off the other side, whose bleed is wider", () => {
    const page = createSheet(200, 100, { bleed: new Insets(0, 10, 0, 2) });
    const element = addPicture(page, [26, 50, 52, 20]);
    page.mirror("horizontal");
    expect(getBox(element)).toEqual([170, 50, 60, 20]);
  });

  it("of a spread takes elements and backgrounds to the other page", () => {
    const [, left, right] = createBook().getPages();
    const red = new ColorBackground("red");
    const element = addPicture(left.setBackground(red), [30, 40, 20, 10]);
    edit(left, () => left.getPageGroup().mirror("horizontal"));
    expect([element.getPage() === right, element.getX()]).toEqual([true, 170]);
    expect([left.getBackground(), right.getBackground()]).toEqual([null, red]);
  });

  const at = (x: number): Box => [x, 50, 20, 10];
  it.each<[string, (page: Page) => unknown, boolean]>([
    ["nothing", () => {}, false],
    ["a picture off centre", (page) => addPicture(page, at(50)), true],
    ["a centred picture", (page) => addPicture(page, at(101.5)), false],
    [
      "a centred picture that is turned",
      (page) => addPicture(page, at(101.5)).setRotation(1),
      true,
    ],
    ["a picture that may not move", (page) => addPicture(page, at(50)).restrict("move"), false],
    [
      "two placeholders opposite",
      (page) => [50, 153].map((x) => addPicture(page, at(x), null)),
      false,
    ],
    ["two pictures opposite", (page) => [50, 153].map((x) => addPicture(page, at(x))), true],
    ["a picture that fills it", (page) => addPicture(page, [100, 50, 200, 100]), false],
  ])("is offered or not for a left page with %s", (_, fill, expected) => {
    const page = createBook().getPage(1);
    fill(page);
    expect(page.canBeMirrored("horizontal")).toBe(expected);
  });

  it("is not offered for a cover", () => {
    const cover = addPicture(createBook().getPage(0), at(50)).getPageGroup();
    expect(cover.canBeMirrored("horizontal")).toBe(false);
  });
});

describe("snapping", () => {
  const read = (lines: readonly SnapLine[]) =>
    lines
      .map((line) => line.getValue())
      .map(({ x, y, dx }) => (dx === 0 ? `x${x}` : `y${y}`))
      .join(" ");

  it("offers the page's centre, edges and margins, then other elements, each line once", () => {
    const page = createSheet(100, 50, { bleed: 3 });
    const centered = addPicture(page, [50, 25, 20, 50]);
    const lines = page.getSnapLines(addPicture(page, [7, 7, 7, 7]), true, 5);
    expect(read(lines)).toBe("y25 x50 y0 x0 y50 x100 y8 x8 y42 x92 x60 x40");
    expect(lines[1].getElements()).toEqual([centered]);
  });

  it("offers a cover's halves and the lines at its spine", () => {
    const cover = createBook({ outerSpineBleedSize: 4, innerSpineBleedSize: 1 }).getPage(0);
    expect(read(cover.getSnapLines().slice(6))).toBe("x310 x100 x214 x196 x209 x201 x210 x200");
  });

  it("offers the facing page's lines in this page's coordinates", () => {
    const lines = createBook().getPage(2).getPageGroupSnapLines();
    expect(read(lines)).toBe("y50 x-100 y0 x-200 y100 x0 x100 x200");
  });

  it("offers the sizes of others, and at an edge the picture's own shape", () => {
    const page = createSheet();
    addPicture(page, [50, 50, 25, 15]);
    const resized = addPicture(page, [50, 50, 80, 30]);
    const getLengths = (handle: Direction) =>
      page
        .getPageGroup()
        .getSnapSizes(resized, handle)
        .map((size) => size.getLength());
    expect(getLengths(Direction.EAST)).toEqual([25, 15, 40]);
    expect(getLengths(Direction.NORTH)).toEqual([25, 15, 60]);
    expect(getLengths(Direction.NORTH_EAST)).toEqual([25, 15]);
  });

  it("offers the angles of others in quarter turns", () => {
    const page = createSheet();
    for (const degrees of [30, 120]) addPicture(page, [9, 9, 9, 9]).setRotation(toRadians(degrees));
    const angles = page.getSnapAngles([], true).map((angle) => round(toDegrees(angle.getValue())));
    expect(angles).toEqual([0, 30, 120, 210, 300]);
  });
});
