/*
 * Types and constants for a tree of albums and pictures and for the functions offered on its
 * nodes. A node can hold its child nodes and its functions, a function the parameters to be filled
 * in, and a result the items that were changed and in what respect. Nodes of all kinds share one
 * record, so fields that suit only some kinds are optional.
 */
import type { ServerPictureRecord } from "./pictures";

/** Albums may have any other type. */
export const NodeType = {
  ALBUM_SERVICE: "ALBUM_SERVICE",
  ACCOUNT: "ACCOUNT",
  ALBUM: "ALBUM",
  ALBUM_ITEM: "ALBUM_ITEM",
  SHARING_ITEM: "SHARING_ITEM",
} as const;

/** What a function has changed about an item. */
export const Modality = { DATA: "DATA", CONTENT: "CONTENT", META_DATA: "META_DATA" } as const;
/**
 * Derived from the constant of the same name, so one import serves as value and as type, and a new
 * member above widens the type by itself.
 */
export type Modality = (typeof Modality)[keyof typeof Modality];

export const QEM_FUNCTION = "QEM_FUNCTION";

export const ParameterType = {
  TEXT: "TEXT",
  PASSWORD: "PASSWORD",
  BUTTON: "BUTTON",
  BROWSER_LINK: "BROWSER_LINK",
} as const;

export const ResultState = { SUCCESS: "SUCCESS", WARNING: "WARNING", ERROR: "ERROR" } as const;

export interface NamedTextRecord {
  readonly name: string;
  readonly text: string;
}

export interface ParameterRecord {
  /**
   * Any string is allowed, not just those of `ParameterType`, so code that branches on it needs a
   * default case.
   */
  readonly type: string;
  readonly name: string;
  readonly title: string;
  readonly description?: string | null;
  readonly userValue?: string | null;
  readonly userValues?: readonly string[] | null;
  readonly validationRegExp?: string | null;
  readonly predefinedValues?: readonly NamedTextRecord[] | null;
  readonly required?: boolean;
}

export interface FunctionRecord {
  readonly type: string;
  readonly functionClass: string;
  readonly title: string;
  readonly description?: string | null;
  readonly registryKey: string;
  readonly sourceId?: string | null;
  readonly parameterGroups?: unknown;
  readonly parameterNames?: readonly string[] | null;
  readonly parameters?: readonly ParameterRecord[] | null;
  readonly dialogFields?: unknown;
  readonly dialogFunction?: unknown;
  readonly progressParams?: unknown;
  /** It is posted to the secure URL. */
  readonly secure?: boolean;
}

export interface NodeThumbnailRecord {
  readonly width: number;
  readonly height: number;
  readonly url: string;
}

export interface NodeRecord {
  readonly itemId: string;
  readonly type: string;
  readonly title: string | null;
  readonly description?: string | null;
  readonly sortIndex?: number;
  readonly childItemsCount?: number;
  /** The children that have children of their own. */
  readonly foldableChildItemsCount?: number;
  readonly functions?: readonly FunctionRecord[] | null;
  readonly metaData?: readonly NamedTextRecord[] | null;
  readonly thumbnails?: readonly NodeThumbnailRecord[] | null;
  readonly serviceId: string;
  /**
   * Nothing ties this to `childItemsCount`: the list may be absent or null while the count is
   * above zero.
   */
  readonly subNodes?: readonly NodeRecord[] | null;
  readonly selected?: boolean;
  /** Of album items. */
  readonly picture?: ServerPictureRecord | null;
  readonly uploaded?: boolean;
  /** Of services. */
  readonly implName?: string;
}

export interface ModifiedItemRecord {
  readonly itemType: string;
  readonly modality: Modality;
  readonly itemId: string;
}

export interface FunctionResultRecord {
  /**
   * A plain string, so the compiler won't notice a misspelt state; compare with the members of
   * `ResultState`.
   */
  readonly state: string;
  /** May hold markup. */
  readonly message?: string | null;
  readonly modifiedItems?: readonly ModifiedItemRecord[] | null;
}
