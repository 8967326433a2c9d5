import type { ImageCache } from "@/imagecache/ImageCache";
import type { Color } from "@/zirca/Color";
import { type AnyCanvasContext2D, waitForImage } from "@/zirca/graphics";
import type { AffineTransform } from "@/zirca/math/AffineTransform";
import { Insets } from "@/zirca/math/Insets";
import { equals } from "@/zirca/object";
import { SizedNode } from "../scene/SizedNode";
import type { CodeModel } from "./CodeModel";

/** Draws a code in the node's size, within a padding and over a background. */
export abstract class CodeNode<Model extends CodeModel> extends SizedNode {
  private model: Model | null = null;
  private backgroundColor: Color | null = null;
  private padding = Insets.NONE;

  constructor(
    width: number,
    height: number,
    model: Model | null,
    /** What could not be rendered, in log messages. */
    private readonly title: string,
  ) {
    super(width, height);
    this.setModel(model);
  }

  protected getModel(): Model | null {
    return this.model;
  }

  protected setModel(model: Model | null): this {
    if (model === this.model) return this;
    this.model?.onChanged.disconnect(this.invalidate, this);
    this.model = model;
    model?.onChanged.connect(this.invalidate, this);
    this.invalidate();
    return this;
  }

  getBackgroundColor(): Color | null {
    return this.backgroundColor;
  }

  setBackgroundColor(color: Color | null): this {
    if (equals(color, this.backgroundColor)) return this;
    this.backgroundColor = color;
    this.invalidate();
    return this;
  }

  getPadding(): Insets {
    return this.padding;
  }

  setPadding(padding: Insets): this {
    if (padding.equals(this.padding)) return this;
    this.padding = padding;
    this.invalidate();
    return this;
  }

  /** A code that can't be rendered is reported and left out. */
  override draw(context: AnyCanvasContext2D, transform: AffineTransform): boolean {
    if (this.model === null) return true;
    context.save();
    try {
      transform.apply(context);
      this.drawBackground(context);
      if (this.model.loadResources() !== null) return false;
      const image = this.model.getImage();
      if (!image.complete) return false;
      this.getEffectiveShadow()?.apply(context, transform);
      this.drawSymbol(context, transform, image);
    } catch (error) {
      console.error(`Unable to render ${this.title}: ${error}`);
    } finally {
      context.restore();
    }
    return true;
  }

  override preload(
    _transform: AffineTransform,
    _imageCache: ImageCache,
    promises: Promise<unknown>[],
  ): void {
    if (this.model !== null) promises.push(loadImage(this.model));
  }

  protected drawSymbol(
    context: AnyCanvasContext2D,
    _transform: AffineTransform,
    image: HTMLImageElement,
  ): void {
    const { padding } = this;
    const width = this.getWidth() - padding.getHorizontal();
    const height = this.getHeight() - padding.getVertical();
    if (width <= 0 || height <= 0) return;
    const left = padding.getLeft() - this.getWidth() / 2;
    const top = padding.getTop() - this.getHeight() / 2;
    context.drawImage(image, left, top, width, height);
  }

  private drawBackground(context: AnyCanvasContext2D): void {
    if (this.backgroundColor === null) return;
    const width = this.getWidth();
    const height = this.getHeight();
    context.fillStyle = this.backgroundColor.toRGBA().toCSS();
    context.fillRect(-width / 2, -height / 2, width, height);
  }
}

async function loadImage(model: CodeModel): Promise<void> {
  await model.loadResources();
  await waitForImage(model.getImage());
}
