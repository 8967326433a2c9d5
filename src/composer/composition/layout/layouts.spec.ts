import { beforeAll, describe, expect, it, vi } from "vitest";
import type { Picture } from "@/picture/Picture";
import { Color } from "@/zirca/Color";
import { round } from "@/zirca/math";
import { addPicture, addText, createBook, edit, useTestFont } from "../../testing/designs";
import { addPhotos, createProject, photo, recordHistory } from "../../testing/projects";
import { ColorBackground } from "../background/ColorBackground";
import { Page } from "../Page";
import type { PageElement } from "../PageElement";
import { PictureElement } from "../PictureElement";
import { TextElement } from "../TextElement";
import { Arranger } from "./Arranger";
import { PageLayout, type PageLayoutArgs } from "./PageLayout";
import { PageLayoutGroup } from "./PageLayoutGroup";
import { PageLayoutProvider } from "./PageLayoutProvider";
import { PictureElementLayout } from "./PictureElementLayout";
import { TextElementLayout } from "./TextElementLayout";

beforeAll(useTestFont);

const wide = (id = "wide") => photo(id, 3000, 2000);
const tall = (id = "tall") => photo(id, 2000, 3000);
const slot = (width: number, height: number, x = 0.5, y = 0.5) =>
  new PictureElementLayout({ x, y, width, height });
const layout = (elements: PageLayoutArgs["elements"], more: Partial<PageLayoutArgs> = {}) =>
  new PageLayout({ id: "own", elements, ...more });
/** Slots of one shape, side by side. */
const row = (count: number) =>
  Array.from({ length: count }, (_, index) => slot(0.1, 0.1, (index + 1) / 10));
const box = (element: PageElement) =>
  [element.getX(), element.getY(), element.getWidth(), element.getHeight()].map((value) =>
    round(value, 1),
  );
const ids = (layouts: readonly { getId(): string }[]) => layouts.map((one) => one.getId());

function pageWith(...pictures: (Picture | null)[]): Page {
  const page = new Page(100, 100);
  addPhotos(page, ...pictures);
  return page;
}

/** A book without the placeholders that its pages start with. */
function emptyBook() {
  const project = createProject();
  const pages = project.getComposition().getPages();
  for (const page of pages)
    page.withoutLayouting(() => page.removeElements(page.getPageElements()));
  return { project, pages };
}

describe("the arranger", () => {
  const arrange = (page: Page, slots: PictureElementLayout[], quick = false) =>
    Arranger.getIdealPictureToPlaceholderMapping(
      Arranger.getBestPicturesFromPage(page),
      slots,
      page,
      quick,
    );
  const same = wide();

  it.each<[string, (Picture | null)[], PictureElementLayout[], number[]]>([
    ["matches shapes", [wide(), tall()], [slot(0.6, 0.4), slot(0.4, 0.6)], [0, 1]],
    ["keeps positions in a grid", [wide(), null, tall()], row(4), [0, 2]],
    [
      "pulls a picture from beyond a grid into its gap",
      [wide(), null, null, tall()],
      row(2),
      [0, 1],
    ],
    [
      "gives one picture shown twice two slots",
      [same, same],
      [slot(0.3, 0.2), slot(0.2, 0.6), slot(0.6, 0.4, 0.9)],
      [0, 2],
    ],
  ])("%s", (_, pictures, slots, mapping) => {
    expect(arrange(pageWith(...pictures), slots)).toEqual(mapping);
  });

  it("finds what trying every assignment finds", () => {
    let seed = 7;
    const random = () => {
      seed = (seed * 16807) % 2147483647;
      return 0.2 + (0.8 * seed) / 2147483647;
    };
    const choices = (count: number, from: number, end: number): number[][] =>
      count === 0
        ? [[]]
        : from === end
          ? []
          : [
              ...choices(count - 1, from + 1, end).map((rest) => [from, ...rest]),
              ...choices(count, from + 1, end),
            ];

    for (let run = 0; run < 40; run++) {
      const widths = [random(), random(), random()].sort();
      const page = pageWith(
        ...widths.map((width, index) => photo(`${index}`, Math.round(width * 4000), 2000)),
      );
      const slots = Array.from({ length: 7 }, random)
        .sort()
        .map((width) => slot(width, 0.5));
      const rate = (mapping: number[]) =>
        Arranger.getPictureMappingQuality(page.getPictureElements(), slots, mapping, page);
      expect(rate(arrange(page, slots))).toBeCloseTo(Math.max(...choices(3, 0, 7).map(rate)), 10);
    }
  });

  it("rates cropping less the more pictures there are, and an unused slot slightly", () => {
    const pictures = pageWith(photo("a", 400, 300), photo("b", 300, 400)).getPictureElements();
    const quality = Arranger.getPictureMappingQuality(
      pictures,
      [...row(2), slot(0.4, 0.2)],
      [0, 1],
    );
    expect(quality).toBeCloseTo(0.64 * 0.995, 10);
  });

  it("refuses more pictures than slots", () => {
    expect(() => arrange(pageWith(wide(), tall()), row(1))).toThrow("Not enough placeholders");
  });
});

