import type { ImageCache } from "@/imagecache/ImageCache";
import type { AnyCanvasContext2D } from "@/zirca/graphics";
import type { AffineTransform } from "@/zirca/math/AffineTransform";
import type { Polygon2 } from "../geometry/Polygon2";
import { AlignedNode } from "../scene/AlignedNode";
import { ImageNode } from "../shape/ImageNode";
import type { DocumentLayout } from "./DocumentLayout";
import type { TextDocument } from "./TextDocument";
import { TextImageLoader } from "./TextImageLoader";

/** Of the image before the text can be measured. Without a size it would never be asked for. */
const START_SIZE = 512;

/**
 * Draws a text from its origin to its width and height: as an image of it, or letter by letter, which
 * is slower but follows every change at once and is sharp in every size.
 */
export class TextNode extends AlignedNode {
  private documentLayout: DocumentLayout | null = null;
  /** Null when letters are drawn directly. */
  private imageNode: ImageNode<DocumentLayout> | null = null;
  /** Whether the bounds are those of the text, and not from before its fonts were there. */
  private measured = false;
  /** The state of the text whose fonts were last asked for, and whether they failed to load. */
  private fontLoadId: string | null = null;
  private fontsFailed = false;

  constructor(documentLayout: DocumentLayout | null = null, directDraw = false) {
    super();
    if (!directDraw) this.createImageNode();
    this.setDocumentLayout(documentLayout);
  }

  isDirectDraw(): boolean {
    return this.imageNode === null;
  }

  setDirectDraw(directDraw: boolean): void {
    if (directDraw === this.isDirectDraw()) return;
    if (directDraw) {
      this.imageNode?.remove();
      this.imageNode = null;
    } else {
      this.createImageNode();
    }
  }

  getDocumentLayout(): DocumentLayout | null {
    return this.documentLayout;
  }

  setDocumentLayout(documentLayout: DocumentLayout | null): void {
    if (documentLayout === this.documentLayout) return;
    this.documentLayout?.onChange.disconnect(this.handleChange, this);
    this.documentLayout = documentLayout;
    this.imageNode?.setSource(documentLayout);
    documentLayout?.onChange.connect(this.handleChange, this);
    this.handleChange();
  }

  getDocument(): TextDocument | null {
    return this.documentLayout?.getDocument() ?? null;
  }

  /** Null while the text can't be measured, because its fonts are not loaded. */
  getReadyDocumentLayout(): DocumentLayout | null {
    return this.getDocument()?.hasFontMetrics() ? this.documentLayout : null;
  }

  override getWidth(): number {
    return this.getReadyDocumentLayout()?.getWidth() ?? 0;
  }

  override getHeight(): number {
    return this.getReadyDocumentLayout()?.getHeight() ?? 0;
  }

  override updateBoundsPolygon(polygon: Polygon2): void {
    const layout = this.getReadyDocumentLayout();
    this.measured = layout !== null;
    if (layout !== null) polygon.setRectangle(layout.getBounds());
  }

  override update(): void {
    const layout = this.getReadyDocumentLayout();
    if (layout !== null) {
      if (!this.measured) this.handleFontsArrival();
      const bounds = layout.getBounds();
      this.placeImage(bounds.getX(), bounds.getY(), bounds.getWidth(), bounds.getHeight());
    } else if (this.documentLayout !== null) {
      // Its first line, roughly: what stands there if the fonts can't be loaded.
      const width = Math.min(this.documentLayout.getWidth() || START_SIZE, START_SIZE);
      const lineHeight = this.documentLayout.getDocument().getSmallestFontSize();
      this.placeImage(0, 0, width, Math.min(width, lineHeight));
    }
  }

  override draw(context: AnyCanvasContext2D, transform: AffineTransform): boolean {
    if (this.imageNode !== null || this.documentLayout === null) return true;
    const layout = this.getReadyDocumentLayout();
    if (layout === null) return this.loadFonts(this.documentLayout);
    context.save();
    transform.apply(context);
    this.getEffectiveShadow()?.apply(context, transform);
    layout.draw(context);
    context.restore();
    return true;
  }

  override preload(
    _transform: AffineTransform,
    _imageCache: ImageCache,
    promises: Promise<unknown>[],
  ): void {
    const document = this.getDocument();
    if (document !== null && !document.hasFontMetrics()) promises.push(document.loadFontMetrics());
  }

  private createImageNode(): void {
    const loader = TextImageLoader.getInstance();
    this.imageNode = new ImageNode(START_SIZE, START_SIZE, loader, this.documentLayout);
    this.appendChild(this.imageNode);
  }

  private placeImage(x: number, y: number, width: number, height: number): void {
    if (this.imageNode === null) return;
    this.imageNode.setSize(width, height);
    this.imageNode.getTransform().setTranslate(x + width / 2, y + height / 2);
  }

  /** Returns whether there is nothing more to wait for, because it has failed. */
  private loadFonts(layout: DocumentLayout): boolean {
    const id = layout.getCacheId();
    // After a change the text may have other fonts.
    if (id !== this.fontLoadId) {
      this.fontLoadId = id;
      this.fontsFailed = false;
      layout
        .getDocument()
        .loadFontMetrics()
        .catch((error: unknown) => {
          console.error(`Unable to load the fonts of a text: ${error}`);
          if (id === this.fontLoadId) this.fontsFailed = true;
        });
    }
    return this.fontsFailed;
  }

  private handleFontsArrival(): void {
    this.invalidateBounds();
    // The image has failed if the fonts could not be loaded at first.
    if (this.imageNode?.getError()) this.scene?.getImageCache().removeErrors();
  }

  private handleChange(): void {
    this.invalidateBounds();
    this.invalidate();
  }
}
