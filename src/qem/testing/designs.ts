import "./late";
import { createJpeg } from "@/nuvel/io/testing/jpeg";

// Real designs of the older model, for tests. All but `createDesign` and `createPicture` need `useShop`.

const { ClipartElement, Composition, Layer, Page, PictureElement, TextElement, View, ViewPage } =
  qem.composition;

/** The sample shop's older products. */
export const ProductId = {
  COLLAGE: 1006,
  CALENDAR: 1007,
  BOOK: 1008,
  GRID: 1010,
  CARD: 1011,
  BOOKLET: 1033,
};

for (const name of ["Roboto", "Playfair Display"]) nuvel.fontRegistry.registerWebFont(name);
nuvel.fontRegistry.setDefaultFontName("Roboto");

/** Centre and size. */
export type Box = readonly [x: number, y: number, width: number, height: number];

const toPlace = ([x, y, width, height]: Box) => ({
  position: new nuvel.Point(x, y),
  size: new nuvel.Dimension(width, height),
});

export function createFrame(box: Box, picture: nuvel.io.Picture | null = null) {
  const element = new PictureElement(toPlace(box));
  element.setPicture(picture);
  return element;
}

export function createText(box: Box, text: string, textImageClass?: string) {
  return new TextElement({
    ...toPlace(box),
    text: TextElement.createHTML({ text }),
    textImageClass,
  });
}

export function createSticker(box: Box, name: string) {
  return new ClipartElement({ ...toPlace(box), clipartUri: `qem:/resources/SMP/cliparts/${name}` });
}

export function createPage(width: number, height: number, ...elements: qem.composition.Element[]) {
  const page = new Page(nuvel.UUID.randomUUID(), new nuvel.Dimension(width, height));
  page.setLayers([new Layer(undefined, elements)]);
  return page;
}

/** Each list of pages is a view, in which they lie side by side. */
export function composeViews(...views: readonly qem.composition.Page[][]) {
  const createView = (pages: readonly qem.composition.Page[], index: number) => {
    const { width, height } = pages[0].getSize().toObject();
    const places = pages.map(
      (page, i) => new ViewPage(page.getId(), new nuvel.Point(i * width, 0)),
    );
    return new View(`view-${index}`, new nuvel.Dimension(width * pages.length, height), "", places);
  };
  return new Composition("design", views.map(createView), [...new Set(views.flat())]);
}

/** One page, which each picture fills. */
export function createDesign(
  pictures: readonly nuvel.io.Picture[],
  size = new nuvel.Dimension(100, 100),
) {
  const { width, height } = size.toObject();
  const frames = pictures.map((each) => createFrame([width / 2, height / 2, width, height], each));
  return composeViews([createPage(width, height, ...frames)]);
}

/** A picture that is never drawn, or whose name is its URL. */
export function createPicture(
  name: string,
  width = 3000,
  height = 2000,
  { time = 0, orientation = 1 } = {},
) {
  const picture = new nuvel.io.URLPicture(name, new nuvel.Dimension(width, height));
  return Object.assign(picture, { getLastModified: () => time, getOrientation: () => orientation });
}

/** A photo of the device, which an order uploads. */
export async function pickPhoto(name = "beach.jpg"): Promise<nuvel.io.Picture> {
  const { fileSystem } = qem.io;
  await new Promise<void>((resolve, reject) => fileSystem.init(resolve, reject));
  const jpeg = await createJpeg(300, 200, (context) => context.strokeRect(20, 20, 200, 100));
  return fileSystem.createPicture(new File([jpeg], name, { type: "image/jpeg" }));
}

/** A cart item of the sample shop with its new composition. */
export async function createItem(productId: number, options: Record<string, string> = {}) {
  const product = await qem.portfolio.portfolio.loadProduct(productId);
  const item = new qem.cart.CompositionCartItem(0, product);
  item.setOptions(options);
  return { item, composition: await item.createComposition() };
}
