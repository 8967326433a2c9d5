import { beforeAll, expect, it } from "vitest";
import { SepiaFilter } from "@/picture/filters/kinds";
import { RotatedRectangle } from "@/zirca/math/RotatedRectangle";
import { createSeededRandom } from "@/zirca/testing/random";
import { DoublePageLayoutProvider } from "../layoutProviders/DoublePageLayoutProvider";
import { SinglePageLayoutProvider } from "../layoutProviders/SinglePageLayoutProvider";
import {
  type BookOptions,
  createBook,
  createPicture,
  createSlicedFrame,
  createSticker,
  createUniformFrame,
  expectToReopen,
  getStored,
  useTestFont,
} from "../testing/designs";
import { ColorBackground } from "./background/ColorBackground";
import type { Composition } from "./Composition";
import type { PageElement } from "./PageElement";
import type { PictureElement } from "./PictureElement";
import type { TextElement } from "./TextElement";

beforeAll(useTestFont);

const pageLayoutProviders = [new SinglePageLayoutProvider(), new DoublePageLayoutProvider()];

/** Everything that a customer can do to a book, with arguments drawn from `random`. */
function listEdits(book: Composition, options: BookOptions, random: () => number) {
  const between = (min: number, max: number) => min + random() * (max - min);
  const pick = <Item>(items: readonly Item[]): Item => items[Math.floor(random() * items.length)];
  const shuffle = <Item>(items: readonly Item[]): Item[] =>
    items
      .map((item) => ({ item, key: random() }))
      .sort((a, b) => a.key - b.key)
      .map(({ item }) => item);
  const on =
    <Subject>(list: () => readonly Subject[]) =>
    (change: (subject: Subject) => unknown) =>
    () =>
      list().length > 0 && change(pick(list()));

  const photos = [createPicture(), createPicture(2000, 3000), createPicture(900, 900)];
  const frames = [null, createSlicedFrame(), createUniformFrame()];
  const innerPages = () => book.getPages().filter((one) => !one.isCover());
  const innerSpreads = () => book.getPageGroups().filter((one) => one.getNumPages() === 2);
  const orientation = () => pick(["horizontal", "vertical"] as const);
  const color = () => pick([null, new ColorBackground(pick(["red", "blue"]))]);
  // The editor gives a framed picture only sizes that its frame allows.
  const resize = (one: PageElement, change: () => unknown) => {
    change();
    one.correctSize();
  };

  const page = on(() => book.getPages());
  const innerPage = on(innerPages);
  const spread = on(innerSpreads);
  const element = on<PageElement>(() => book.getPageElements());
  const picture = on<PictureElement>(() => book.getPictureElements());
  const photo = on(() => book.getPictureElements().filter((one) => !one.isEmpty()));
  const text = on<TextElement>(() => book.getTextElements());

  return [
    page((one) => one.addPicture(pick(photos).clone())),
    page((one) => one.addPictures([pick(photos), pick(photos)])),
    page((one) => one.addPictureElement()),
    page((one) => one.addTextElement()),
    page((one) => one.addStickerElement(createSticker())),
    page((one) => one.setBackground(color())),
    page((one) => one.setRestrictions(pick([[], ["add-texts"]]))),
    page((one) => one.autoLayout(false, true)),
    page((one) => one.setAutoLayouting(random() < 0.7)),
    page((one) => one.setLayoutGroup(pick([null, ...one.getLayoutGroups()]))),
    page((one) => one.mirror(orientation())),
    page((one) => one.canBeMirrored(orientation())),
    page((one) => one.clone()),
    innerPage((one) => one.clear()),
    innerPage((one) => one.remove(true)),
    innerPage((one) => book.insertEmptyPage(one)),
    innerPage((one) => book.movePage(one, pick(innerPages()))),
    innerPage((one) => pick(innerPages()).createLayout({ designed: true }).apply(one)),
    spread((one) => one.mirror(orientation())),
    spread((one) => one.setBackground(color())),
    spread((one) => one.remove(true)),
    element((one) => one.remove()),
    element((one) => one.setPosition(between(0, 200), between(0, 100))),
    element((one) => one.setX(between(-100, 300)).manuallyEdited().correctPage()),
    element((one) => one.setRotation(between(-7, 7))),
    element((one) => resize(one, () => one.setSize(between(30, 150), between(30, 90)))),
    element((one) =>
      resize(one, () =>
        one.setRotatedRectangle(new RotatedRectangle(between(0, 200), 50, 60, 40, between(0, 6))),
      ),
    ),
    element((one) => resize(one, () => (random() < 0.5 ? one.maximize() : one.unmaximize()))),
    element((one) => (random() < 0.5 ? one.bringToFront() : one.sendToBack())),
    element((one) => one.setRestrictions(pick([[], ["change-order"], ["resize", "move"]]))),
    picture((one) => one.setPicture(pick([null, ...photos]))),
    picture((one) => one.setFrame(pick(frames))),
    photo((one) => one.setCropZoom(between(0, 100))),
    photo((one) => one.setCropRotation(between(0, 6))),
    photo((one) => one.getEditablePicture()!.getFilters().add(new SepiaFilter())),
    text((one) => one.setText(pick(["", "Hi", "A rather long line", "Unbreakableword\nand more"]))),
    text((one) => one.setAutoSizeMode(pick(["none", "resize-element", "scale-font"] as const))),
    text((one) => one.setVerticalAlignment(pick(["top", "middle", "bottom"] as const))),
    text((one) => one.getDocument()?.setFontSize(between(3, 20))),
    () => book.addSpineText(),
    () => book.reapplyAutoLayout(),
    () => book.replacePages([book.getPage(0), ...shuffle(innerPages())]),
    () => book.rearrangePages([book.getPage(0), ...shuffle(innerPages()).slice(2)], 1),
    () => {
      const moved = shuffle(innerSpreads()).slice(1);
      const [cover, first, ...rest] = book.getPageGroups();
      const order = options.singleEnds ? [first, ...moved, rest.at(-1)!] : moved;
      book.rearrangePageGroups([cover, ...order], options.singleEnds ? 1 : 0);
    },
    () => {
      const before = getStored(book);
      const converted = createBook({ ...options, width: 150, height: 150, spineSize: 14 });
      converted.convertTo(book);
      converted.reapplyAutoLayout();
      expectToReopen(converted);
      expect(getStored(book), "the source of a conversion").toEqual(before);
    },
  ];
}

