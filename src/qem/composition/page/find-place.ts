import type { Page } from "./page";

/** Of an element that gets more than that share of it covered, nobody would know any more. */
const MAX_HIDDEN_SHARE = 0.6;

export interface Place {
  /** The centre. */
  readonly location: nuvel.Point;
  readonly size: nuvel.Dimension;
}

/** Places that are tried along each side of the page, for large elements and for small ones. */
const [FEWEST_STEPS, MOST_STEPS] = [5, 15];

/** What the product prints over the page, such as a calendar's days, can't be moved aside as an element can. */
const PRINT_WEIGHT = 10;

/** The place, near the middle, where a new element of that share of the page covers least of what is there. */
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
  const obstacles = getObstacles(page);
  const rate = (place: nuvel.Point) => {
    const box = new nuvel.Rectangle(
      place.getX() - width / 2,
      place.getY() - height / 2,
      width,
      height,
    );
    return obstacles.reduce((sum, { area, weight }) => {
      const overlap = box.getIntersection(area).getSize().getArea();
      const isHidden = overlap > MAX_HIDDEN_SHARE * area.getSize().getArea();
      return sum + weight * overlap + (isHidden ? page.getSize().getArea() : 0);
    }, place.sub(centre).getLength());
  };

  const room = page.getSize().scale(0.9).sub(size);
  const columns = spread(room.getWidth(), width);
  const places = spread(room.getHeight(), height).flatMap((y) =>
    columns.map((x) => centre.add(new nuvel.Point(x, y))),
  );
  const ratings = places.map(rate);
  return { location: places[ratings.indexOf(Math.min(...ratings))], size };
}

/** Offsets from the middle, which is one of them. Small elements fit side by side. */
function spread(room: number, length: number): number[] {
  const fitting = 1 + 2 * Math.floor(room / length / 2);
  const steps = Math.min(Math.max(fitting, FEWEST_STEPS), MOST_STEPS);
  return Array.from({ length: steps }, (_, i) => (i / (steps - 1) - 0.5) * room);
}

interface Obstacle {
  /** On the page. */
  readonly area: nuvel.Rectangle;
  readonly weight: number;
}

function getObstacles(page: Page): Obstacle[] {
  const elements = page.getElements().filter((element) => !element.isMaximized());
  const viewPage = page.getViewPage();
  const prints = viewPage?.getView().getOverlay()?.getTiles() ?? [];
  return [
    ...elements.map((element) => {
      const bounds = element.getBounds();
      const [left, top] = [bounds.getLeft(), bounds.getTop()];
      const area = new nuvel.Rectangle(left, top, bounds.getWidth(), bounds.getHeight());
      return { area, weight: 1 };
    }),
    ...prints.map((tile) => {
      const { x, y, width, height } = tile.getArea().toObject();
      const [left, top] = [x - viewPage!.getX(), y - viewPage!.getY()];
      return { area: new nuvel.Rectangle(left, top, width, height), weight: PRINT_WEIGHT };
    }),
  ];
}
