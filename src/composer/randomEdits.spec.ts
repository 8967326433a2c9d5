import * as fc from "fast-check";
import { beforeAll, expect, inject, it, onTestFinished, vi } from "vitest";
import { loadShop } from "@/picture/testing/olderLibraries";
import { equals } from "@/zirca/object";
import { createSeededRandom } from "@/zirca/testing/random";
import { Composition, type CompositionJSON } from "./composition/Composition";
import { DesignElements } from "./composition/design/DesignElements";
import { StickerElement } from "./composition/design/StickerElement";
import { PageLayout } from "./composition/layout/PageLayout";
import { PageLayoutGroup } from "./composition/layout/PageLayoutGroup";
import { PictureElementLayout } from "./composition/layout/PictureElementLayout";
import { StickerElementLayout } from "./composition/layout/StickerElementLayout";
import { TextElementLayout } from "./composition/layout/TextElementLayout";
import type { Page } from "./composition/Page";
import type { PageElement } from "./composition/PageElement";
import { PictureElement } from "./composition/PictureElement";
import { TextElement } from "./composition/TextElement";
import { View2D } from "./model/View2D";
import type { CompositionCartItem } from "./project/CompositionCartItem";
import { blur, expectToReopen, getStored, useTestFont } from "./testing/designs";
import { EditorDriver } from "./testing/EditorDriver";
import {
  createPaintedPhoto,
  createPaintedSticker,
  getPaint,
  look,
  PAINT_COUNT,
  type Spot,
} from "./testing/paints";

const { useShop } = await loadShop();
const { CompositionCartItem: CartItem } = await import("./project/CompositionCartItem");
const { portfolio, ProductTag } = qem.portfolio;

useShop();
beforeAll(() => useTestFont().then(() => portfolio.load()));

/** In pixels: photos of three shapes, taken in another order than they are added. */
const SHAPES = [
  [3000, 2000],
  [2000, 3000],
  [3000, 3000],
] as const;

const ends = { bringToFront: "isAtFront", sendToBack: "isAtBack" } as const;

/** What shows less of itself may go out of sight by a rounding. */
const MIN_PIXELS = 30;
/** Of a photo or sticker of which a thin rim shows on two sides: in another format it may be covered wholly. */
const MIN_RIM_PIXELS = 200;

/** In parts of the page: pages of another shape move a little what stands on them. */
const MAX_SHIFT = 0.15;

/** What a customer sees, by paint: on which page, and where on it. */
type Sight = ReadonlyMap<number, Spot & { readonly page: number }>;

/** What a step may do to what was there before. */
interface Effect {
  /** What the customer has in hand, and may put in front of other things. */
  readonly inHand?: readonly PageElement[];
  /** What is in hand has come with this step, and so must show. */
  readonly adds?: boolean;
  readonly removes?: boolean;
  /** The customer asks for another arrangement. */
  readonly arranges?: boolean;
}

/** Numbers by which a step chooses among what is there. */
interface Choice {
  readonly which: number;
  readonly what: number;
  /** In percent of a page. */
  readonly x: number;
  readonly y: number;
}

async function see(pages: readonly Page[]): Promise<Sight> {
  const sight = new Map<number, Spot & { page: number }>();
  const paints = pages.flatMap((page) => page.getElements().map(getPaintOf));
  const looks = pages.map((page) =>
    page.getPageGroup().getStack().length > 0 ? look(page) : new Map<number, Spot>(),
  );
  for (const [index, spots] of (await Promise.all(looks)).entries()) {
    for (const [paint, spot] of spots) {
      if (!paints.includes(paint)) continue;
      const known = sight.get(paint);
      if (!known || known.pixels < spot.pixels) sight.set(paint, { ...spot, page: index });
    }
  }
  return sight;
}

/** An editor with a design, and the customer before it. */
class Desk {
  paints = 0;
  /** Those that the customer has sent back, brought forward or maximised: they may cover others, or be covered. */
  readonly ordered = new Set<string>();
  /** The pages of this step. */
  readonly touched = new Set<Page>();

