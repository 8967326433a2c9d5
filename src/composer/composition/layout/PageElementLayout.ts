import { IllegalArgumentError } from "@/zirca/errors";
import { toDegrees, toRadians } from "@/zirca/math";
import { Direction } from "@/zirca/math/Direction";
import type { PageElement } from "../PageElement";

// The "type" of slots and of the elements that go into them.
export const PICTURE_ELEMENT_TYPE = "picture";
export const TEXT_ELEMENT_TYPE = "text";
export const STICKER_ELEMENT_TYPE = "sticker";

/** What is null or missing leaves the element as it is; only the restrictions are always replaced. */
export interface PageElementLayoutArgs {
  readonly x?: number;
  readonly y?: number;
  readonly width: number;
  readonly height: number;
  /** The point of the element that x and y stand for; by default its centre. */
  readonly anchor?: Direction;
  /** In radians. */
  readonly rotation?: number | null;
  readonly opacity?: number | null;
  readonly mirrored?: boolean | null;
  readonly order?: number | null;
  readonly restrictions?: readonly string[] | null;
}

/** As the arguments, with the anchor by name and the rotation in degrees. */
export interface PageElementLayoutJSON extends Omit<PageElementLayoutArgs, "anchor"> {
  readonly anchor?: string | null;
  readonly type?: string;
}

interface PageElementLayoutClass {
  fromJSON(json: never): PageElementLayout;
}

const slotClasses = new Map<string | undefined, PageElementLayoutClass>();

/** Registers a kind of slot under the type by which it is stored. */
export function pageElementLayout(type: string) {
  return (slotClass: PageElementLayoutClass): void => {
    slotClasses.set(type, slotClass);
  };
}

/**
 * A slot of a page layout: the place of one element, in fractions of the net area of a page or, for
 * a layout over a whole spread, of a page group. Immutable.
 */
export abstract class PageElementLayout {
  private readonly x: number;
  private readonly y: number;
  private readonly width: number;
  private readonly height: number;
  private readonly anchor: Direction;
  private readonly rotation: number | null;
  private readonly opacity: number | null;
  private readonly mirrored: boolean | null;
  private readonly order: number | null;
  private readonly restrictions: readonly string[];

  constructor(args: PageElementLayoutArgs) {
    this.x = args.x ?? 0;
    this.y = args.y ?? 0;
    this.width = args.width;
    this.height = args.height;
    this.anchor = args.anchor ?? Direction.CENTER;
    this.rotation = args.rotation ?? null;
    this.opacity = args.opacity ?? null;
    this.mirrored = args.mirrored ?? null;
    this.order = args.order ?? null;
    this.restrictions = [...(args.restrictions ?? [])];
  }

  static fromJSON(json: PageElementLayoutJSON): PageElementLayout {
    const slotClass = slotClasses.get(json.type);
    if (!slotClass)
      throw new IllegalArgumentError(`Unknown page element layout type: ${json.type}`);
    return slotClass.fromJSON(json as never);
  }

  static buildBaseArgs(json: PageElementLayoutJSON): PageElementLayoutArgs {
    const { x, y, width, height, anchor, rotation, opacity, mirrored, order, restrictions } = json;
    return {
      x,
      y,
      width,
      height,
      anchor: anchor == null ? Direction.CENTER : Direction.fromJSON(anchor),
      rotation: rotation == null ? null : toRadians(rotation),
      opacity,
      mirrored,
      order,
      restrictions,
    };
  }

  toJSON(): PageElementLayoutJSON {
    const { x, y, width, height, anchor, rotation, opacity, restrictions, mirrored, order } = this;
    return {
      x,
      y,
      width,
      height,
      ...(anchor !== Direction.CENTER && { anchor: Direction.toJSON(anchor) }),
      ...(rotation !== null && { rotation: toDegrees(rotation) }),
      ...(opacity !== null && { opacity }),
      ...(restrictions.length > 0 && { restrictions: [...restrictions] }),
      ...(mirrored !== null && { mirrored }),
      ...(order !== null && { order }),
    };
  }

  getX(): number {
    return this.x;
  }

  getY(): number {
    return this.y;
  }

  getWidth(): number {
    return this.width;
  }

  getHeight(): number {
    return this.height;
  }

  getAnchor(): Direction {
    return this.anchor;
  }

  getRotation(): number | null {
    return this.rotation;
  }

  getOpacity(): number | null {
    return this.opacity;
  }

  getMirrored(): boolean | null {
    return this.mirrored;
  }

  getOrder(): number | null {
    return this.order;
  }

  getRestrictions(): readonly string[] {
    return this.restrictions;
  }

  /** Puts an element of the slot's own kind in place. It must stand on a page already. */
  apply(element: PageElement, applyToPageGroup = false): void {
    this.applyToDifferentElementType(element, applyToPageGroup);
  }

  /** Applies only what all kinds of slots have. */
  applyToDifferentElementType(element: PageElement, applyToPageGroup = false): void {
    this.applyRectangle(element, applyToPageGroup);
    if (this.rotation !== null) element.setRotation(this.rotation);
    if (this.opacity !== null) element.setOpacity(this.opacity);
    if (this.mirrored !== null) element.setMirrored(this.mirrored);
    if (this.order !== null) element.setOrder(this.order);
    element.setRestrictions(this.restrictions);
  }

  applyRectangle(element: PageElement, applyToPageGroup = false): void {
    const page = element.getPage();
    const net = (applyToPageGroup ? page.getPageGroup() : page).getNetBounds();
    const width = this.width * net.getWidth();
    const height = this.height * net.getHeight();
    let x = this.x * net.getWidth() + this.getShift(Direction.WEST, Direction.EAST) * width;
    let y = this.y * net.getHeight() + this.getShift(Direction.NORTH, Direction.SOUTH) * height;
    if (applyToPageGroup) {
      x -= page.getX();
      y -= page.getY();
    }
    element.setRectangle(net.getX() + x, net.getY() + y, width, height);
    if (applyToPageGroup) element.correctPage();
  }

  /** From the anchor to the centre along one axis, as a share of the element's length. */
  private getShift(start: Direction, end: Direction): number {
    if (this.anchor & start) return 0.5;
    return this.anchor & end ? -0.5 : 0;
  }
}
