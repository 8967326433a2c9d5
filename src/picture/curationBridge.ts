// What the iOS container adds to `_osx` for curation.

/** A picture of the photo library. */
export interface Asset {
  readonly vrimage: {
    readonly id: string;
    readonly name: string;
    /** Upright, in pixels. */
    readonly dimensionX: number;
    readonly dimensionY: number;
    readonly filesize: number;
    /** Milliseconds since 1970, as is `lastModified`. */
    readonly exifDate?: number | null;
    readonly lastModified: number;
    readonly mimeType: string;
  };
}

export interface CurationEvent {
  readonly id: number;
  readonly assets: readonly Asset[];
  /** Milliseconds since 1970. */
  readonly start?: number;
  readonly end?: number;
  readonly classificationTags: readonly string[];
}

export interface GeoTags {
  /** Countries or regions. */
  readonly geoTagsHigherLevel: readonly string[];
  readonly geoTags: readonly string[];
}

export interface PhotobookSuggestion {
  readonly coverAsset: Asset;
  readonly assets: readonly Asset[];
}

export type BatteryState = "Unknown" | "Unplugged" | "Charging" | "Full";

export interface BatteryInfo {
  /** From 0 to 1. */
  readonly batteryLevel: number;
  readonly batteryState: BatteryState;
}

/** Hears fractions from 0 to 1. */
export type Progress = (fraction: number) => void;

type Operation<Args extends unknown[], Values extends unknown[]> = (
  ...args: [...Args, onSuccess: (...values: Values) => void, onError: (error: unknown) => void]
) => void;

export interface CurationBridge {
  readonly storyoCuration: {
    readonly getCollections: Operation<[progress: Progress], [readonly CurationEvent[]]>;
    readonly getCollectionsById: Operation<[ids: readonly number[]], [readonly CurationEvent[]]>;
    readonly getPhotoBookForCollections: Operation<
      [ids: readonly number[], settings: object, min: number, max: number, progress: Progress],
      [PhotobookSuggestion]
    >;
    readonly getGeoTagsForEvent: Operation<[id: number], [GeoTags]>;
    readonly cancelGeoTagsForEvent: Operation<[id: number], [unknown]>;
    readonly getBatteryInfo: Operation<[], [BatteryInfo]>;
    /** Ends the running analysis. */
    cancelRequest(): void;
  };
  readonly picture: {
    /** Resolves with the URL of a file; with the flag, of one that shows the picture upright. */
    readonly loadImage: Operation<[id: string, size: number, upright: boolean], [string]>;
  };
}
