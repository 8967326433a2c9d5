/*
 * Describes, as types only, what a shop shows: pictures and other media, a tree of views that
 * follows the chosen options, and the portfolio with its navigation pages. Readers narrow the two
 * unions by the literal in `type`, after which the compiler knows the remaining fields. A
 * portfolio lists products directly and may also hold pages, whose items can carry products of the
 * same record type. Nothing here is checked at run time, so a record is only as good as the answer
 * it was read from.
 */
import type { ProductPriceRecord } from "./catalogue";
import type { OptionChoice, SizeRecord } from "./values";

/**
 * Named apart from the union below because `presentationModelImage` of a product accepts this kind
 * alone.
 */
export interface PresentationImageRecord {
  readonly type: "IMAGE";
  readonly id: string;
  readonly global: boolean;
  /** Relative, without a leading slash, with %WIDTH%, %HEIGHT% and %SCALE% to be filled in. */
  readonly url: string;
  readonly maxWidth: number;
  readonly maxHeight: number;
}

export type PresentationResourceRecord =
  | PresentationImageRecord
  | {
      readonly type: "VAR_IMAGE";
      readonly global: boolean;
      /**
       * Each of the three may be null on its own, and the type even allows all of them to be, so a
       * reader must be able to go on without a URL.
       */
      readonly smallUrl: string | null;
      readonly mediumUrl: string | null;
      readonly largeUrl: string | null;
    }
  | {
      readonly type: "DEVICE_SPECIFIC_IMAGE";
      readonly global: boolean;
      readonly phoneUrl: string;
      readonly desktopUrl: string;
    }
  | { readonly type: "YOUTUBE_VIDEO"; readonly global: boolean; readonly videoId: string }
  | {
      readonly type: "STENCIL";
      readonly global: boolean;
      readonly backgroundUrl: string | null;
      readonly cutmaskUrl: string | null;
      readonly overlayUrl: string | null;
      /** Pixels, as are the centre and the size of the design area. */
      readonly viewportSize: SizeRecord;
      /**
       * The centre, not the top left corner: with x = 200 and a width of 100 the area reaches from
       * 150 to 250 before it is rotated.
       */
      readonly position: { readonly x: number; readonly y: number };
      readonly size: SizeRecord;
      /** Radians. */
      readonly rotation: number;
    }
  | { readonly type: "VIEW_BACKGROUND"; readonly global: boolean; readonly url: string };

/** Resources by locale; "c" holds for every locale without one of its own. */
export type LocalizedPresentationRecord = Readonly<Record<string, PresentationResourceRecord>>;

/**
 * A choice is the path from the root: a child for one option's value, below it a child for the
 * next option's value, and so on. A node without children ends the path.
 */
export interface PresentationNodeRecord {
  /** Option and value that lead to this node; absent at the root. */
  readonly productOptionName?: string;
  readonly productOptionValue?: string;
  /**
   * Each entry is one resource in its locales. Two entries are therefore two resources, not two
   * translations of one.
   */
  readonly resources: readonly LocalizedPresentationRecord[];
  readonly children: readonly PresentationNodeRecord[];
}

export interface PresentationModelRecord {
  readonly metaData: Readonly<Record<string, unknown>>;
  readonly rootNode: PresentationNodeRecord;
}

export type NavPathItemRecord =
  | { readonly type: "PAGE"; readonly title: string; readonly pageId: string }
  | {
      readonly type: "PRODUCT";
      readonly title: string;
      readonly productId: number;
      /**
       * Text, unlike the `preselectedOptions` of a product, which are a record of ids.
       */
      readonly options: string;
    };

export interface ShopProductRecord {
  readonly productId: number;
  readonly title: string;
  readonly tags: readonly string[];
  readonly preselectedOptions: OptionChoice;
  readonly presentationModelImage: PresentationImageRecord;
  /** The preselected options as JSON text in double quotes. */
  readonly urlParameters: string;
  readonly productPrice: ProductPriceRecord;
  /**
   * May be null, whereas the trail of a page is always a list.
   */
  readonly breadCrumbItems: readonly NavPathItemRecord[] | null;
}

/**
 * The type doesn't tie the nullable fields to a value of `type`. Having checked for "PRODUCT",
 * code still has to check `shopProducts` for null.
 */
export interface NavPageItemRecord {
  readonly type: "NAV_PAGE" | "PRODUCT" | "TAG_PRODUCTS" | "TAG_PRINTS";
  readonly grid12Width: number;
  readonly title: string;
  readonly presentationResource: PresentationResourceRecord | null;
  readonly price: ProductPriceRecord | null;
  readonly pageId: string | null;
  readonly tag: string | null;
  readonly shopProducts: readonly ShopProductRecord[] | null;
  readonly url: string | null;
}

export interface NavPageRecord {
  readonly pageId: string;
  readonly title: string;
  readonly pageItems: readonly NavPageItemRecord[];
  readonly headImagePresentationResource: PresentationResourceRecord | null;
  readonly metaData: Readonly<Record<string, unknown>>;
  readonly breadCrumbItems: readonly NavPathItemRecord[];
}

export interface ShopPortfolioRecord {
  readonly metaData: Readonly<Record<string, unknown>>;
  readonly items: readonly ShopProductRecord[];
  readonly tagProductIds: Readonly<Record<string, readonly number[]>>;
  readonly optionValues: Readonly<Record<string, readonly string[]>>;
  readonly shopNavigation: {
    /**
     * Refers to a page by id. The type can't promise that `pages` has it, so a search may find
     * nothing.
     */
    readonly menuPageId: string;
    readonly pages: readonly NavPageRecord[];
  } | null;
}