  constructor(
    readonly driver: EditorDriver,
    readonly item: CompositionCartItem,
  ) {}

  get composition() {
    return this.driver.editor.getComposition()!;
  }

  get pages(): Page[] {
    return this.composition.getPages();
  }

  /** Customers work on a few pages of a book. */
  choosePage({ which }: Choice): Page {
    const page = this.pages[which % Math.min(5, this.pages.length)];
    this.show(page);
    return page;
  }

  chooseElement<Element extends PageElement = PageElement>(
    { which }: Choice,
    suits: (element: PageElement) => boolean = () => true,
  ): Element | undefined {
    const elements = this.composition.getPageElements().filter(suits) as Element[];
    const element = elements[which % elements.length];
    if (!element) return undefined;
    this.show(element.getPage());
    this.driver.select(element);
    return element;
  }

  show(page: Page): void {
    const { editor } = this.driver;
    const index = editor
      .getViews()
      .findIndex((view) => view instanceof View2D && view.getPages().includes(page));
    editor.setViewIndex(index);
    editor.setSelectedPage(page);
    this.driver.skipFades();
    this.touch(page);
  }

  /** A layout over the whole spread changes all its pages. */
  touch(page: Page): void {
    const pages = page.isMultipageLayouted() ? page.getPageGroup().getPages() : [page];
    for (const each of pages) this.touched.add(each);
  }

  createPhoto({ what }: Choice) {
    const paint = this.paints++;
    const [width, height] = SHAPES[(what + paint) % SHAPES.length];
    return createPaintedPhoto(paint, width, height, (paint * 7) % 10);
  }

  /** All that stands on the pages, from back to front. An empty place may be a new one. */
  getContent() {
    return getStored(this.composition).pageGroups.flatMap(({ pages }) =>
      pages.flatMap(({ elements }, page) =>
        [...(elements ?? [])]
          .sort((one, other) => (one.order ?? 0) - (other.order ?? 0))
          .map(({ order, id, ...element }) => ({ page, element })),
      ),
    );
  }

  /** What each page holds, from back to front. */
  read(): Map<Page, unknown> {
    return new Map(
      this.pages.map((page) => {
        const stored = page.getPageElements().map((each) => each.toJSON());
        const elements = stored.map(({ order, ...element }) => element);
        return [page, JSON.stringify({ ...page.toJSON(), elements })];
      }),
    );
  }

  see(): Promise<Sight> {
    return see(this.pages);
  }

  find(paint: number): PageElement | undefined {
    return this.composition.getPageElements().find((element) => getPaintOf(element) === paint);
  }
}

function getPaintOf(element: PageElement): number | undefined {
  let name = "";
  if (element instanceof PictureElement) name = element.getPicture()?.getId() ?? "";
  else if (element instanceof TextElement) name = element.getText();
  else if (element instanceof StickerElement) name = element.getSticker().getId();
  const digits = /\d+/.exec(name)?.[0];
  return digits === undefined ? undefined : Number(digits);
}

const isPhoto = (element: PageElement) => element instanceof PictureElement && !element.isEmpty();
const isText = (element: PageElement) => element instanceof TextElement;
const isSticker = (element: PageElement) => element instanceof StickerElement;

async function writeText(element: TextElement, paint: number, size?: number): Promise<void> {
  await element.setText(`T${paint}`);
  const document = element.getDocument()!.clone();
  document.setColor(getPaint(paint));
  if (size) document.setFontSize(size);
  await element.setDocument(document);
}

/** As many of them as the page takes. */
function addPhotos(desk: Desk, page: Page, count: number, choice: Choice): PictureElement[] {
  const elements: PictureElement[] = [];
  const takesMore = () =>
    page.isAllowed("add-pictures") || page.getEmptyPictureElements().length > 0;
  while (elements.length < count && takesMore())
    elements.push(page.addPicture(desk.createPhoto(choice)));
  return elements;
}

