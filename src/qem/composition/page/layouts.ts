import { Layout } from "../../arranging/smartpage/layout";
import { describePictures } from "../../arranging/smartpage/picture-descriptor";
import { SmartPage } from "../../arranging/smartpage/smart-page";
import { type Element, ElementType } from "../elements/element";
import type { PictureElement } from "../elements/picture-element";
import { SvgImageElement } from "../elements/svg-image-element";
import { getPageLayouter } from "../layouter";
import type { TextElement } from "../text/text-element";
import { findCompanions, takeAlong } from "./companions";
import { createFitElement, createScaleElement } from "./fit";
import type { Layer } from "./layer";
import type { Page } from "./page";

type Picture = nuvel.io.Picture;
type PageLayout = qem.resources.PageLayout;

/** Which frame suits which picture, as pairs of the picture's index and the frame. */
function matchPictures(
  page: Page,
  pictures: readonly Picture[],
  frames: readonly PictureElement[],
): [number, PictureElement][] {
  if (pictures.length === 0 || frames.length === 0) return [];
  const resolution = page.getComposition()?.getCartItem()?.getProductResolution() ?? 0;
  const layout = Layout.fromSizes(frames.map((frame) => frame.getSize()));
  const mapping = new SmartPage(resolution, [layout]).map(
    layout.getId(),
    describePictures(pictures),
  );
  return mapping.getPictureIds().map((id) => [id, frames[mapping.getPicturePlaceholderLink(id)]]);
}

const getPictures = (elements: readonly PictureElement[]) =>
  elements.flatMap((element) => element.getPicture() ?? []);

export function applyLayout(page: Page, layout: PageLayout): void {
  const provided = page.getProvidedElements();
  const stickers = page.getElementsByType(ElementType.CLIPART).filter((each) => each.isOwn());
  const texts = page
    .getTextElements()
    .filter((text) => !text.isEmpty() && !text.isProvided())
    .map((text) => ({ text, isOnSpine: text.isSpineText() }));
  const isKept = page.allowsElementType(ElementType.PICTURE);
  // A provided picture comes back with its element, and must not fill a frame of the layout as well.
  const filled = page
    .getPictureElements()
    .filter((element) => !element.isEmpty() && !(isKept && element.isProvided()));
  // What lies on the only photo belongs to the page.
  const companions: ReturnType<typeof findCompanions> =
    filled.length > 1 ? findCompanions(page) : new Map();

  // Layouts are cached and serve many pages.
  page.setLayers(layout.clone().getLayers(), layout);
  // One of the customer's own was arranged by hand.
  const placer = layout.isCustom() ? null : layout.getUri();
  for (const element of page.getElements()) {
    element.setOwn(false);
    element.setPlacer(placer);
  }
  const background = layout.getBackground();
  if (background) page.setBackground(background);
  const frames = new Map<PictureElement, PictureElement>();
  for (const [i, frame] of matchPictures(page, getPictures(filled), page.getPictureElements())) {
    frame.copyContent(filled[i]);
    frames.set(filled[i], frame);
  }

  fitToBook(page, layout, page.getElements());

  for (const element of provided) {
    if (page.allowsElementType(element.getType())) {
      page.addElement(element.clone());
    } else if (element.getType() === ElementType.PICTURE) {
      for (const frame of page.getPictureElements()) {
        if (nuvel.equals(frame.getPosition(), element.getPosition())) {
          if (frame.getSize().equals(element.getSize())) frame.markAsProvided();
        }
      }
    }
  }
  for (const element of [...placeTexts(page, texts, companions), ...stickers]) {
    if (!page.allowsElementType(element.getType())) continue;
    takeAlong(page.addElement(element.clone()), companions.get(element), frames);
  }
  page.getComposition()?.triggerPicturesChanged();
  page.change();
}

/** Layouts aren't made for the book's own size, nor for the thickness of its spine. */
function fitToBook(page: Page, layout: PageLayout, elements: readonly Element[]): void {
  const [size, layoutSize] = [page.getSize(), layout.getSize()];
  const spine = page.getComposition()?.getSpineSize();
  if (!spine || layoutSize.equals(size)) return;
  const layoutSpine = layoutSize.getWidth() - size.getWidth() + spine;
  const fitElement = page.isCover()
    ? createFitElement(size, spine, layoutSize, layoutSpine)
    : createScaleElement(size, layoutSize);
  elements.forEach(fitElement);
}

