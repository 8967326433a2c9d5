/**
 * Tells the kinds of page apart by a fixed tag that each subclass passes to the parent
 * constructor. The predicates and the static detect functions rest on that tag, and page sequences
 * are built from the four shared instances below.
 */
type Kind = "left" | "right" | "double" | "empty";

export abstract class PageType {
  static readonly detectSinglePage = (type: PageType) => type.isLeftOrRight();

  protected constructor(private readonly kind: Kind) {}

  isLeft(): boolean {
    return this.kind === "left";
  }

  isLeftOrRight(): boolean {
    return this.kind === "left" || this.kind === "right";
  }

  isDouble(): boolean {
    return this.kind === "double";
  }

  isEmpty(): boolean {
    return this.kind === "empty";
  }

  getSinglePageCount(): number {
    // An empty page still takes up one single page, although it carries no pictures.
    return this.isDouble() ? 2 : 1;
  }

  /**
   * Compares kinds, not objects, so two separately made left pages are equal.
   */
  equals(other: unknown): boolean {
    return other instanceof PageType && other.kind === this.kind;
  }

  toString(): string {
    return this.kind;
  }
}

export class PageTypeLeft extends PageType {
  static {
    nuvel.register(this, "qem.arranging.common.PageTypeLeft");
  }

  static readonly detect = (type: PageType) => type.isLeft();

  constructor() {
    super("left");
  }
}

export class PageTypeRight extends PageType {
  static {
    nuvel.register(this, "qem.arranging.common.PageTypeRight");
  }

  /**
   * Right is what remains of the single pages without the left ones; double and empty pages give
   * false.
   */
  static readonly detect = (type: PageType) => type.isLeftOrRight() && !type.isLeft();

  constructor() {
    super("right");
  }
}

export class PageTypeDouble extends PageType {
  static {
    nuvel.register(this, "qem.arranging.common.PageTypeDouble");
  }

  static readonly detect = (type: PageType) => type.isDouble();

  constructor() {
    super("double");
  }
}

export class PageTypeEmpty extends PageType {
  constructor() {
    super("empty");
  }
}

/**
 * A Map keyed by page type, as in the generator, compares by identity, so sharing these instances
 * keeps one key per kind.
 */
export const LEFT: PageType = new PageTypeLeft();
export const RIGHT: PageType = new PageTypeRight();
export const DOUBLE: PageType = new PageTypeDouble();
export const EMPTY: PageType = new PageTypeEmpty();

export class PageTypes {
  static {
    nuvel.register(this, "qem.arranging.common.PageTypes");
  }

  constructor(private readonly types: readonly PageType[]) {}

  /**
   * One common kind is enough, and an empty list on either side gives false.
   */
  sharesPageTypes(other: PageTypes): boolean {
    return this.types.some((type) => other.types.some((each) => each.equals(type)));
  }

  toString(): string {
    return this.types.join();
  }
}
