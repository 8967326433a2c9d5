/*
 * Moves page elements so that their edges or centres share a line, or so that they are evenly
 * spread. `align` and `distribute` translate a name into one of the public methods, which pass an
 * axis and a measure to `alignGeneric` or `spread`. Both drop the elements that may not be moved,
 * compute distances and apply them through `shift` and `setElementPosition`. Whether that last
 * method reports a change matters: aligning elements that are already in line aligns them with the
 * page instead.
 */
import { IllegalArgumentError } from "@/zirca/errors";
import { expose } from "@/zirca/expose";
import { Insets } from "@/zirca/math/Insets";
import { Point } from "@/zirca/math/Point";
import { Rectangle } from "@/zirca/math/Rectangle";
import type { PageElement } from "../composition/PageElement";
import { PictureElement } from "../composition/PictureElement";
import type { Editor } from "./Editor";

export const ElementAlignment = {
  LEFT: "left",
  CENTER: "center",
  RIGHT: "right",
  TOP: "top",
  MIDDLE: "middle",
  BOTTOM: "bottom",
} as const;
export type ElementAlignment = (typeof ElementAlignment)[keyof typeof ElementAlignment];

export const ElementDistribution = {
  CENTERS_HORIZONTAL: "centers-h",
  CENTERS_VERTICAL: "centers-v",
  SPACES_HORIZONTAL: "spaces-h",
  SPACES_VERTICAL: "spaces-v",
} as const;
export type ElementDistribution = (typeof ElementDistribution)[keyof typeof ElementDistribution];

type Axis = "x" | "y";
type Elements = readonly PageElement[];
/**
 * Without elements the selection is used; without a reference the elements are aligned with one
 * another first.
 */
type AlignArgs = [elements?: Elements, reference?: Rectangle | null];

/** What something covers along one axis. */
interface Span {
  readonly start: number;
  readonly length: number;
}

/** In millimetres. */
const TOLERANCE = 0.001;

/** Lines elements up and spreads them out, by their upright bounding boxes in their page group. */
@expose("composer.AlignmentTools")
export class AlignmentTools {
  /**
   * With a null editor the selection is empty, so elements must be passed or nothing moves.
   * `ignoreBleed` makes the page area include the bleed.
   */
  constructor(
    private readonly editor: Pick<Editor, "getSelectedElements"> | null,
    private readonly ignoreBleed = false,
  ) {}

  align(alignment: ElementAlignment, ...args: AlignArgs): void {
    switch (alignment) {
      case "left":
        this.alignLeft(...args);
        break;
      case "center":
        this.alignCenter(...args);
        break;
      case "right":
        this.alignRight(...args);
        break;
      case "top":
        this.alignTop(...args);
        break;
      case "middle":
        this.alignMiddle(...args);
        break;
      case "bottom":
        this.alignBottom(...args);
        break;
      default:
        // The parameter's type rules this out, so it catches names that come from untyped callers.
        throw new IllegalArgumentError(`Alignment '${alignment}' is invalid`);
    }
  }

  distribute(distribution: ElementDistribution, elements?: Elements): void {
    switch (distribution) {
      case "centers-h":
        this.distributeCentersHorizontally(elements);
        break;
      case "centers-v":
        this.distributeCentersVertically(elements);
        break;
      case "spaces-h":
        this.distributeSpacesHorizontally(elements);
        break;
      case "spaces-v":
        this.distributeSpacesVertically(elements);
        break;
      default:
        throw new IllegalArgumentError(`Distribution '${distribution}' is invalid`);
    }
  }

  alignLeft(...args: AlignArgs): void {
    this.alignGeneric("x", 0, ...args);
  }

  alignCenter(...args: AlignArgs): void {
    this.alignGeneric("x", 0.5, ...args);
  }

  alignRight(...args: AlignArgs): void {
    this.alignGeneric("x", 1, ...args);
  }

  alignTop(...args: AlignArgs): void {
    this.alignGeneric("y", 0, ...args);
  }

  alignMiddle(...args: AlignArgs): void {
    this.alignGeneric("y", 0.5, ...args);
  }

  alignBottom(...args: AlignArgs): void {
    this.alignGeneric("y", 1, ...args);
  }

  distributeCentersHorizontally(elements?: Elements): void {
    // A length of 0 reduces each element to its centre, so the centres end up equally far apart
    // whatever the sizes.
    this.spread("x", () => 0, elements);
  }

  distributeCentersVertically(elements?: Elements): void {
    this.spread("y", () => 0, elements);
  }

  distributeSpacesHorizontally(elements?: Elements): void {
    this.spread("x", (box) => box.getWidth(), elements);
  }

  distributeSpacesVertically(elements?: Elements): void {
    this.spread("y", (box) => box.getHeight(), elements);
  }

  getSelectedElements(): PageElement[] {
    return this.editor?.getSelectedElements() ?? [];
  }

  isElementAlignable(element: PageElement): boolean {
    return element.isAllowed("move");
  }

