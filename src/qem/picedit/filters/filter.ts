export interface FilterOption {
  value: number;
}

export interface Borders {
  readonly min: number;
  readonly max: number;
}

export interface FilterRecord {
  readonly type: string;
  readonly options?: Readonly<Record<string, FilterOption>>;
}

/** Changes the colours of a picture. Every option is 0 by default, where it changes nothing. */
export abstract class Filter<Name extends string = string> extends nuvel.Object {
  /** Names the kind in stored forms. */
  abstract readonly type: string;
  readonly options = {} as Record<Name, FilterOption>;

  constructor(options: Partial<Record<Name, FilterOption>> = {}) {
    super();
    for (const name of Object.keys(this.getBorders()) as Name[]) {
      this.options[name] = { value: Number(options[name]?.value) || 0 };
    }
  }

  /** Works in place. The pixel array itself rounds half to even and clamps. */
  abstract execute(image: ImageData): true;

  abstract getBorders(): Readonly<Record<Name, Borders>>;

  numericValueWithinBorders(value: number, min: number, max: number): number {
    return nuvel.math.clamp(Number(value) || 0, min, max);
  }

  /** Within its borders. */
  getOptionValue(name: Name): number {
    const { min, max } = this.getBorders()[name];
    return this.numericValueWithinBorders(this.options[name].value, min, max);
  }

  setOptionValue(name: Name, value: number): void {
    if (value === this.options[name].value) return;
    this.options[name].value = value;
    this.change();
  }

  /** A filter without options has no setting in which it does nothing. */
  hasDefaultSetting(): boolean {
    const options = Object.values<FilterOption>(this.options);
    return options.length > 0 && options.every(({ value }) => value === 0);
  }

  toObject(): FilterRecord {
    return { type: this.type, options: nuvel.clone(this.options, true) };
  }
}

const SIGNED: Borders = { min: -100, max: 100 };
const PERCENT: Borders = { min: 0, max: 100 };

/** Luminance weights. */
const [RED, GREEN, BLUE] = [0.3086, 0.6094, 0.082];

export class GreyFilter extends Filter<never> {
  readonly type = "grey";

  getBorders() {
    return {};
  }

  execute({ data }: ImageData): true {
    for (let i = 0; i < data.length; i += 4) {
      const grey = RED * data[i] + GREEN * data[i + 1] + BLUE * data[i + 2];
      data[i] = data[i + 1] = data[i + 2] = grey;
    }
    return true;
  }
}

export class SepiaFilter extends Filter<never> {
  readonly type = "sepia";

  getBorders() {
    return {};
  }

  execute({ data }: ImageData): true {
    for (let i = 0; i < data.length; i += 4) {
      const r = data[i];
      const g = data[i + 1];
      const b = data[i + 2];
      data[i] = 0.393 * r + 0.769 * g + 0.189 * b;
      data[i + 1] = 0.349 * r + 0.686 * g + 0.168 * b;
      data[i + 2] = 0.272 * r + 0.534 * g + 0.131 * b;
    }
    return true;
  }
}

export class AdjustFilter extends Filter<"brighten" | "contrast" | "saturation"> {
  readonly type = "adjust";

  getBorders() {
    return { brighten: SIGNED, contrast: SIGNED, saturation: SIGNED };
  }

  execute({ data }: ImageData): true {
    const offset = (this.getOptionValue("brighten") / 100) * 255 - 128;
    const contrast = (this.getOptionValue("contrast") / 100) * 255;
    const factor = (259 * (contrast + 255)) / (255 * (259 - contrast));
    const saturation = (this.getOptionValue("saturation") + 100) / 100;
    for (let i = 0; i < data.length; i += 4) {
      const r = factor * (data[i] + offset) + 128;
      const g = factor * (data[i + 1] + offset) + 128;
      const b = factor * (data[i + 2] + offset) + 128;
      const grey = (RED * r + GREEN * g + BLUE * b) * (1 - saturation);
      data[i] = grey + saturation * r;
      data[i + 1] = grey + saturation * g;
      data[i + 2] = grey + saturation * b;
    }
    return true;
  }
}

export class ColorizeFilter extends Filter<"red" | "green" | "blue" | "tint"> {
  readonly type = "colorize";

  getBorders() {
    return { red: PERCENT, green: PERCENT, blue: PERCENT, tint: PERCENT };
  }

  execute({ data }: ImageData): true {
    const tint = this.getOptionValue("tint") / 100;
    const [red, green, blue] = (["red", "green", "blue"] as const).map(
      (name) => (this.getOptionValue(name) / 100) * 255 * tint,
    );
    for (let i = 0; i < data.length; i += 4) {
      data[i] = data[i] * (1 - tint) + red;
      data[i + 1] = data[i + 1] * (1 - tint) + green;
      data[i + 2] = data[i + 2] * (1 - tint) + blue;
    }
    return true;
  }
}