/** This many photos on each of the first pages, in places no layout would give them, and a text beside even numbers. */
async function fill(desk: Desk, photos: readonly number[]): Promise<void> {
  for (const [which, page] of desk.pages.slice(0, photos.length).entries()) {
    const choice = { which, what: which, x: 0, y: 0 };
    const elements = addPhotos(desk, page, photos[which], choice);
    const pictures = elements.map((element) => element.getPicture());
    for (const [index, element] of elements.entries()) element.setPicture(pictures.at(index - 1)!);
    if (photos[which] % 2 === 0) await writeText(page.addTextElement(), desk.paints++);
  }
  desk.driver.start();
}

/** All that customers do in the editors. A step for which there is nothing returns nothing. */
const edits: Record<
  string,
  (desk: Desk, choice: Choice) => Effect | undefined | Promise<Effect | undefined>
> = {
  "add photos": (desk, choice) => {
    const page = desk.choosePage(choice);
    return {
      adds: true,
      arranges: true,
      inHand: addPhotos(desk, page, 1 + (choice.what % 3), choice),
    };
  },
  "add a text": async (desk, choice) => {
    const page = desk.choosePage(choice);
    if (page.isRestricted("add-texts")) return undefined;
    const text = page.addTextElement();
    desk.driver.select(text);
    await writeText(text, desk.paints++);
    return { adds: true, arranges: true, inHand: [text] };
  },
  "add a sticker": (desk, choice) => {
    const page = desk.choosePage(choice);
    return { adds: true, inHand: [page.addStickerElement(createPaintedSticker(desk.paints++))] };
  },
  drag: (desk, choice) => {
    const element = desk.chooseElement(choice);
    if (!element) return undefined;
    const { driver } = desk;
    // The photo that it gets later may then be covered, or cover others.
    if (element.isEmpty()) desk.ordered.add(element.getId());
    const pages = driver.editor.getViewPages();
    const target = pages[choice.what % pages.length];
    const others = target.getElements().filter((other) => other !== element);
    // Every other time onto something, or little would ever be covered.
    const onto = others[choice.y % (2 * others.length)];
    const to =
      onto?.getAbsolutePosition() ??
      target
        .getPosition()
        .translate((target.getWidth() * choice.x) / 100, (target.getHeight() * choice.y) / 100);
    const corner = driver.page.getPosition();
    const from = element.getAbsolutePosition().sub(corner);
    const end = to.sub(corner);
    driver.drag([from.x, from.y], [end.x, end.y], { ctrlKey: choice.what % 3 === 0 });
    return { inHand: [element] };
  },
  resize: (desk, choice) => {
    const element = desk.chooseElement(choice);
    const corner = ["south-east", "north-west"][choice.what % 2];
    if (!element || !desk.driver.getHandles().has(corner)) return undefined;
    const handle = desk.driver.handle(corner);
    desk.driver.drag(handle, handle.translate(choice.x - 40, choice.y - 40));
    return { inHand: [element] };
  },
  turn: (desk, choice) => {
    const element = desk.chooseElement(choice);
    if (!element || !desk.driver.getHandles().has("rotate")) return undefined;
    const handle = desk.driver.handle("rotate");
    desk.driver.drag(handle, handle.translate(choice.x - 50, choice.y - 50));
    return { inHand: [element] };
  },
  "rest a finger": (desk, choice) => {
    const element = desk.chooseElement(choice);
    if (!element) return undefined;
    const { driver } = desk;
    const before = getStored(desk.composition);
    const { x, y } = element.getAbsolutePosition().sub(driver.page.getPosition());
    const place = driver.locate([x, y]);
    driver.down(place, { finger: 1 });
    driver.wait(1000).move(place.translate(1, 1), { finger: 1 }).up({ finger: 1 });
    expectSame(desk.composition, before, "a finger that rests");
    return {};
  },
  nudge: (desk, choice) => {
    const element = desk.chooseElement(choice);
    if (!element) return undefined;
    desk.driver.key(["ArrowLeft", "ArrowDown"][choice.what % 2], { shiftKey: true });
    return { inHand: [element] };
  },
  "press a button": (desk, choice) => {
    const element = desk.chooseElement(choice);
    if (!element) return undefined;
    const name = (["bringToFront", "sendToBack", "maximize"] as const)[choice.what % 3];
    const isReady = name === "maximize" ? element.isMaximizable() : !element[ends[name]]();
    if (!isReady) return undefined;
    desk.driver.editor.changeSelectedElements((selected) => selected[name]());
    desk.ordered.add(element.getId());
    return { inHand: [element] };
  },
  mirror: (desk, choice) => {
    const page = desk.choosePage(choice);
    const target = page.isMultipageLayouted() ? page.getPageGroup() : page;
    if (!target.canBeMirrored("horizontal")) return undefined;
    target.mirror("horizontal");
    // What showed in the bleed alone may not do so on the other side.
    return { arranges: true, inHand: target.getPageElements() };
  },
  "change a photo": (desk, choice) => {
    const element = desk.chooseElement<PictureElement>(choice, isPhoto);
    element?.setPicture(desk.createPhoto(choice));
    return element && { removes: true };
  },
  crop: (desk, choice) => {
    const element = desk.chooseElement<PictureElement>(choice, isPhoto);
    element?.setCropZoom(choice.x).setCropRotation(choice.what % 3 === 0 ? choice.y / 100 : 0);
    return element && {};
  },
  delete: (desk, choice) => {
    if (!desk.chooseElement(choice)) return undefined;
    desk.driver.key("Delete");
    return { removes: true, arranges: true };
  },
  "copy to another page": (desk, choice) => {
    if (!desk.chooseElement(choice, isPhoto)) return undefined;
    desk.driver.key("c", { ctrlKey: true });
    desk.choosePage({ ...choice, which: choice.what });
    if (!desk.driver.editor.pasteElements()) return undefined;
    const inHand = desk.driver.editor.getSelectedElements();
    for (const element of inHand as PictureElement[]) {
      element.setPicture(desk.createPhoto(choice));
      desk.ordered.add(element.getId());
    }
    return { arranges: true, inHand };
  },
  "choose a text's size": async (desk, choice) => {
    const text = desk.chooseElement<TextElement>(choice, isText);
    const paint = text && getPaintOf(text);
    if (paint === undefined) return undefined;
    await writeText(text!, paint, (text!.getPage().getHeight() * (6 + (choice.what % 9))) / 100);
    return { inHand: [text!] };
  },
  "choose a layout": (desk, choice) => {
    const page = desk.choosePage(choice);
    const suitable = page.getLayoutGroups().flatMap((group) => group.getSuitableLayouts(page));
    // The panel refuses the one that the page has.
    const layouts = suitable.filter((each) => each.getId() !== page.getLayoutId());
    const layout = layouts[choice.what % Math.min(20, layouts.length)];
    layout?.apply(page);
    // One with a single place leaves further texts where they are, perhaps under the one that it places.
    const texts = page.getTextElements();
    const isShort = layout?.countSlots() === 1 && texts.length > 1;
    return layout && { arranges: true, inHand: isShort ? texts : [] };
  },
  "choose a finished layout": (desk, choice) => {
    const page = desk.choosePage(choice);
    const isFull = page.getPictureElements().length > 2 || page.getTextElements().length > 1;
    if (isFull || page.getLayoutGroups().length === 0) return undefined;
    createFinishedLayout(desk.paints++).apply(page);
    return { arranges: true, removes: true };
  },
  "choose an option": async (desk, choice) => {
    const count = desk.pages.length;
    const option = await choose(desk, choice);
    // Fewer pages, or a cover without a design: that is told. A collage is an arrangement.
    return { removes: desk.pages.length < count, arranges: option === "motif" };
  },
  "try options": async (desk, choice) => {
    const { item } = desk;
    const options = item.getOptions();
    const before = desk.getContent();
    for (const next of [0, 1, 2]) {
      const option = await choose(desk, { ...choice, which: choice.which + next });
      if (!option) return undefined;
      // Pages that are gone are told.
      const isLossless = desk.getContent().length === before.length;
      // Those that the choice has ruled out have to be chosen again, too.
      for (const [id, value] of Object.entries(options)) await item.setOptionValue(id, value);
      if (!isLossless) return { removes: true };
      expect(item.getOptions(), `after ${option}`).toEqual(options);
      expect(desk.getContent(), `after trying ${option}`).toEqual(blur(before));
    }
    return {};
  },
  "go back and forth": (desk, { what }) => {
    const { history } = desk.driver;
    const before = getStored(desk.composition);
    let steps = 0;
    while (steps <= what % 5 && history.canUndo()) {
      history.undo();
      steps++;
    }
    while (steps-- > 0) history.redo();
    expectSame(desk.composition, before, "after undo and redo");
    return {};
  },
};

