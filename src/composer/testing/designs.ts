import { expect } from "vitest";
import { loadFontMetrics } from "@/duvane/font/FontMetrics";
import { createTestFont } from "@/duvane/testing/font";
import { TextDocument } from "@/duvane/text/TextDocument";
import type { Picture } from "@/picture/Picture";
import { RemotePicture } from "@/picture/RemotePicture";
import { Thumbnails } from "@/picture/Thumbnails";
import { type Font, setDefaultFont } from "@/zirca/font/Font";
import { registerFontFamily } from "@/zirca/font/FontFamily";
import { round } from "@/zirca/math";
import { Insets } from "@/zirca/math/Insets";
import type { RectangleLike } from "@/zirca/math/RectangleLike";
import type { Signal } from "@/zirca/Signal";
import { createSeededRandom } from "@/zirca/testing/random";
import { TransactionManager } from "@/zirca/undo/TransactionManager";
import { BackgroundImage } from "../composition/background/BackgroundImage";
import {
  Composition,
  type CompositionJSON,
  type CompositionOptions,
} from "../composition/Composition";
import { Sticker } from "../composition/design/Sticker";
import { SlicedFrame } from "../composition/frame/SlicedFrame";
import { UniformFrame } from "../composition/frame/UniformFrame";
import { Page } from "../composition/Page";
import { PageGroup } from "../composition/PageGroup";
import { PictureElement } from "../composition/PictureElement";
import { TextElement } from "../composition/TextElement";

// Designs for tests, in millimetres. The pictures and the design content have sizes but no files.

/** The centre and size of an element. */
export type Box = readonly [x: number, y: number, width: number, height: number];

/** Rounded, so that it can be compared with what was worked out by hand. */
export function getBox(subject: RectangleLike): Box {
  const clean = (value: number) => round(value, 3) + 0;
  return [
    clean(subject.getX()),
    clean(subject.getY()),
    clean(subject.getWidth()),
    clean(subject.getHeight()),
  ];
}

// Products

/** A product of one page. Like a book, it records undo and draws the same random numbers every time. */
export function createSheet(
  width = 200,
  height = 100,
  { bleed = 0, ...options }: CompositionOptions & { readonly bleed?: number | Insets } = {},
): Page {
  const page = new Page(width, height, { bleedSize: bleed });
  open(new Composition("simple", options).addPageGroup(new PageGroup().addPage(page)));
  return page;
}

export interface BookOptions extends CompositionOptions {
  /** Of an inner page, bleed included. */
  readonly width?: number;
  readonly height?: number;
  /** On every edge but the gutter. */
  readonly bleed?: number;
  readonly spreads?: number;
  /** The first spread has only its right page, and the last only its left. */
  readonly singleEnds?: boolean;
}

/** By default a cover with a spine of 10 and three spreads, of pages 200 by 100 with a bleed of 3. */
export function createBook(options: BookOptions = {}): Composition {
  const { width = 200, height = 100, bleed = 3, spreads = 3, singleEnds = false } = options;
  const book = new Composition("book", { spineSize: 10, ...options });
  if (book.hasCoverSpread()) {
    const cover = new Page(2 * width + (book.getSpineSize() ?? 0), height, { bleedSize: bleed });
    book.addPageGroup(new PageGroup().addPage(cover));
  }
  for (let index = 0; index < spreads; index++) {
    const spread = new PageGroup(true);
    if (!singleEnds || index > 0) {
      spread.addPage(new Page(width, height, { bleedSize: new Insets(bleed, 0, bleed, bleed) }));
    }
    if (!singleEnds || index < spreads - 1) {
      const bleedSize = new Insets(bleed, bleed, bleed, 0);
      spread.addPage(new Page(width, height, { x: width, bleedSize }));
    }
    book.addPageGroup(spread);
  }
  return open(book);
}

function open(composition: Composition): Composition {
  const history = new TransactionManager();
  history.setMergeThreshold(0);
  composition.setTransactionManager(history);
  composition.setRandomizer(createSeededRandom(1));
  return composition;
}

// Elements

/** Without a picture, a placeholder. */
export function addPicture(
  page: Page,
  [x, y, width, height]: Box,
  picture: Picture | null = createPicture(),
): PictureElement {
  const element = new PictureElement({ x, y, width, height }).setPicture(picture);
  page.addElement(element);
  return element;
}

