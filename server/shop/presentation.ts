import { paths } from "../../src/qem/core/paths";
import type {
  PresentationImageRecord,
  PresentationModelRecord,
  PresentationNodeRecord,
  PresentationResourceRecord,
} from "../../src/qem/records/presentation";

export const presentationImage = (id: string): PresentationImageRecord => ({
  type: "IMAGE",
  id,
  global: true,
  url: `${paths.presentation.image(id)}?width=%WIDTH%&height=%HEIGHT%&scale=%SCALE%`,
  maxWidth: 2560,
  maxHeight: 2560,
});

/** The design lies over the middle of the drawing. */
export const presentationStencil = (id: string): PresentationResourceRecord => ({
  type: "STENCIL",
  global: true,
  backgroundUrl: paths.presentation.image(id),
  cutmaskUrl: null,
  overlayUrl: null,
  viewportSize: { width: 320, height: 220 },
  position: { x: 156, y: 106 },
  size: { width: 176, height: 124 },
  rotation: 0,
});

/** Lists take the image in several sizes; where there is no room for a choice, the plain one serves. */
function varImageModel(id: string): PresentationModelRecord {
  const image = presentationImage(id);
  const varImage: PresentationResourceRecord = {
    type: "VAR_IMAGE",
    global: true,
    smallUrl: `${image.url}&size=small`,
    mediumUrl: `${image.url}&size=medium`,
    largeUrl: null,
  };
  return { metaData: {}, rootNode: { resources: [{ c: varImage }, { c: image }], children: [] } };
}

/** How a product looks with an option's value, and then with those of others. */
type Look = readonly [option: string, value: string, image: string, further?: readonly Look[]];

const toNodes = (looks: readonly Look[]): PresentationNodeRecord[] =>
  looks.map(([productOptionName, productOptionValue, id, further = []]) => ({
    productOptionName,
    productOptionValue,
    resources: [{ c: { ...presentationImage(id), global: false } }],
    children: toNodes(further),
  }));

const model = (
  images: readonly string[],
  byOption: readonly Look[] = [],
  metaData: Readonly<Record<string, unknown>> = {},
): PresentationModelRecord => ({
  metaData,
  rootNode: {
    resources: images.map((id) => ({ c: presentationImage(id) })),
    children: toNodes(byOption),
  },
});

/** A product that looks different with each value of an option: no picture shows it whatever is chosen. */
function looks(type: string, option: string, values: readonly string[]): PresentationModelRecord {
  const { metaData, rootNode } = model(
    [],
    values.map((value) => [option, value, `${type}-${value}`]),
  );
  const plain = { ...presentationImage(type), global: false };
  return { metaData, rootNode: { ...rootNode, resources: [{ c: plain }] } };
}

const uprightPanels: Look = ["orientation", "portrait", "canvas-triptych-portrait"];

/** The models of product types that aren't shown by the one drawing of their name. */
const models: Readonly<Record<string, PresentationModelRecord>> = {
  teaser_startPage: model(["teaser"], [], { linkUrl: "#/shop/product/1017" }),
  book: model(["book", "book-cover"]),
  "prestige-book": model(
    ["prestige-book", "cover-designable"],
    [["cover", "linen", "cover-linen"]],
  ),
  canvas: model(["canvas"], [["zodurazerMultiPanel", "3x1", "canvas-triptych", [uprightPanels]]]),
  mug: looks("mug", "color", ["green", "red"]),
  tray: looks("tray", "finish", ["wood"]),
  prints: model(["prints"]),
  category_books: model(["book"]),
  category_canvas: model(["canvas"]),
  category_prints: model(["prints"]),
  category_cards: model(["cards"]),
  category_calendars: model(["calendar"]),
  category_gifts: varImageModel("mug"),
  category_posters: model(["poster"]),
};

export function presentationModel(
  type: string,
  productTypes: readonly string[],
): PresentationModelRecord | undefined {
  if (Object.hasOwn(models, type)) return models[type];
  return productTypes.includes(type) ? model([type]) : undefined;
}