/** Returns the option. */
async function choose({ item }: Desk, { which, what }: Choice): Promise<string | undefined> {
  const options = item
    .getProduct()
    .getOptions()
    .filter((option) => item.getValidOptionValues(option).length > 1);
  const option = options[which % options.length];
  if (!option) return undefined;
  const present = item.getOptionValue(option);
  const values = item.getValidOptionValues(option).filter((value) => value !== present);
  await item.setOptionValue(option, values[what % Math.min(3, values.length)]);
  return option.getId();
}

function createFinishedLayout(paint: number): PageLayout {
  const sticker = createPaintedSticker(paint);
  const layout = new PageLayout({
    id: "finished",
    designed: true,
    background: null,
    designElements: new DesignElements([sticker], [], []),
    elements: [
      new PictureElementLayout({ x: 0.3, y: 0.4, width: 0.5, height: 0.6 }),
      new PictureElementLayout({ x: 0.8, y: 0.4, width: 0.3, height: 0.6 }),
      new TextElementLayout({ x: 0.5, y: 0.85, width: 0.8, height: 0.2, fontSize: 14 }),
      new StickerElementLayout({
        x: 0.6,
        y: 0.2,
        width: 0.2,
        height: 0.2,
        stickerId: sticker.getId(),
      }),
    ],
  });
  new PageLayoutGroup("finished", [layout]);
  return layout;
}