/**
 * The customer's texts take the look of those that came with the layout. What the page said by itself, such as a greeting,
 * the layout goes on saying: no added text takes that place. Returns the texts that stay as they were: those for which the
 * layout has none, and the names on photos.
 */
function placeTexts(
  page: Page,
  texts: readonly { readonly text: TextElement; readonly isOnSpine: boolean }[],
  companions: ReadonlyMap<Element, PictureElement>,
): TextElement[] {
  const free = page.getTextElements().filter((each) => !each.isProvided() && !each.isOwn());
  const take = (isOnSpine: boolean, suits: (each: TextElement) => boolean = () => true) => {
    const i = free.findIndex((each) => each.isSpineText() === isOnSpine && suits(each));
    return i < 0 ? undefined : free.splice(i, 1)[0];
  };
  for (const { text, isOnSpine } of texts) {
    if (!text.isOwn()) take(isOnSpine, (each) => !each.isEmpty());
  }
  const own = texts.filter(({ text }) => text.isOwn());
  const takesTexts = page.allowsElementType(ElementType.TEXT);
  const [names, others] = [true, false].map((isName) =>
    own.filter(({ text }) => (takesTexts && companions.has(text)) === isName),
  );
  const homeless = others.filter(({ text, isOnSpine }) => {
    const counterpart = take(isOnSpine);
    counterpart?.setText(text.getText());
    counterpart?.setOwn(true);
    return !counterpart;
  });
  // One of the names may be the greeting, moved onto a photo: the layout doesn't say it again.
  for (const { isOnSpine } of names) take(isOnSpine, (each) => !each.isEmpty())?.setText("");
  return [...homeless, ...names].map(({ text }) => text);
}

/**
 * Puts new photos into the places of a layout, together with those on the page, which look as before. Of the layout nothing
 * else is taken. Returns the frames of the new ones.
 */
export function takePlaces(
  page: Page,
  layout: PageLayout,
  pictures: readonly Picture[],
): PictureElement[] {
  const former = page.getPictureElements().filter((frame) => !frame.isProvided());
  const places = layout
    .getElementsByType(ElementType.PICTURE)
    .filter((place) => !place.isProvided())
    .map((place) => place.clone());
  fitToBook(page, layout, places);
  for (const place of places) place.setPlacer(layout.getUri());
  const [lowest] = former;
  if (lowest && former.every((frame) => places.filter((place) => isAt(frame, place)).length === 1))
    return replaceDeleted(page, former, places, pictures);

  const companions = findCompanions(page);
  const layer = lowest?.getLayer() ?? page.getLayerForType(ElementType.PICTURE);
  const index = lowest?.getIndex() ?? 0;
  for (const frame of former) frame.remove();
  // An emptied page gets the theme's frames back if it still has the theme's layout or background.
  const isThemed = page.getUsedLayout() || page.getBackground()?.equals(layout.getBackground());
  const model = lowest ?? (isThemed ? places[0] : null);
  const effect = model?.getDecoEffectGroupId() ?? null;
  for (const frame of places.toReversed()) {
    layer?.insertElement(frame, index);
    frame.setDecoEffectGroupId(effect);
  }
  const photos = former.filter((frame) => !frame.isEmpty());
  const placed = placePictures(page, [...getPictures(photos), ...pictures]);
  const kept = placed.filter(([i]) => i < photos.length);
  const frames = new Map(kept.map(([i, frame]) => [photos[i], frame]));
  for (const photo of photos) {
    frames.get(photo)?.copyContent(photo);
    frames.get(photo)?.setDecoEffectGroupId(photo.getDecoEffectGroupId());
  }
  for (const frame of page.getPictureElements()) frame.correctSize();
  for (const element of page.getElements()) takeAlong(element, companions.get(element), frames);
  return placed.flatMap(([i, frame]) => (i < photos.length ? [] : frame));
}

const isAt = (frame: PictureElement, place: PictureElement) =>
  frame.getPlacer() === place.getPlacer() && frame.getPosition().equals(place.getPosition());

/** On a page that has these places already: new photos get those of deleted ones, and the others stay where they are. */
function replaceDeleted(
  page: Page,
  former: readonly PictureElement[],
  places: readonly PictureElement[],
  pictures: readonly Picture[],
): PictureElement[] {
  const [lowest] = former;
  let [layer, index] = [lowest.getLayer()!, lowest.getIndex()];
  for (const place of places) {
    const frame = former.find((each) => isAt(each, place));
    if (frame) {
      [layer, index] = [frame.getLayer()!, frame.getIndex()];
    } else {
      place.setDecoEffectGroupId(lowest.getDecoEffectGroupId());
      layer.insertElement(place, index);
    }
    index++;
  }
  const filled = placePictures(page, pictures).map(([, frame]) => frame);
  for (const frame of filled) frame.correctSize();
  for (const place of places) if (place.isEmpty()) place.remove();
  return filled;
}

