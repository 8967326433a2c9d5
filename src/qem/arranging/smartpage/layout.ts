import { LEFT, type PageType, PageTypes, RIGHT } from "../sequences/page-types";

export class LayoutPlaceholder {
  static {
    nuvel.register(this, "qem.smartpage.LayoutPlaceholder");
  }

  constructor(
    /** Among the layout's picture elements. */
    readonly index: number,
    /** Millimetres. */
    readonly size: nuvel.Dimension,
  ) {}
}

/** A page layout as far as matching is concerned. */
export class Layout {
  static {
    nuvel.register(this, "qem.smartpage.Layout");
  }

  constructor(
    private readonly id: string,
    private readonly pageTypes: PageTypes,
    readonly placeholders: readonly LayoutPlaceholder[],
  ) {}

  /** A layout without id for single pages. */
  static fromSizes(sizes: readonly nuvel.Dimension[]): Layout {
    const placeholders = sizes.map((size, index) => new LayoutPlaceholder(index, size));
    return new Layout("", new PageTypes([LEFT, RIGHT]), placeholders);
  }

  getId(): string {
    return this.id;
  }

  getPageTypes(): PageTypes {
    return this.pageTypes;
  }

  getPlaceholderCount(): number {
    return this.placeholders.length;
  }
}

/** The page types that a request admits. */
export class Filter {
  constructor(private readonly pageTypes: PageTypes) {}

  static of(...types: readonly PageType[]): Filter {
    return new Filter(new PageTypes(types));
  }

  getPageTypes(): PageTypes {
    return this.pageTypes;
  }

  admits(layout: Layout): boolean {
    return this.pageTypes.sharesPageTypes(layout.getPageTypes());
  }

  toString(): string {
    return this.pageTypes.toString();
  }
}