/** In size 10 and not sizing itself; needs `useTestFont`. */
export function addText(page: Page, [x, y, width, height]: Box, text = "Text"): TextElement {
  const element = new TextElement({ x, y, width, height }).setAutoSizeMode("none");
  const document = TextDocument.fromPlainText(text);
  document.setFontSize(10);
  element.internalSetDocument(document);
  page.addElement(element);
  return element;
}

let testFont: Font | undefined;

/** Makes a font the default in which every character is a square of the font size. */
export async function useTestFont(): Promise<Font> {
  if (testFont === undefined) {
    testFont = createTestFont("Design");
    registerFontFamily(testFont.getFamily());
  }
  setDefaultFont(testFont);
  await loadFontMetrics(testFont);
  return testFont;
}

// Pictures and design content

const HOST = "https://content.invalid";

let pictureCount = 0;

/** The size is in pixels. */
export function createPicture(
  width = 4000,
  height = 3000,
  id = `picture-${++pictureCount}`,
): RemotePicture {
  const url = `${HOST}/${id}.jpg`;
  const thumbnails = new Thumbnails([{ size: 256, url }]);
  return new RemotePicture(id, id, url, width, height, 1000, new Date(0), "image/jpeg", thumbnails);
}

function describeFile(name: string) {
  return {
    fileName: `${name}.png`,
    mimeType: "image/png",
    url: `${HOST}/${name}.png`,
    previewUrl: `${HOST}/SIZE/${name}.png`,
  };
}

function describeImage(id: string, type: string, width: number, height: number) {
  return { id, type, locales: [], ...describeFile(id), originalSize: { width, height } };
}

export function createSticker(aspectRatio = 2, id = "sticker"): Sticker {
  return Sticker.fromJSON(describeImage(id, "Sticker", 100 * aspectRatio, 100));
}

export function createBackgroundImage(id = "paper"): BackgroundImage {
  return BackgroundImage.fromJSON(describeImage(id, "Background", 3000, 2000));
}

/** At least a fifth of the page's shorter side, with a border of an eighth of that. */
export function createSlicedFrame(id = "sliced"): SlicedFrame {
  return SlicedFrame.fromJSON({
    id,
    type: "SlicedFrame",
    locales: [],
    originalSize: { width: 400, height: 400 },
    padding: 50,
    slice: 100,
    overlay: describeFile(id),
  });
}

/** Allows only the shape 3 by 2. */
export function createUniformFrame(id = "uniform"): UniformFrame {
  const originalSize = { width: 300, height: 200 };
  return UniformFrame.fromJSON({
    id,
    type: "UniformFrame",
    locales: [],
    uniformFrameResources: [{ originalSize, padding: 10, mask: describeFile(id) }],
    allowAutoRotation: false,
    allowDistortion: false,
    distortionLimit: 0,
  });
}

// Checks

/** The design as it would be stored, without the time of its last change. */
export function getStored(composition: Composition): CompositionJSON {
  return JSON.parse(JSON.stringify({ ...composition.toJSON(), lastModified: 0 }));
}

/** To compare with, where the last digits may differ: angles pass through degrees, and frames fit their elements again. */
export function blur<Stored>(design: Stored): Stored {
  return JSON.parse(JSON.stringify(design), (_, value) =>
    typeof value === "number" ? expect.closeTo(value, 6) : value,
  );
}

export function expectToReopen(composition: Composition): void {
  const stored = getStored(composition);
  expect(getStored(Composition.fromJSON(stored))).toEqual(blur(stored));
}

/**
 * Makes the edit as one undo step, and checks that it changes the design, that undo and redo give
 * exactly the designs before and after, and that the result opens again as it is. The design is left
 * edited, and the edit's result is returned.
 */
export function edit<Result>(
  subject: Composition | { getComposition(): Composition },
  operation: () => Result,
): Result {
  const composition = subject instanceof Composition ? subject : subject.getComposition();
  const history = composition.getTransactionManager()!;
  history.commit();
  const before = getStored(composition);
  const result = operation();
  history.commit();
  const after = getStored(composition);
  expect(after, "the edit changes the design").not.toEqual(before);

  history.undo();
  expect(getStored(composition), "after undo").toEqual(before);
  history.redo();
  expect(getStored(composition), "after redo").toEqual(after);
  expectToReopen(composition);
  return result;
}

/** Collects what a signal emits from now on. */
export function listen<Value>(signal: Signal<Value>): Value[] {
  const values: Value[] = [];
  signal.connect((value) => void values.push(value));
  return values;
}