const describePlaces = (book: Composition) =>
  book.getPages().map((page) => `${page.getBounds()} ${page.getBleedSize()} ${page.isMerged()}`);

it.each(Array.from({ length: 12 }, (_, seed) => seed))(
  "every step of a random run of edits is undone and redone exactly (seed %i)",
  (seed) => {
    const options = { pageLayoutProviders, merged: seed % 2 === 0, singleEnds: seed % 3 === 0 };
    const book = createBook({ ...options, spreads: 4 });
    const random = createSeededRandom(seed);
    const edits = listEdits(book, options, random);
    const history = book.getTransactionManager()!;
    const places = describePlaces(book);

    const states = [getStored(book)];
    while (states.length <= 40) {
      // Several edits in one step, so that their records merge.
      for (let count = 0; count < 5; count++) edits[Math.floor(random() * edits.length)]();
      if (history.isCommitted()) continue;
      history.commit();
      states.push(getStored(book));
    }
    expect(describePlaces(book)).toEqual(places);
    expectToReopen(book);

    for (const state of states.slice(0, -1).reverse()) {
      history.undo();
      expect(getStored(book)).toEqual(state);
    }
    expect(history.canUndo()).toBe(false);
    for (const state of states.slice(1)) {
      history.redo();
      expect(getStored(book)).toEqual(state);
    }
  },
);
