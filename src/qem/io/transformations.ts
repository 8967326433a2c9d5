import { Dimension } from "@/nuvel/core/geometry";
import { type ListenerList, listOf } from "@/nuvel/core/listener-list";
import { register } from "@/nuvel/core/registry";
import type { ServerPictureRecord } from "../records/pictures";

export const ColorMode = {
  NORMAL: "NORMAL",
  GRAYSCALE: "GRAYSCALE",
  SEPIA: "SEPIA",
  CUSTOM: "CUSTOM",
} as const;
export type ColorMode = (typeof ColorMode)[keyof typeof ColorMode];

type Parameters = Readonly<Record<string, string | null>>;

/** One entry of the operation text, such as "filter=adjusthsb,hue=0". */
export interface Transformation {
  readonly name: string;
  readonly value: string | null;
  readonly params: Parameters;
}

type TransformationsRecord = NonNullable<ServerPictureRecord["transformations"]>;

/** This hue stands for "as photographed". */
const UNCHANGED_HUE = "-1.0";

/** What the server does to a picture before it delivers it. */
export class PictureTransformations {
  static {
    register(this, "qem.io.PictureTransformations");
  }

  static readonly COLORMODE_NORMAL = ColorMode.NORMAL;
  static readonly COLORMODE_GRAYSCALE = ColorMode.GRAYSCALE;
  static readonly COLORMODE_SEPIA = ColorMode.SEPIA;
  static readonly COLORMODE_CUSTOM = ColorMode.CUSTOM;

  /** The operation text taken apart; null until somebody asks. */
  private entries: readonly Transformation[] | null = null;

  constructor(
    private imageOperation: string,
    private readonly physicalSize: Dimension,
  ) {}

  onChanged(): ListenerList<this> {
    return listOf(this, "onChanged");
  }

  /** For operations that turn or cut the picture. The colour filters, which are all there are, don't. */
  onLogicalSizeChanged(): ListenerList<this> {
    return listOf(this, "onLogicalSizeChanged");
  }

  getImageOperation(): string {
    return this.imageOperation;
  }

  /** In pixels, before the operations. */
  getPhysicalSize(): Dimension {
    return this.physicalSize;
  }

  /** In pixels, after the operations. */
  getLogicalSize(): Dimension {
    return this.physicalSize;
  }

  getTransformation(name: string, value: string | null): Transformation | undefined {
    return this.decompile().find((entry) => entry.name === name && entry.value === value);
  }

  setTransformation(name: string, value: string | null, params?: Parameters): this {
    this.put(name, value, params);
    return this.change();
  }

  removeTransformation(name: string, value: string | null): this {
    this.drop(name, value);
    return this.change();
  }

  removeParameter(name: string, value: string | null, key: string, dropEmpty = false): this {
    this.dropParameter(name, value, key, dropEmpty);
    return this.change();
  }

  getColorMode(): ColorMode {
    if (this.getTransformation("filter", "sepia")) return ColorMode.SEPIA;
    if (this.getTransformation("filter", "grayscale")) return ColorMode.GRAYSCALE;
    return this.hasCustomHue() ? ColorMode.CUSTOM : ColorMode.NORMAL;
  }

  setColorMode(mode: ColorMode): this {
    const oldMode = this.getColorMode();
    for (const [filterMode, filter] of [
      [ColorMode.GRAYSCALE, "grayscale"],
      [ColorMode.SEPIA, "sepia"],
    ] as const) {
      if (mode === filterMode) this.put("filter", filter);
      else this.drop("filter", filter);
    }
    if (mode !== ColorMode.CUSTOM) {
      this.dropParameter("filter", "adjusthsb", "hue", true);
    } else if (!this.hasCustomHue()) {
      const params = this.getTransformation("filter", "adjusthsb")?.params;
      this.put("filter", "adjusthsb", { ...params, hue: "0" });
    }
    // A picture whose colours were reset says so, until it is set to normal once more.
    if (oldMode !== ColorMode.NORMAL && mode === ColorMode.NORMAL) this.put("filter", "noop");
    else this.drop("filter", "noop");
    return this.change();
  }

  private hasCustomHue(): boolean {
    const hue = this.getTransformation("filter", "adjusthsb")?.params["hue"];
    return hue !== undefined && hue !== UNCHANGED_HUE;
  }

  decompile(): readonly Transformation[] {
    this.entries ??= this.imageOperation.split("&").filter(Boolean).map(parseTransformation);
    return this.entries;
  }

  change(): this {
    this.onChanged().trigger(this);
    return this;
  }

  private put(name: string, value: string | null, params?: Parameters): void {
    const existing = this.getTransformation(name, value);
    const entry = { name, value, params: params ?? existing?.params ?? {} };
    const entries = this.decompile();
    this.compile(
      existing ? entries.map((old) => (old === existing ? entry : old)) : [...entries, entry],
    );
  }

  private drop(name: string, value: string | null): void {
    const existing = this.getTransformation(name, value);
    if (existing) this.compile(this.decompile().filter((entry) => entry !== existing));
  }

  private dropParameter(name: string, value: string | null, key: string, dropEmpty: boolean): void {
    const existing = this.getTransformation(name, value);
    if (!existing) return;
    const { [key]: _, ...params } = existing.params;
    if (dropEmpty && Object.keys(params).length === 0) this.drop(name, value);
    else this.put(name, value, params);
  }

  private compile(entries: readonly Transformation[]): void {
    this.entries = entries;
    this.imageOperation = entries.map(formatTransformation).join("&");
  }

  clone(): PictureTransformations {
    return new PictureTransformations(this.imageOperation, this.physicalSize);
  }

  equals(other: unknown): boolean {
    return (
      other instanceof PictureTransformations &&
      this.imageOperation === other.imageOperation &&
      this.physicalSize.equals(other.physicalSize)
    );
  }

  toObject(): TransformationsRecord {
    return { imageOperation: this.imageOperation, physicalSize: this.physicalSize.toObject() };
  }

  static fromObject(record: TransformationsRecord): PictureTransformations {
    return new PictureTransformations(
      record.imageOperation ?? "",
      Dimension.fromObject(record.physicalSize),
    );
  }

  toJSON(): TransformationsRecord {
    return this.toObject();
  }

  static fromJSON(record: TransformationsRecord): PictureTransformations {
    return PictureTransformations.fromObject(record);
  }
}

function parseTransformation(text: string): Transformation {
  const [name, rest] = splitAt(text, "=");
  if (!rest) return { name, value: null, params: {} };
  const [value, ...parameters] = rest.split(",") as [string, ...string[]];
  const params: Record<string, string | null> = {};
  for (const parameter of parameters) {
    const [key, parameterValue] = splitAt(parameter, "=");
    // Of two with the same key the first counts.
    if (!Object.hasOwn(params, key)) params[key] = parameterValue;
  }
  return { name, value, params };
}

function splitAt(text: string, separator: string): [string, string | null] {
  const index = text.indexOf(separator);
  return index < 0 ? [text, null] : [text.slice(0, index), text.slice(index + 1)];
}

function formatTransformation({ name, value, params }: Transformation): string {
  const pair = (key: string, text: string | null) => (text === null ? key : `${key}=${text}`);
  const parameters = Object.entries(params).map(([key, text]) => pair(key, text));
  return [pair(name, value), ...parameters].join(",");
}
