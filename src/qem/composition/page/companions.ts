import { type Element, ElementType } from "../elements/element";
import type { PictureElement } from "../elements/picture-element";
import { LINE_HEIGHT, TextElement } from "../text/text-element";
import type { Page } from "./page";

const { NORTH_WEST, NORTH, NORTH_EAST } = nuvel.Direction;
const FIRST_LINE = { START: NORTH_WEST, MIDDLE: NORTH, END: NORTH_EAST };

/** A text's box reaches far beyond its words: these take about half of the font's size a letter. */
export function getVisibleBox(element: Element): nuvel.graphics.Box2 {
  const box = element.getBox();
  if (!(element instanceof TextElement)) return box;
  const { alignment, fontSize } = element.getFormatting();
  const widths = element
    .getText()
    .split("\n")
    .map((line) => (line.length * fontSize) / 2);
  const width = Math.min(Math.max(...widths), box.width);
  // Those that are wider than the box are wrapped.
  const lines = widths.reduce((sum, each) => sum + (Math.ceil(each / box.width) || 1), 0);
  return box.resizeTo(width, lines * fontSize * LINE_HEIGHT, FIRST_LINE[alignment]);
}

/** Whether a point of the page is on what is seen of the element. Words may be wider than they were guessed. */
export function isSeenAt(element: Element, x: number, y: number): boolean {
  return element.contains(x, y) && getVisibleBox(element).scale(1.3).contains(x, y);
}

/** The first of these photos on which the element lies. */
function findPhotoUnder(
  element: Element,
  photos: readonly PictureElement[],
): PictureElement | undefined {
  const { x, y, width, height } = getVisibleBox(element);
  // That of words is but a guess.
  const leastWidth = 0.8 * width;
  // Stickers often lie across a side's edge. Words that do are a title.
  const isText = element instanceof TextElement;
  const reach = isText ? leastWidth / 2 : 0;
  const findAt = (y: number) =>
    photos.find((photo) => photo.contains(x - reach, y) && photo.contains(x + reach, y));
  // Names often hang from the lower edge of their photo.
  const photo = findAt(y) ?? (isText ? findAt(y - 0.6 * height) : undefined);
  return photo && leastWidth <= photo.getWidth() ? photo : undefined;
}

const getOwnTexts = (page: Page) =>
  page.getTextElements().filter((each) => each.isOwn() && !each.isSpineText());

/**
 * The names and stickers that go along with the customer's photos, each with its photo. What the customer hasn't put there
 * stays, and so do a month's birthdays and titles: the only text, one on the spine, and what is wider than its photo.
 */
export function findCompanions(page: Page): ReadonlyMap<Element, PictureElement> {
  const companions = page.isMonth() ? new Map<Element, PictureElement>() : findOnPhotos(page);
  const [text, ...others] = getOwnTexts(page);
  if (others.length === 0) companions.delete(text);
  for (const [element] of companions) if (element.getPlacer() !== null) companions.delete(element);
  return companions;
}

/** The customer's texts and stickers that lie on photos, each with its photo. */
export function findOnPhotos(page: Page): Map<Element, PictureElement> {
  const companions = new Map<Element, PictureElement>();
  // Of photos that lie on each other, the upper one has the name.
  const photos = page
    .getPictureElements()
    .filter((frame) => !frame.isEmpty() && !frame.isBackground())
    .toReversed();
  for (const element of [...getOwnTexts(page), ...page.getElementsByType(ElementType.CLIPART)]) {
    if (!element.isAdded() || !element.isMoveAllowed()) continue;
    const photo = findPhotoUnder(element, photos);
    if (photo) companions.set(element, photo);
  }
  return companions;
}

/**
 * Once photos have got new frames: brings a companion to the same place on its photo. Where another element comes to lie
 * on another photo, the customer hasn't put it there.
 */
export function takeAlong(
  element: Element,
  photo: PictureElement | undefined,
  frames: ReadonlyMap<PictureElement, PictureElement>,
): void {
  const frame = photo && frames.get(photo);
  if (frame) {
    moveCompanion(element, photo, frame);
  } else if (element.getPlacer() === null) {
    const former = findPhotoUnder(element, [...frames.keys()]);
    const present = findPhotoUnder(element, [...frames.values()]);
    if (!former || frames.get(former) !== present) element.setPlacer("editor");
  }
}

/** Makes it smaller where it must. */
function moveCompanion(element: Element, photo: PictureElement, frame: PictureElement): void {
  const isInside = element.getPolygon().every((corner) => photo.contains(corner.x, corner.y));
  const box = getVisibleBox(element);
  box.x = frame.getX() + ((box.x - photo.getX()) * frame.getWidth()) / photo.getWidth();
  box.y = frame.getY() + ((box.y - photo.getY()) * frame.getHeight()) / photo.getHeight();
  const { x, y, width } = box;
  // Off the edges, also with the tails of its letters.
  const scale = box.constrain(frame.getBox().scale(0.95).getBounds()).width / width;
  element.setBox(element.getBox().scale(scale));
  if (element instanceof TextElement) {
    if (scale < 1) element.scaleText(scale);
    const present = getVisibleBox(element);
    element.setPosition(element.getX() + box.x - present.x, element.getY() + box.y - present.y);
  } else if (isInside) {
    element.setPosition(box.x, box.y);
  } else {
    // Stickers often lie across an edge.
    element.setPosition(x, y);
  }
}
