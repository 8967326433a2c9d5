import { getAngleDelta } from "@/zirca/math";
import type { Dimension } from "@/zirca/math/Dimension";
import { Point } from "@/zirca/math/Point";
import { Rectangle } from "@/zirca/math/Rectangle";
import type { RotatedRectangle } from "@/zirca/math/RotatedRectangle";
import type { Page } from "./Page";
import { type PageElement, PageElementOperation } from "./PageElement";
import type { PageGroup } from "./PageGroup";
import { PictureElement } from "./PictureElement";
import { ANGLE_ROUNDING, getRectangleOutOfBleed } from "./pictureBleed";

/** "horizontal" swaps left and right, "vertical" top and bottom. */
export type MirrorOrientation = "horizontal" | "vertical";

/** What decides whether mirroring an element is allowed, and whether it would show. */
export interface MirrorDescriptor {
  readonly elementConstructor: unknown;
  readonly size: Dimension;
  readonly position: Point;
  readonly rotation: number;
  readonly isEmpty: boolean;
  readonly isRestrictedMove: boolean;
  readonly isRestrictedRotate: boolean;
}

/** In millimetres and in radians. */
const TOLERANCE = 0.01;

/** The page without its bleed; on a cover both halves. */
function getNetPage(page: Page): Rectangle {
  const bleed = page.getBleedSize();
  return new Rectangle(new Point(bleed.getLeft(), bleed.getTop()), page.getSize().subInsets(bleed));
}

function getCenterLine(area: Rectangle, orientation: MirrorOrientation): number {
  return orientation === "horizontal"
    ? area.getX() + area.getWidth() / 2
    : area.getY() + area.getHeight() / 2;
}

export function getNetPageAxis(page: Page, orientation: MirrorOrientation): number {
  return getCenterLine(getNetPage(page), orientation);
}

export function arePicturesWithinNetPage(page: Page): boolean {
  const net = getNetPage(page);
  return page
    .getPictureElements()
    .flatMap((element) => element.getRotatedRectangle().getCorners())
    .every((corner) => net.contains(corner));
}

export function mirrorElements(
  page: Page,
  orientation: MirrorOrientation,
  axis: number,
  fixForBleed: boolean,
): void {
  for (const element of page.getElements()) {
    // A picture that bled off one side must bleed off the other, whose bleed may be different.
    const bleeds = fixForBleed && element instanceof PictureElement && element.getFrame() === null;
    if (bleeds) element.pullOutFromBleed();
    mirrorElement(element, orientation, axis);
    if (bleeds) element.correctForBleed();
  }
}

function mirrorElement(element: PageElement, orientation: MirrorOrientation, axis: number): void {
  const rotation = element.getRotation();
  if (orientation === "horizontal") {
    element.setX(2 * axis - element.getX()).setRotation(-rotation);
  } else {
    element.setY(2 * axis - element.getY());
    if ((rotation + ANGLE_ROUNDING) % (Math.PI / 2) > TOLERANCE) element.setRotation(-rotation);
  }
}

export function mirrorPageGroup(group: PageGroup, orientation: MirrorOrientation): void {
  const pages = group.getPages();
  if (pages.length === 1 && !group.isCover()) {
    pages[0].mirror(orientation);
    return;
  }

  const isHorizontal = orientation === "horizontal";
  const axis = getCenterLine(group.getBounds(), orientation);
  for (const page of pages) {
    page.mirror(orientation, axis - (isHorizontal ? page.getX() : page.getY()), false);
  }
  for (const element of group.getElements()) element.correctPage();

  const liesAcrossAxis = isHorizontal
    ? pages[0]?.getHeight() === group.getHeight()
    : pages[0]?.getWidth() === group.getWidth();
  if (!liesAcrossAxis) return;
  const backgrounds = pages.map((page) => page.getBackground()).reverse();
  for (const [index, page] of pages.entries()) page.setBackground(backgrounds[index]);
}

export function toMirrorDescriptor(
  element: PageElement,
  rectangle: RotatedRectangle = element.getRotatedRectangle(),
): MirrorDescriptor {
  return {
    elementConstructor: element.constructor,
    size: rectangle.getSize(),
    position: rectangle.getPosition(),
    rotation: rectangle.getRotation(),
    isEmpty: element.isEmpty(),
    isRestrictedMove: element.isRestricted(PageElementOperation.MOVE),
    isRestrictedRotate: element.isRestricted(PageElementOperation.ROTATE),
  };
}

export function canMirrorPage(page: Page, orientation: MirrorOrientation): boolean {
  const axis = getNetPageAxis(page, orientation);
  if (page.isCover() || !page.pageElementsCanBeMirrored(orientation, axis)) return false;

  const bleed = page.getBleedSize();
  const isBleedEven =
    (orientation === "horizontal" ? bleed.getOffsetX() : bleed.getOffsetY()) === 0;
  if (isBleedEven || arePicturesWithinNetPage(page)) return true;

  // A picture that is off centre only by the wider bleed would look the same afterwards.
  const trimmed = page.getElements().map((element) => {
    const isPicture = element instanceof PictureElement;
    return toMirrorDescriptor(
      element,
      (isPicture && getRectangleOutOfBleed(element, page)) || undefined,
    );
  });
  return canMirrorElements(trimmed, orientation, axis);
}

export function canMirrorPageGroup(group: PageGroup, orientation: MirrorOrientation): boolean {
  if (group.getNumPages() === 1) return group.getPage().canBeMirrored(orientation);
  if (group.isCover()) return false;
  const descriptors = group
    .getElements()
    .map((element) => toMirrorDescriptor(element, element.getAbsoluteRotatedRectangle()));
  return canMirrorElements(descriptors, orientation, getCenterLine(group.getBounds(), orientation));
}

/** Whether no restriction forbids it and something would look different. */
export function canMirrorElements(
  descriptors: readonly MirrorDescriptor[],
  orientation: MirrorOrientation,
  axis: number,
): boolean {
  const getOffset = ({ position }: MirrorDescriptor) =>
    (orientation === "horizontal" ? position.x : position.y) - axis;
  const areAnglesMirrored = (one: MirrorDescriptor, other: MirrorDescriptor) =>
    Math.abs(getAngleDelta(one.rotation, -other.rotation)) < TOLERANCE;
  const keepsAngle = (one: MirrorDescriptor) => areAnglesMirrored(one, one);
  const isCentered = (one: MirrorDescriptor) =>
    Math.abs(getOffset(one)) < TOLERANCE && keepsAngle(one);
  const areTwins = (one: MirrorDescriptor, other: MirrorDescriptor) =>
    one !== other &&
    one.isEmpty &&
    other.isEmpty &&
    one.elementConstructor === other.elementConstructor &&
    one.size.equals(other.size) &&
    Math.abs(getOffset(one) + getOffset(other)) < TOLERANCE &&
    areAnglesMirrored(one, other);

  const isForbidden = (one: MirrorDescriptor) =>
    (one.isRestrictedMove && !isCentered(one)) || (one.isRestrictedRotate && !keepsAngle(one));
  const wouldShow = (one: MirrorDescriptor) =>
    !isCentered(one) && !descriptors.some((other) => areTwins(one, other));
  return !descriptors.some(isForbidden) && descriptors.some(wouldShow);
}