describe("applying a layout", () => {
  it("places the largest pictures and leaves the others where they are", () => {
    const page = pageWith(photo("small", 300, 200), wide(), tall());
    const [small, ...large] = page.getPictureElements();
    const before = box(small);
    layout([slot(0.2, 0.6, 0.2), slot(0.6, 0.2, 0.7)]).apply(page);
    expect([small, ...large].map(box)).toEqual([before, [70, 50, 60, 20], [20, 50, 20, 60]]);
  });

  it.each([
    [1, 3],
    [4, 2],
  ])("makes %i picture elements %i", (elements, slots) => {
    const page = pageWith(wide(), ...Array<null>(elements - 1).fill(null));
    layout(row(slots)).apply(page);
    expect(
      page
        .getPictureElements()
        .map((element) => element.getX())
        .sort(),
    ).toEqual([10, 20, 30].slice(0, slots));
    expect(page.getEmptyPictureElements()).toHaveLength(slots - 1);
  });

  it("gives the last empty picture slot to a text, and drops empty texts that find none", () => {
    const page = pageWith(wide());
    const [text] = [page.addTextElement(), page.addTextElement()];
    layout([slot(0.6, 0.4, 0.5, 0.3), slot(0.8, 0.2, 0.5, 0.8)]).apply(page);
    expect([page.getPictureElements().length, page.getTextElements()]).toEqual([1, [text]]);
    expect([...box(text), text.getAutoSizeMode()]).toEqual([50, 80, 80, 20, "none"]);
  });

  it("makes a long text fit into the place of a picture", async () => {
    const [page] = emptyBook().pages;
    const text = page.addTextElement();
    await text.setText(
      "Les vacances de Mamie Lucette à Saint-Malo et dans les environs, en août 2026",
    );
    layout([slot(0.8, 0.2)]).apply(page);
    expect(text.isOverflow()).toBe(false);
    expect(text.getDocument()!.getSmallestFontSize()).toBeGreaterThan(5);
  });

  it("keeps a text in the place of a picture off the trim line", () => {
    const page = new Page(100, 80);
    const text = page.addTextElement();
    layout([slot(1, 1)]).apply(page);
    expect(box(text)).toEqual([50, 40, 95.9, 76.7]);
  });

  it.each([
    ["stacks a few elements in the order of their slots", 1, PictureElement],
    ["leaves many in the order that they have", 25, TextElement],
  ])("%s", (_, count, front) => {
    const [page] = emptyBook().pages;
    const title = new TextElementLayout({ x: 0.5, y: 0.1, width: 0.9, height: 0.1 });
    addPhotos(page, ...Array.from({ length: count }, () => wide()));
    page.withoutLayouting(() => page.addTextElement());
    layout([title, ...Array.from({ length: count }, () => slot(0.9, 0.8))]).apply(page);
    expect(page.getPageElements().at(-1)).toBeInstanceOf(front);
  });

  it("keeps what it places in front of a photo that reaches over from the facing page, but not of a title there", () => {
    const [left, right] = createBook({ merged: true }).getPageGroup(1).getPages();
    for (const page of [right, left]) page.withoutLayouting(() => addPhotos(page, wide()));
    const [large] = left.getPageElements();
    large.setRectangle(200, 50, 400, 100);
    large.sendToBack();
    const title = left.withoutLayouting(() => left.addTextElement());
    layout(row(1)).apply(right);
    expect([large.isAtBack(), title.isAtFront()]).toEqual([true, true]);
  });

  it.each([
    ["keeps background and restrictions when it has none", {}, true, ["add-texts"]],
    ["clears them when it says so", { background: null, restrictions: [] }, false, []],
    ["clears the background when it is designed", { designed: true }, false, ["add-texts"]],
  ])("%s, also after being stored", (_, more, hasBackground, restrictions) => {
    const page = pageWith(wide());
    page
      .setBackground(ColorBackground.fromJSON({ type: "color", color: "#f00" }))
      .setRestrictions(["add-texts"]);
    PageLayout.fromJSON(JSON.parse(JSON.stringify(layout(row(1), more)))).apply(page);
    expect([page.getBackground() !== null, page.getRestrictions()]).toEqual([
      hasBackground,
      restrictions,
    ]);
  });

  it.each([
    ["takes white words from black pages to light ones as black", {}, "black"],
    ["gives words the colour of their slot", { color: Color.fromString("white") }, "white"],
  ])("that is designed %s", (_, more, expected) => {
    const page = createBook().getPage(1).setBackground(new ColorBackground("black"));
    const text = addText(page, [50, 50, 80, 20]);
    text.getDocument()!.setColor(Color.fromString("white"));
    const place = { x: 0.5, y: 0.8, width: 0.8, height: 0.1, fontSize: 8, ...more };
    const designed = layout([new TextElementLayout(place)], { designed: true });
    edit(page, () => designed.apply(page));
    const color = text.getDocument()!.getFirstBlock()!.getFirstFragment()!.getColor();
    expect(color).toEqual(Color.fromString(expected));
  });

  it.each([
    ["black", ["white", "white"]],
    ["white", ["black", "white"]],
  ])("keeps %s words readable that come from a photo to such paper and back", (name, expected) => {
    const page = createBook().getPage(1).setBackground(new ColorBackground(name));
    addPicture(page, [50, 50, 80, 20]);
    const text = addText(page, [50, 50, 80, 20]);
    text.getDocument()!.setColor(Color.fromString(name));
    const photo = new PictureElementLayout({ x: 0.5, y: 0.5, width: 0.8, height: 0.5 });
    const colors = [0.9, 0.5].map((y) => {
      const caption = new TextElementLayout({ x: 0.5, y, width: 0.8, height: 0.1 });
      edit(page, () => layout([photo, caption]).apply(page));
      return text.getDocument()!.getFirstBlock()!.getFirstFragment()!.getColor();
    });
    expect(colors).toEqual(expected.map((color) => Color.fromString(color)));
  });

  it("to one page of a spread that is laid out as a whole lays out the other too, in one undo step", () => {
    const {
      project,
      pages: [, left, right],
    } = emptyBook();
    addPhotos(left, wide("a"), tall("b"), wide("c"));
    left.setLayoutGroup(left.getLayoutGroups()[1]);
    expect([left.isMultipageLayouted(), right.getPictureElements().length > 0]).toEqual([
      true,
      true,
    ]);
    const history = recordHistory(project);
    const before = left.getPageGroup().toJSON();

    const designed = layout(row(2), { designed: true });
    new PageLayoutGroup("designed", [designed]);
    designed.apply(left);
    history.commit();
    expect([left.getLayoutGroupId(), left.getLayoutId(), left.isAutoLayouting()]).toEqual([
      "designed",
      null,
      false,
    ]);
    expect(right.getLayoutId()).toMatch(/^single_/);
    history.undo();
    expect(left.getPageGroup().toJSON()).toEqual(before);
  });

  it.each([
    ["the cover", 0],
    ["a left page", 1],
    ["a right page", 2],
  ])("leaves each picture of %s where its slot is found again", (_, index) => {
    const page = emptyBook().pages[index];
    addPhotos(page, photo("a", 1000, 3000), wide());
    const slots = [slot(0.2, 1, 0.1), slot(0.4, 0.3, 0.75, 0.2)];
    const applied = layout(slots);
    applied.apply(page);
    const closest = () =>
      page
        .getPictureElements()
        .map((element) => applied.getClosestElementLayoutToElement(element, null, 1));
    expect(closest()).toEqual(slots);
    page.getPictureElements()[1].setPosition(50, 100);
    expect(closest()).toEqual([slots[0], null]);
  });
});

