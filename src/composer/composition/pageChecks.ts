import { Insets } from "@/zirca/math/Insets";
import { Rectangle } from "@/zirca/math/Rectangle";
import { RotatedRectangle } from "@/zirca/math/RotatedRectangle";
import type { Page } from "./Page";
import type { PageElement } from "./PageElement";
import { getEdges, LENGTH_ROUNDING } from "./pictureBleed";
import { ValidationCheck, type Validator } from "./Validator";

const { BleedPartiallyCovered, EmptyPage, EmptyPicture, EmptyText, WithoutPictures } =
  ValidationCheck;

/** The share of a page by which its neighbour's content must reach into it to fill it. */
const OVERLAP = 0.1;
/** The share of the shorter side by which the knife may miss the trim line. */
const DANGER_MARGIN = 0.02;

export function validatePage(page: Page, validator: Validator): void {
  const cleansUp = validator.getConfig().cleanUpPageFailures ?? true;
  const failed = validator
    .resolveValidationChecks(page)
    .filter(
      (check) =>
        (check === EmptyPage && page.isPageReallyEmpty()) ||
        (check === WithoutPictures &&
          page.getPictures().length === 0 &&
          !(cleansUp && page.isEmpty())) ||
        (check === BleedPartiallyCovered && page.isBleedPartiallyCovered()),
    );
  for (const check of failed) validator.addFailure(check, page);

  for (const element of page.getElements()) {
    element.validate(validator);
    if (!cleansUp) continue;
    if (failed.includes(EmptyPage)) validator.removeFailures(element, [EmptyPicture, EmptyText]);
    else if (failed.includes(WithoutPictures)) validator.removeFailures(element, [EmptyPicture]);
  }
}

/** An empty page can still show content of its spread. */
export function isReallyEmpty(page: Page): boolean {
  if (!page.isEmpty()) return false;
  if (!page.isInPageGroup()) return true;

  const filled = page.getPageGroup().getFilledPageElements();
  if (filled.length > 0 && page.isMultipageLayouted()) return false;
  return !filled.some((element) => isSeenOn(element, page));
}

/** An element shows on its own page, and where the spread is one surface, on each into which it reaches. */
export function isSeenOn(element: PageElement, page: Page): boolean {
  if (element.getPage() === page) return true;
  if (!page.isMerged()) return false;

  const group = page.getPageGroup();
  const isSideBySide = group.getPages().every((other) => other.getY() === page.getY());
  const marginX = isSideBySide ? OVERLAP * page.getWidth() : 0;
  const marginY = isSideBySide ? 0 : OVERLAP * page.getHeight();
  const left = page.getX() + marginX;
  const top = page.getY() + marginY;
  const right = page.getX() + page.getWidth() - marginX;
  const bottom = page.getY() + page.getHeight() - marginY;

  // By overlap, not by corners: a panorama can cross the whole page with all its corners outside.
  const box = getEdges(element.getAbsoluteRotatedRectangle().getBoundingBox());
  return box.left <= right && box.right >= left && box.top <= bottom && box.bottom >= top;
}

/** Whether a picture that is meant to fill the page ends where trimming may or may not cut it. */
export function isBleedPartiallyCovered(page: Page): boolean {
  const pictures = page
    .getPictureElements()
    .filter((element) => !element.isEmpty())
    .map((element) => element.getRotatedRectangle());
  if (pictures.length === 0) return false;

  const biggest = pictures.reduce((best, next) =>
    next.getSize().max() >= best.getSize().max() ? next : best,
  );
  if (!pictures.every((picture) => picture === biggest || covers(biggest, picture))) return false;

  const whole = new RotatedRectangle(new Rectangle(0, 0, page.getWidth(), page.getHeight()));
  if (covers(biggest, whole)) return false;

  const danger = new Insets(DANGER_MARGIN * page.getSize().min());
  const safeSize = page.getSize().subInsets(page.getBleedSize().add(danger));
  return !covers(new RotatedRectangle(whole.getPosition(), safeSize), biggest);
}

const EDGE_TOLERANCE = new Insets(LENGTH_ROUNDING);

export function covers(outer: RotatedRectangle, inner: RotatedRectangle): boolean {
  const size = outer.getSize().addInsets(EDGE_TOLERANCE);
  const area = new RotatedRectangle(outer.getPosition(), size, outer.getRotation());
  return inner.getCorners().every((corner) => area.contains(corner));
}