/** Compares page by page: telling what differs in a whole book takes minutes. */
function expectSame(composition: Composition, design: CompositionJSON, when: string): void {
  const split = ({ pageGroups, ...rest }: CompositionJSON) => [rest, ...pageGroups];
  const expected = split(design);
  const parts = split(getStored(composition));
  expect(parts.length, when).toBe(expected.length);
  const index = parts.findIndex((part, at) => !equals(part, expected[at]));
  if (index >= 0) expect(parts[index], when).toEqual(expected[index]);
}

function expectSameSight(after: Sight, before: Sight, when: string): void {
  for (const [paint, { page, x, y, pixels }] of before) {
    if (pixels < MIN_PIXELS) continue;
    const spot = after.get(paint);
    const places = [spot?.page, spot?.x, spot?.y];
    const expected = [page, expect.closeTo(x, 1), expect.closeTo(y, 1)];
    expect(places, `${paint} ${when}`).toEqual(expected);
  }
}

interface Letters {
  readonly size: number;
  /** Of their page, with and without its bleed. */
  readonly sides: readonly number[];
}

function findLetters(desk: Desk): Map<string, Letters> {
  const texts = desk.composition.getTextElements().filter((text) => !text.isEmpty());
  return new Map(
    texts.map((text) => {
      const page = text.getPage();
      const sides = [page, page.getNetBounds()].flatMap((area) => [
        area.getWidth(),
        area.getHeight(),
      ]);
      return [text.getId(), { size: text.getDocument()!.getSmallestFontSize(), sides }];
    }),
  );
}

/** Titles grow with their page, in whole millimetres. Since margins stay as they are, they may do so a little more. */
function getLargestSize({ size, sides }: Letters, present: Letters): number {
  const growth = Math.max(1, ...present.sides.map((side, index) => side / sides[index]));
  return 1.1 * growth * (size + 1);
}