/** Fills empty frames first, then adds frames where the page allows. Returns pairs of picture index and frame. */
export function placePictures(
  page: Page,
  pictures: readonly Picture[],
): [number, PictureElement][] {
  const count = getPictures(page.getPictureElements()).length + pictures.length;
  const placed = matchPictures(page, pictures, page.getEmptyPictureElements());
  for (const [i, frame] of placed) frame.setPicture(pictures[i]);
  if (page.isAddPictureAllowed()) {
    pictures.forEach((picture, i) => {
      if (placed.some(([other]) => pictures[other] === picture)) return;
      const frame = page.addPictureOf(count, picture);
      frame.setPlacer("editor");
      placed.push([i, frame]);
    });
  }
  getPageLayouter(page)?.layout(page);
  return placed;
}

export function fillPage(page: Page, source: Page, takeOver: boolean): void {
  const spine = page.getComposition()?.getSpineSize();
  const sourceSpine = source.getComposition()?.getSpineSize();
  const fitElement =
    page.isCover() && spine && sourceSpine
      ? createFitElement(page.getSize(), spine, source.getSize(), sourceSpine)
      : createScaleElement(page.getSize(), source.getSize());

  if (takeOver && page.countLayers() === source.countLayers()) {
    page.getPermissions().set(source.getPermissions());
    page.getLayers().forEach((layer, i) => {
      layer.setPermissions(source.getLayers()[i].getPermissions().clone());
    });
  }
  // The frames that the page came with would lie under the copies.
  page.clear();
  if (page.isSetBackgroundAllowed()) page.setBackground(source.getBackground());

  // The page has kept its drawings, and like pages have the same ones: they must not pile up.
  const drawings = new Set(page.getElements().map(locationOf));
  const homeless: PictureElement[] = [];
  for (const element of source.getElements()) {
    const type = element.getType();
    if (type === ElementType.SVG && drawings.has(locationOf(element))) continue;
    if (!element.isProvided() && page.allowsElementType(type)) {
      const copy = element.clone();
      fitElement(copy);
      page.addElement(copy);
      if (element.isMaximized()) copy.maximize();
      else copy.correctSize();
    } else if (type === ElementType.PICTURE && !element.isEmpty()) {
      homeless.push(element as PictureElement);
    }
  }
  if (homeless.length === 0) return;
  for (const [i, frame] of placePictures(page, getPictures(homeless))) {
    frame.copyContent(homeless[i]);
  }
}

const locationOf = (element: Element) =>
  element instanceof SvgImageElement ? element.getLocation() : null;

export function convertToLayout(page: Page, uri: string, keepTexts: boolean): PageLayout {
  const layers = page.getLayers().map((layer) => layer.clone());
  for (const layer of layers) {
    for (const element of layer.getElementsByType(ElementType.PICTURE)) element.setPicture(null);
    for (const element of layer.getElementsByType(ElementType.SVG)) element.remove();
    for (const element of layer.getElementsByType(ElementType.TEXT)) {
      element.adoptFormatting();
      if (!keepTexts) element.clear();
    }
  }
  const tags = [page.isCover() ? "cover" : "inner"];
  const { PageLayout } = qem.resources;
  return new PageLayout(uri, tags, page.getOriginalSize(), layers, page.getBackground());
}

/** Brings frames into a shape for which their effect is drawn, once that is known. */
export async function fixPictureElementSizes(
  layers: readonly Layer[],
  layout?: PageLayout | null,
): Promise<void> {
  const elements = layers.flatMap((layer) => layer.getElementsByType(ElementType.PICTURE));
  const ids = elements.flatMap((element) => element.getDecoEffectGroupId() ?? []);
  // A group that fails to load shows as an error on its element.
  await Promise.allSettled(ids.map((id) => qem.resources.resources.loadDecoEffectGroup(id)));
  const resized = elements.filter((element) => {
    const size = element.getSize();
    if (element.isActiveDecoEffectLoaded()) element.correctSize();
    return !size.equals(element.getSize());
  });
  if (resized.length > 0) {
    const uri = layout?.getUri() ?? "unknown";
    console.warn(`Resized ${resized.length} picture elements in layout ${uri}`);
  }
}