  /** Moves the centre within the page group, and returns whether that was a change. */
  setElementPosition(element: PageElement, x?: number | null, y?: number | null): boolean {
    const from = element.getAbsolutePosition();
    const to = new Point(x ?? from.x, y ?? from.y);
    // The tolerance absorbs rounding errors. Without it, elements already in line could count as
    // moved, and `alignGeneric` would not go on to the page.
    if (Math.abs(to.x - from.x) <= TOLERANCE && Math.abs(to.y - from.y) <= TOLERANCE) return false;
    // Reached only for a real change, so aligning what is already in place leaves automatic layout
    // as it was.
    (element.isInPageGroup() ? element.getPageGroup() : element.getPage()).setAutoLayouting(false);
    element.setAbsolutePosition(to);
    if (element.isOnPage()) element.correctPosition();
    return true;
  }

  /** Covers the trimmed page of the elements, or their page group when they are on several pages. */
  getPageSizedElement(elements: Elements): PictureElement {
    // The list must not be empty. The first element's page also supplies the bleed when the
    // elements are on several pages.
    const page = elements[0].getPage();
    const bleed = this.ignoreBleed ? Insets.NONE : page.getBleedSize();
    const isOnOnePage = elements.every((element) => element.getPage() === page);
    const area = isOnOnePage
      ? page.getBounds()
      : new Rectangle(Point.ORIGIN, page.getPageGroup().getSize());
    const width = area.getWidth() - bleed.getHorizontal();
    const height = area.getHeight() - bleed.getVertical();
    // An element's position is its centre, hence the half width: a page 200 wide at 0 with a bleed
    // of 3 on each side gives the width 194 and x = 0 + 3 + 97 = 100. The element serves as a
    // measure and is not added to a page here.
    const x = area.getX() + bleed.getLeft() + width / 2;
    const y = area.getY() + bleed.getTop() + height / 2;
    return new PictureElement({ x, y, width, height });
  }

  /** `share` is the place in each box that is lined up: 0 for its start, 1 for its end. */
  private alignGeneric(
    axis: Axis,
    share: number,
    candidates: Elements = this.getSelectedElements(),
    reference: Rectangle | null = null,
  ): void {
    const elements = candidates.filter((element) => this.isElementAlignable(element));
    // The `reduce` below has no initial value and would throw on an empty list.
    if (elements.length === 0) return;
    const getLine = (box: Rectangle) => {
      const { start, length } = getSpan(box, axis);
      return start + share * length;
    };
    // `map` moves all elements before the results are examined; `some` would stop at the first one
    // that moved.
    const lineUp = (line: number) =>
      elements
        .map((element) => this.shift(element, axis, line - getLine(getBox(element))))
        .includes(true);

    // Taken from the common box before anything moves. For a single element this is its own line,
    // so it goes straight on to the page.
    const line = getLine(elements.map(getBox).reduce((union, box) => union.getUnion(box)));
    if (reference !== null) {
      // All elements move by the same distance and so keep their arrangement. Boxes that together
      // cover 20 to 170 have their centre at 95; for a reference centred at 100, each one moves by
      // 5.
      for (const element of elements) this.shift(element, axis, getLine(reference) - line);
    } else if (!lineUp(line)) {
      lineUp(getLine(getBox(this.getPageSizedElement(elements))));
    }
  }

  /** Evens out the gaps between the lengths, each centred on its element. The outer two stay. */
  private spread(
    axis: Axis,
    getLength: (box: Rectangle) => number,
    candidates: Elements = this.getSelectedElements(),
  ): void {
    // Centres and lengths are measured before the first move, and sorting by centre makes the
    // result independent of the order of selection.
    const items = candidates
      .filter((element) => this.isElementAlignable(element))
      .map((element) => ({
        element,
        center: element.getAbsolutePosition()[axis],
        length: getLength(getBox(element)),
      }))
      .sort((a, b) => a.center - b.center);
    // Since the outer two stay, fewer than three elements leave nothing to move.
    if (items.length < 3) return;
    const [first, ...inner] = items;
    const [last] = inner.splice(-1);
    // `edge` is the end of the last element placed, and `room` is what the inner lengths leave
    // free between the outer two. With centres 40, 83 and 160 and widths 40, 40 and 20, the edge
    // is 60 and the room 150 - 60 - 40 = 50. Each of the two gaps is 25, so the middle element
    // covers 85 to 125 and its centre moves to 105. A negative room gives equal overlaps.
    let edge = first.center + first.length / 2;
    const room = inner.reduce(
      (rest, { length }) => rest - length,
      last.center - last.length / 2 - edge,
    );
    for (const { element, center, length } of inner) {
      edge += room / (items.length - 1);
      this.shift(element, axis, edge + length / 2 - center);
      edge += length;
    }
  }

  private shift(element: PageElement, axis: Axis, distance: number): boolean {
    const to = element.getAbsolutePosition()[axis] + distance;
    return axis === "x"
      ? this.setElementPosition(element, to)
      : this.setElementPosition(element, null, to);
  }
}

function getBox(element: PageElement): Rectangle {
  return element.getAbsoluteRotatedRectangle().getBoundingBox();
}

function getSpan(box: Rectangle, axis: Axis): Span {
  return axis === "x"
    ? { start: box.getX(), length: box.getWidth() }
    : { start: box.getY(), length: box.getHeight() };
}