/** Photos that have changed places: each is nearer to where the other was. */
function findSwapped(before: Sight, after: Sight, isAsked: (paint: number) => boolean): string[] {
  const distance = (a: Spot, b: Spot) => Math.hypot(a.x - b.x, a.y - b.y);
  const photos = [...before].filter(([paint]) => after.has(paint) && isAsked(paint));
  return photos.flatMap(([paint, spot], index) =>
    photos.slice(index + 1).flatMap(([other, otherSpot]) => {
      if (spot.page !== otherSpot.page) return [];
      const [now, otherNow] = [after.get(paint)!, after.get(other)!];
      const kept = distance(spot, now) + distance(otherSpot, otherNow);
      const swapped = distance(spot, otherNow) + distance(otherSpot, now);
      return swapped < kept - 0.2 ? [`${paint} and ${other}`] : [];
    }),
  );
}

/** What lies in front of it, by more than a millimetre. */
function findCovers(element: PageElement): PageElement[] {
  const stack = element.getPage().getSurface().getPageElements();
  const box = element.getAbsoluteRotatedRectangle().getBoundingBox();
  return stack.slice(stack.indexOf(element) + 1).filter((other) => {
    const overlap = other.getAbsoluteRotatedRectangle().getBoundingBox().getIntersection(box);
    return Math.min(overlap.getWidth(), overlap.getHeight()) > 1;
  });
}

function mayBeHidden(
  desk: Desk,
  { inHand = [], arranges }: Effect,
  element: PageElement,
  former?: Spot & { readonly page: number },
): boolean {
  if (former && !isText(element) && former.pixels < MIN_RIM_PIXELS) return true;
  const covers = findCovers(element);
  const isInHand = inHand.includes(element);
  // Dragged over the edge of its page, or in letters that are too small to be found.
  if (covers.length === 0) return isInHand || isText(element);
  // Whatever disappears lies below what the customer has in hand.
  if (covers.some((each) => inHand.includes(each))) return true;
  const page = element.getPage();
  // A page keeps its order, also when something is moved below another thing.
  if (!arranges) return isInHand && page === desk.pages[former?.page ?? -1];
  // Layouts stack what they place below the rest.
  return covers.some(
    (each) => isSticker(each) || desk.ordered.has(each.getId()) || each.getPage() !== page,
  );
}

/** Whatever else the customer does. */
function checkUntouched(desk: Desk, { inHand = [] }: Effect, before: Map<Page, unknown>): void {
  for (const page of desk.touched) desk.touch(page);
  for (const element of inHand) if (element.isInPage()) desk.touch(element.getPage());
  for (const [page, content] of desk.read()) {
    if (!desk.touched.has(page) && before.has(page))
      expect(content, "a page that wasn't touched").toBe(before.get(page));
  }
}

function check(
  desk: Desk,
  effect: Effect,
  before: Sight,
  after: Sight,
  letters: Map<string, Letters>,
) {
  const { inHand = [], adds = false, removes = false, arranges = false } = effect;
  const known = [...before].filter(([, { pixels }]) => pixels >= MIN_PIXELS);
  const expected = [...known.map(([paint]) => paint), ...(adds ? inHand.map(getPaintOf) : [])];
  for (const paint of expected) {
    if (paint === undefined || after.has(paint)) continue;
    const element = desk.find(paint);
    if (element) {
      const isExpected = mayBeHidden(desk, effect, element, before.get(paint));
      expect(isExpected, `${paint} is hidden`).toBe(true);
    } else {
      expect(removes, `${paint} is gone`).toBe(true);
    }
  }
  if (!arranges && inHand.length === 0) {
    const isPlacedPhoto = (paint: number) => isPhoto(desk.find(paint)!);
    expect(findSwapped(before, after, isPlacedPhoto), "photos that have changed places").toEqual(
      [],
    );
    const moved = known.filter(([paint, { page, x, y }]) => {
      const spot = after.get(paint);
      const isFar = spot?.page === page && Math.hypot(spot.x - x, spot.y - y) > MAX_SHIFT;
      const element = desk.find(paint)!;
      // A canvas of several panels fixes one photo over all of them.
      return isFar && !element.isLocked() && findCovers(element).length === 0;
    });
    expect(moved, "what has moved").toEqual([]);
    for (const [id, present] of findLetters(desk)) {
      const largest = getLargestSize(letters.get(id) ?? present, present);
      expect(present.size, "letters").toBeLessThan(largest);
    }
  }
}

