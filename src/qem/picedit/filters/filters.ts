import {
  AdjustFilter,
  ColorizeFilter,
  Filter,
  type FilterRecord,
  GreyFilter,
  SepiaFilter,
} from "./filter";

/** Filters or their records: prints keep the records, so that a cart is read without this script. */
export type FiltersSource = readonly object[] | null | undefined;

const kinds = new Map<string, new (options: FilterRecord["options"]) => Filter>([
  ["grey", GreyFilter],
  ["sepia", SepiaFilter],
  ["adjust", AdjustFilter],
  ["colorize", ColorizeFilter],
]);

function copyFilter(source: object): Filter {
  const { type, options } = source instanceof Filter ? source.toObject() : (source as FilterRecord);
  const Kind = kinds.get(type);
  if (!Kind) throw new nuvel.TypeError(`Unknown picture filter: ${type}`);
  return new Kind(options ?? {});
}

const adjust = (brighten: number, contrast: number, saturation: number) =>
  new AdjustFilter({
    brighten: { value: brighten },
    contrast: { value: contrast },
    saturation: { value: saturation },
  });

const colorize = (red: number, green: number, blue: number, tint: number) =>
  new ColorizeFilter({
    red: { value: red },
    green: { value: green },
    blue: { value: blue },
    tint: { value: tint },
  });

/** The filters of a picture, in the order in which they run. */
export class Filters extends Array<Filter> {
  /** `map`, `filter` and the like give plain lists. */
  static override get [Symbol.species](): ArrayConstructor {
    return Array;
  }

  /** Always an independent copy. */
  static fromObject(source: FiltersSource): Filters {
    return new Filters().fromObject(source);
  }

  fromObject(source: FiltersSource): this {
    this.splice(0, this.length, ...Array.from(source ?? [], copyFilter));
    return this;
  }

  get defaultFilters(): Record<string, Filter[]> {
    return this.setupDefaultFilters();
  }

  /**
   * The presets of the older editors by name, made anew: sliders change the filters that they are given. The name, in
   * small letters and without spaces, also ends the key of its text (`app.pictureEditor.defaultFilter.NAME`). The newer
   * editors have a table of their own.
   */
  setupDefaultFilters(): Record<string, Filter[]> {
    return {
      "No Filter": [],
      "Black and White": [new GreyFilter(), adjust(0, 11, 0)],
      Sepia: [new SepiaFilter(), adjust(0, 0, -60)],
      Brighter: [adjust(16, 4, 0)],
      Darker: [adjust(-14, 0, 0)],
      Colorful: [adjust(0, 12, 45)],
      Moody: [adjust(0, 0, -30)],
      "High Contrast": [adjust(0, 28, 0)],
      "Low Contrast": [adjust(4, -10, 0)],
      Warmer: [adjust(7, 6, 0), colorize(27, 0, 0, 16)],
      Cooler: [adjust(4, 9, 0), colorize(33, 49, 100, 18)],
      "Stylish Pink": [adjust(3, 12, -10), colorize(100, 79, 100, 34)],
      "Stylish Green": [adjust(-1, 26, -29), colorize(16, 55, 39, 33)],
    };
  }

  isEmpty(): boolean {
    return this.length === 0;
  }

  execute(image: ImageData): void {
    for (const filter of this) filter.execute(image);
  }

  removeFilterWithDefaultSetting(): this {
    this.splice(0, this.length, ...this.filter((filter) => !filter.hasDefaultSetting()));
    return this;
  }

  clone(): Filters {
    return Filters.fromObject(this);
  }

  toObject(): FilterRecord[] {
    return this.map((filter) => filter.toObject());
  }
}

/** Equal for lists that do the same. */
export function getFiltersKey(source: FiltersSource): string {
  return source?.length ? JSON.stringify(nuvel.toObject(source)) : "";
}
