import { Direction } from "@/zirca/math/Direction";
import type { Page } from "../Page";
import type { PageElement } from "../PageElement";
import { PictureElement } from "../PictureElement";
import { SnapAngle } from "./SnapAngle";
import { SnapLine } from "./SnapLine";
import type { SnapElements, SnapProperty } from "./SnapProperty";
import { SingleSize, SnapSize } from "./SnapSize";
import { UnboundedLine } from "./UnboundedLine";

type Candidate = SnapProperty<unknown, never>;

function findDuplicate<Kind extends Candidate>(list: readonly Kind[], candidate: Kind) {
  return list.find((listed) => listed.isDuplicateOfValue(candidate.getValue()));
}

/** On a page, the first of equal candidates collects the elements of all. */
function foldDuplicates<Kind extends Candidate>(candidates: readonly Kind[]): Kind[] {
  const list: Kind[] = [];
  for (const candidate of candidates) {
    const listed = findDuplicate(list, candidate);
    if (listed) listed.appendElements(candidate.getElements());
    else list.push(candidate);
  }
  return list;
}

/** On a spread, the first of equal candidates stays as it is. */
export function dropDuplicates<Kind extends Candidate>(candidates: readonly Kind[]): Kind[] {
  const list: Kind[] = [];
  for (const candidate of candidates) {
    if (!findDuplicate(list, candidate)) list.push(candidate);
  }
  return list;
}

function getElementsExcept(page: Page, ignored: SnapElements): PageElement[] {
  const list = [ignored ?? []].flat();
  return page.getElements().filter((element) => !list.includes(element));
}

export function getSnapLines(
  page: Page,
  ignored: SnapElements,
  includePage: boolean,
  margin: number,
): SnapLine[] {
  const ofElements = getElementsExcept(page, ignored).flatMap((element) =>
    [element.getPosition(), ...element.getRotatedRectangle().getCorners()].flatMap(({ x, y }) =>
      createCross(x, y, element),
    ),
  );
  return foldDuplicates([...(includePage ? getPageLines(page, margin) : []), ...ofElements]);
}

function createCross(x: number, y: number, element: PageElement | null = null): SnapLine[] {
  return [
    new SnapLine(new UnboundedLine(x, y, 1, 0), element),
    new SnapLine(new UnboundedLine(x, y, 0, 1), element),
  ];
}

function getPageLines(page: Page, margin: number): SnapLine[] {
  const width = page.getWidth();
  const height = page.getHeight();
  const bleed = page.getBleedSize();
  const lines = [
    ...createCross(width / 2, height / 2),
    ...createCross(0, 0),
    ...createCross(width, height),
  ];
  if (margin !== 0) {
    lines.push(
      ...createCross(bleed.getLeft() + margin, bleed.getTop() + margin),
      ...createCross(width - bleed.getRight() - margin, height - bleed.getBottom() - margin),
    );
  }
  if (page.isCover()) {
    for (const x of getCoverColumns(page, margin)) {
      lines.push(new SnapLine(new UnboundedLine(x, 0, 0, 1)));
    }
  }
  return lines;
}

/** The middles of front and back, the margins beside and within the spine, and its edges. */
function getCoverColumns(cover: Page, margin: number): number[] {
  const composition = cover.getComposition();
  const halfSpine = (composition.getSpineSize() ?? 0) / 2;
  const outerBleed = composition.getOuterSpineBleedSize();
  const innerBleed = composition.getInnerSpineBleedSize();
  const middle = cover.getWidth() / 2;
  const halfFront = cover.getEffectiveSize().getWidth() / 2;
  const onBothSides = (distance: number) => [middle + distance, middle - distance];
  return [
    cover.getWidth() - halfFront,
    halfFront,
    ...(outerBleed !== 0 || margin !== 0 ? onBothSides(halfSpine + outerBleed + margin) : []),
    ...(innerBleed !== 0 && innerBleed < halfSpine ? onBothSides(halfSpine - innerBleed) : []),
    ...onBothSides(halfSpine),
  ];
}

/** Lines that move no longer name their elements. */
export function translateLines(lines: SnapLine[], offsetX: number, offsetY: number): SnapLine[] {
  if (offsetX === 0 && offsetY === 0) return lines;
  return lines.map((line) => {
    const { x, y, dx, dy } = line.getValue();
    return new SnapLine(new UnboundedLine(x + offsetX, y + offsetY, dx, dy));
  });
}

export function getSnapSizes(
  page: Page,
  resized: PageElement,
  direction: Direction,
  ignored: readonly PageElement[],
): SnapSize[] {
  const sizes = getElementsExcept(page, [resized, ...ignored]).flatMap((element) => [
    new SnapSize(new SingleSize(element.getWidth(), true), element),
    new SnapSize(new SingleSize(element.getHeight(), false), element),
  ]);
  if (resized instanceof PictureElement && !resized.isEmpty() && Direction.isEdge(direction)) {
    const ratio = resized.getPictureSize().getAspectRatio();
    const isWidth = Direction.isHorizontal(direction);
    const uncropped = isWidth ? resized.getHeight() * ratio : resized.getWidth() / ratio;
    sizes.push(new SnapSize(new SingleSize(uncropped, isWidth), resized));
  }
  return foldDuplicates(sizes);
}

const RIGHT_ANGLES = [0, Math.PI / 2, Math.PI, -Math.PI / 2];

export function getSnapAngles(
  page: Page,
  ignored: SnapElements,
  includeAbsolute: boolean,
): SnapAngle[] {
  const ofElements = getElementsExcept(page, ignored).flatMap((element) =>
    RIGHT_ANGLES.map((angle) => new SnapAngle(element.getRotation() + angle, element)),
  );
  return foldDuplicates([...(includeAbsolute ? [new SnapAngle(0)] : []), ...ofElements]);
}
