import type { Color } from "@/zirca/Color";
import { type Equatable, isEqual } from "@/zirca/protocols";
import { type Signal, signal } from "@/zirca/Signal";

/** What barcodes and QR codes have in common: data in a colour, drawn once until something changes. */
export abstract class CodeModel implements Equatable {
  @signal readonly onChanged!: Signal<this>;

  private image: HTMLImageElement | null = null;

  constructor(
    private data: string,
    private color: Color,
  ) {}

  protected abstract render(): HTMLImageElement;

  /** Compares the rest with a model of the same class. */
  protected abstract hasSameSettings(other: this): boolean;

  getData(): string {
    return this.data;
  }

  setData(data: string): this {
    if (data === this.data) return this;
    this.data = data;
    return this.change();
  }

  getColor(): Color {
    return this.color;
  }

  setColor(color: Color): this {
    if (color.equals(this.color)) return this;
    this.color = color;
    return this.change();
  }

  /** Completes when `getImage` has all that it draws with; null when nothing is missing. */
  loadResources(): Promise<unknown> | null {
    return null;
  }

  /** The symbol. It may still be loading. */
  getImage(): HTMLImageElement {
    this.image ??= this.render();
    return this.image;
  }

  equals(other: unknown): boolean {
    return isEqual<CodeModel>(
      this,
      other,
      (model) =>
        model.constructor === this.constructor &&
        model.data === this.data &&
        model.color.equals(this.color) &&
        this.hasSameSettings(model as this),
    );
  }

  protected change(): this {
    this.image = null;
    this.onChanged.emit(this);
    return this;
  }
}