/** What is sold is what was designed. */
function checkOptions({ driver, item, composition }: Desk): void {
  const options = item.getOptions();
  expect(driver.editor.getProject()!.getOptions(), "the design's options").toEqual(options);
  // Without layouts they may spread one photo over all panels. Further ones that can't be removed would hide it.
  for (const page of composition.getPages().filter((each) => each.getLayoutGroups().length === 0))
    expect(page.getElements().filter((each) => each.isLocked()).length, "fixed").toBeLessThan(2);
  const count = options.pagecount ?? options.itemCount;
  if (count === undefined) return;
  const pages = composition.getPages().filter((page) => !page.isCover());
  expect(pages.length, "pages").toBe(Number(count));
}

/** Some come more often: options lay out a whole design anew, and what is dragged or added covers other things. */
const names = [
  ...Object.keys(edits),
  ...["try options", "drag", "drag", "add photos"].flatMap((name) => [name, name]),
];
const step = fc.record({
  edit: fc.constantFrom(...names),
  which: fc.nat(99),
  what: fc.nat(99),
  x: fc.integer({ min: 5, max: 95 }),
  y: fc.integer({ min: 5, max: 95 }),
});

const history = fc.record({
  product: fc.nat(99),
  photos: fc.array(fc.nat(4), { minLength: 3, maxLength: 3 }),
  steps: fc.noBias(fc.array(step, { minLength: 1, maxLength: 15 })),
});
type History = typeof history extends fc.Arbitrary<infer Value> ? Value : never;

async function play(driver: EditorDriver, { product, photos, steps }: History): Promise<void> {
  const products = portfolio.getProductsByTag(ProductTag.TENZO_PRODUCT);
  const item = new CartItem(0, products[product % products.length]);
  driver.editor.setProject(await item.getProject());
  driver.history.setMergeThreshold(0);
  driver.history.setIgnoreGlue(true);
  const desk = new Desk(driver, item);
  await fill(desk, photos);
  const start = getStored(desk.composition);
  let before = await desk.see();
  for (const { edit, ...choice } of steps) {
    if (desk.paints > PAINT_COUNT - 5) break;
    const letters = findLetters(desk);
    const content = desk.read();
    desk.touched.clear();
    const effect = await edits[edit](desk, choice);
    driver.history.commit();
    if (!effect) continue;
    checkUntouched(desk, effect, content);
    const after = await desk.see();
    check(desk, effect, before, after, letters);
    checkOptions(desk);
    before = after;
  }

  const end = getStored(desk.composition);
  expectToReopen(desk.composition);
  expectSameSight(await see(Composition.fromJSON(end).getPages()), before, "reopened");
  while (driver.history.canUndo()) driver.history.undo();
  expectSame(desk.composition, start, "undone");
  checkOptions(desk);
  while (driver.history.canRedo()) driver.history.redo();
  expectSame(desk.composition, end, "redone");
  expectSameSight(await desk.see(), before, "redone");
}

it("whatever customers do to a design, what they made stays as they made it", async () => {
  const driver = EditorDriver.open();
  const random = vi.spyOn(Math, "random");
  onTestFinished(() => random.mockRestore());
  let playing: Promise<void> | undefined;
  const property = fc.asyncProperty(history, (one) => {
    random.mockImplementation(createSeededRandom(1));
    playing = play(driver, one);
    return playing;
  });
  await fc.assert(property, inject("histories"));
  // The time limit doesn't wait for the last one.
  await playing;
});
