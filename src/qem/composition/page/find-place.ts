import type { Page } from "./page";

export interface Place {
  /** The centre. */
  readonly location: nuvel.Point;
  readonly size: nuvel.Dimension;
}

/** Places that are tried along each side of the page. */
const STEPS = 5;

/** The place, near the middle, where a new element of that share of the page covers least of the others. */
export function findPlace(
  page: Page,
  aspectRatio: number,
  position: nuvel.Point | null,
  share: number,
): Place {
  const size = new nuvel.Dimension(aspectRatio, 1).contain(page.getSize().scale(share)).getSize();
  if (position) return { location: position, size };

  const [width, height] = [size.getWidth(), size.getHeight()];
  const centre = new nuvel.Point(page.getWidth() / 2, page.getHeight() / 2);
  const taken = page.getElements().filter((element) => !element.isMaximized());
  const getOverlap = (middle: number, length: number, start: number, end: number) =>
    Math.max(0, Math.min(middle + length / 2, end) - Math.max(middle - length / 2, start));
  const rate = (place: nuvel.Point) =>
    taken.reduce((sum, element) => {
      const bounds = element.getBounds();
      const across = getOverlap(place.getX(), width, bounds.getLeft(), bounds.getRight());
      return sum + across * getOverlap(place.getY(), height, bounds.getTop(), bounds.getBottom());
    }, place.sub(centre).getLength());

  const room = page.getSize().scale(0.9).sub(size);
  const getOffset = (step: number) => step / (STEPS - 1) - 0.5;
  const places = Array.from({ length: STEPS * STEPS }, (_, i) => {
    const x = getOffset(i % STEPS) * room.getWidth();
    return centre.add(new nuvel.Point(x, getOffset(Math.floor(i / STEPS)) * room.getHeight()));
  });
  const ratings = places.map(rate);
  return { location: places[ratings.indexOf(Math.min(...ratings))], size };
}