describe("choosing a layout", () => {
  const text = new TextElementLayout({ x: 0.5, y: 0.9, width: 0.5, height: 0.1 });

  it.each<[string, (Picture | null)[], PageLayout, number]>([
    ["a perfect fit", [wide(), tall()], layout([slot(0.6, 0.4), slot(0.4, 0.6)]), 0.84025],
    ["one slot on an empty page, by its area", [], layout([slot(0.5, 0.8)]), 0.04],
    ["far too many slots", [wide(), wide(), wide()], layout(row(8)), 0.05 * 0.95 ** 8],
    ["a text slot too many", [photo("square", 9, 9)], layout([...row(1), text]), 0.1 * 0.95 ** 3],
  ])("scores %s", (_, pictures, rated, score) => {
    expect(rated.getScore(pageWith(...pictures))).toBeCloseTo(score, 10);
  });

  it("can pretend that placeholders are gone, and find the layout that the page is nearest to", () => {
    const page = pageWith(wide(), null, null);
    const layouts = [
      layout(row(3), { id: "row" }),
      layout(row(1), { id: "one" }),
      layout(row(9).slice(6), { id: "right" }),
    ];
    const group = new PageLayoutGroup("own", layouts);
    expect(ids([group.getBestLayout(page), group.getBestLayout(page, 2)])).toEqual(["row", "one"]);
    layouts[2].apply(page);
    expect(group.getClosestLayout(page)).toBe(layouts[2]);
    expect(layouts[0].getPageDiff(pageWith(wide()))).toBe(Infinity);
  });

  it("at random draws among the good ones, and not what the facing page has", () => {
    const {
      project,
      pages: [, left, right],
    } = emptyBook();
    const [group] = left.getLayoutGroups();
    for (const page of [left, right]) addPhotos(page, wide(), tall(), wide(), tall());
    const ranked = group.getSuitableLayouts(left);
    const draw = (page: Page, random: number) => {
      project.getComposition().setRandomizer(() => random);
      return ranked.indexOf(group.getRandomizedLayout(page));
    };
    expect(draw(left, 0)).toBe(0);
    expect(draw(left, 0.9)).toBeGreaterThan(0);
    expect(draw(left, 0.999)).toBeLessThan(ranked.length / 3);
    ranked[0].apply(left);
    expect(draw(right, 0)).toBe(1);
  });
});

describe("a layout provider", () => {
  const read = (json: object) => PageLayoutProvider.fromJSON({ type: "single", ...json });
  const layoutsOf = (json: object, page: Page) =>
    read(json)
      .getPageLayoutGroups(page)
      .flatMap((group) => group.getLayouts());

  it("leaves room around a single photo, and limits titles, where it is told to", () => {
    const page = new Page(200, 200);
    const layouts = layoutsOf({ centeredMargin: "10vmin", maxFontSize: "9mm" }, page);
    const slots = (name: string) =>
      layouts.find((layout) => layout.getId() === `single_${name}`)!.toJSON().elements;
    expect(slots("landscape-80")).toMatchObject([{ width: 0.8, height: expect.closeTo(0.64) }]);
    expect(slots("2x2-4-tN")[0]).toMatchObject({ type: "text", fontSize: 9 });
    expect(slots("landscape-50-tS")[1]).toMatchObject({ type: "text", fontSize: 9 });
  });

  it("generates the layouts whose ids designs store", () => {
    const layouts = layoutsOf({}, new Page(200, 150));
    const names = ids(layouts).map((id) => id.replace("single_", ""));
    expect([names.length, new Set(names).size]).toEqual([715, 715]);
    expect([0, 1, 2, 5, 14, 15, 18, 239, 463, 464, 465, 713].map((index) => names[index])).toEqual([
      "1x1-1-passepartout",
      "1x1-1-cover",
      "portrait-50",
      "landscape-50-tS",
      "0x0--empty",
      "2x2-4",
      "2x2-BABA",
      "2x2-4-tN",
      "10x10-100-del",
      "10x10-100-tN-del",
      "10x10-100-del-del",
      "portrait-tN",
    ]);
    expect([238, 462, 464].map((index) => layouts[index].getRestrictions())).toEqual([
      ["add-pictures"],
      ["add-pictures", "add-texts"],
      [],
    ]);
    expect(layouts[0].toJSON().elements).toMatchObject([
      { width: expect.closeTo(0.7), height: expect.closeTo(0.6) },
    ]);
    expect(layouts[4].toJSON().elements[1]).toMatchObject({
      y: 0.125,
      width: 0.98125,
      height: 0.225,
    });
  });

  it.each([
    ["an upright photo whole", 300, 200, photo("upright", 3000, 4000), "single_portrait-tN"],
    ["a mug's wide photo wide", 200, 90, photo("wide", 4000, 3000), "single_2x2-BB-tN"],
  ])("beside a text leaves %s", (_, width, height, picture, expected) => {
    const page = new Page(width, height);
    addPhotos(page, picture);
    addText(page, [50, 50, 50, 10]);
    const [group] = read({}).getPageLayoutGroups(page);
    expect(group.getBestLayout(page).getId()).toBe(expected);
  });

  it("leaves out grids whose gaps would take the page", () => {
    const plain = ids(layoutsOf({ padding: "30mm" }, new Page(200, 200))).filter((id) =>
      /_\dx\d-[\dA-Z]+$/.test(id),
    );
    expect(plain).toHaveLength(140);
  });

  it("refuses grids that have too many layouts before anybody asks for one", () => {
    const provider = read({
      cellCounts: [
        [2, 2],
        [9, 1],
      ],
    });
    expect(() => provider.getPageLayoutGroups(new Page(200, 200))).toThrow("dangerously big");
  });

  it("for spreads offers only what crosses the fold, and nothing for the cover", () => {
    const [cover, left] = emptyBook().pages;
    const names = ids(layoutsOf({ type: "double" }, left));
    expect(
      ["2x2-2BA", "3x2-6", "2x2-4", "2x2-ABAB"].map((name) => names.includes(`double_${name}`)),
    ).toEqual([true, true, false, false]);
    expect(layoutsOf({ type: "double" }, cover)).toEqual([]);
  });

  it("of fixed layouts keeps an even border inside the trimmed page", () => {
    const page = emptyBook().pages[1];
    addPhotos(page, wide());
    const layouts = layoutsOf(
      { type: "simplebook", layouts: ["framed"], padding: "5mm", textHeight: "10mm" },
      page,
    );
    expect(ids(layouts)).toEqual([
      "simple-book-layout-framed",
      "simple-book-layout-framed-with-text",
    ]);
    layouts[1].apply(page);
    expect(box(page.getPictureElements()[0])).toEqual([103, 78, 190, 140]);
    expect(() => layoutsOf({ type: "ovraprint", layouts: ["round"] }, page)).toThrow(
      "Unknown ovra-print layout name: round",
    );
  });

  it.each([
    { type: "single", padding: "3mm", centeredMargin: "6vmin", cellCounts: [[2, 2]] },
    { type: "auto" },
    {
      type: "double",
      cellCounts: [
        [2, 2],
        [2, 3],
        [3, 2],
        [3, 3],
      ],
      doublePaddingsX: [],
      doublePaddingsY: [0.5],
    },
    { type: "ovraprint", textMargin: "1mm", layouts: ["cover", "framed", "polaroid"] },
    { type: "simplebook" },
  ])("writes back %j", (json) => {
    const warn = vi.spyOn(console, "warn").mockImplementation(() => {});
    expect(read(json).clone().toJSON()).toEqual(json);
    expect(warn).toHaveBeenCalledTimes(json.type === "auto" ? 2 : 0);
    warn.mockRestore();
  });
});
