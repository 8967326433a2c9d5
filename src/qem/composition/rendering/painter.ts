import { ClipartElement } from "../elements/clipart-element";
import type { Element } from "../elements/element";
import { PictureElement } from "../elements/picture-element";
import { SvgImageElement } from "../elements/svg-image-element";
import type { View } from "../model/view";
import type { ViewResource } from "../model/view-resource";
import type { Page } from "../page/page";
import { TextElement } from "../text/text-element";
import { getTileArea, type ImageRequests, isOffline } from "./image-requests";
import { drawError, drawLoading, drawPlaceholder, drawSnapOutline } from "./marks";
import { rendererConfig } from "./renderer-config";
import { drawWarningIcon } from "./warning";

type Context = CanvasRenderingContext2D;
type DecoEffect = qem.resources.DecoEffect | null;

export interface PaintSettings {
  showPlaceholders: boolean;
  showWarnings: boolean;
  snapElement: Element | null;
  croppingElement: Element | null;
}

/** Pictures are cut to their masks here. */
let scratch: Context | null = null;

/** A load that fails is remembered by the resource service, and shows as an error mark in a later pass. */
const ignore = () => {};

/** One drawing pass. Every method returns whether what it drew is final. */
export class Painter {
  constructor(
    private readonly context: Context,
    /** Canvas pixels for one millimetre. */
    private readonly zoom: number,
    private readonly images: ImageRequests,
    private readonly settings: Readonly<PaintSettings>,
  ) {}

  private isolate(draw: (context: Context) => boolean): boolean {
    this.context.save();
    try {
      return draw(this.context);
    } finally {
      this.context.restore();
    }
  }

  private clip(size: nuvel.Dimension): void {
    this.context.beginPath();
    this.context.rect(0, 0, size.getWidth(), size.getHeight());
    this.context.clip();
  }

  private flip(size: nuvel.Dimension): void {
    this.context.transform(-1, 0, 0, 1, size.getWidth(), 0);
  }

  private drawLoading(size: nuvel.Dimension, isOpaque = true): false {
    return drawLoading(this.context, size.getWidth(), size.getHeight(), isOpaque, this.zoom);
  }

  private drawError(size: nuvel.Dimension): true {
    return drawError(this.context, size.getWidth(), size.getHeight(), this.zoom);
  }

  private drawPlaceholder(shape: nuvel.graphics.Path, size: nuvel.Dimension): true {
    if (this.settings.showPlaceholders) {
      drawPlaceholder(this.context, shape, size.getWidth(), size.getHeight(), this.zoom);
    }
    return true;
  }

  /** Shows an error mark in place of what can't be drawn. */
  private guard(size: nuvel.Dimension, draw: () => boolean): boolean {
    try {
      return this.isolate(draw);
    } catch (error) {
      console.error("Unable to draw a part of the design:", error);
      return this.drawError(size);
    }
  }

  /** The best version at hand over the area from the origin, unless `place` tells where the image lies. */
  private drawImage(cached: nuvel.CachedImage, size: nuvel.Dimension, place?: nuvel.Rectangle) {
    if (cached.isError()) return this.drawError(size);
    const image = cached.getImage();
    if (!image) return this.drawLoading(size);
    const { context } = this;
    const extent = place ?? size;
    context.imageSmoothingEnabled = true;
    context.imageSmoothingQuality = "high";
    context.drawImage(
      image,
      place?.getX() ?? 0,
      place?.getY() ?? 0,
      extent.getWidth(),
      extent.getHeight(),
    );
    return !cached.isLoading() || this.drawLoading(size, false);
  }

  private drawImageAt(cached: nuvel.CachedImage, area: nuvel.Rectangle): boolean {
    return this.isolate((context) => {
      context.translate(area.getX(), area.getY());
      return this.drawImage(cached, area.getSize());
    });
  }

  drawView(view: View, clear: boolean): boolean {
    if (clear) {
      const margin = 2 / this.zoom;
      this.context.clearRect(
        -margin,
        -margin,
        view.getWidth() + 2 * margin,
        view.getHeight() + 2 * margin,
      );
    }
    let isFinal = this.drawViewResource(view.getBackground());
    for (const viewPage of view.getViewPages()) {
      const isPageFinal = this.isolate((context) => {
        const clipPath = view.getClipPath();
        clipPath?.apply(context);
        if (clipPath) context.clip();
        context.translate(viewPage.getX(), viewPage.getY());
        return this.drawPage(viewPage.getPage());
      });
      isFinal &&= isPageFinal;
    }
    isFinal = this.drawViewResource(view.getOverlay()) && isFinal;
    return this.drawViewResource(view.getBleedOverlay()) && isFinal;
  }

  private drawViewResource(resource: ViewResource | null): boolean {
    let isFinal = true;
    for (const tile of resource?.getTiles() ?? []) {
      isFinal =
        this.drawImageAt(this.images.getViewTile(tile, this.zoom), tile.getArea()) && isFinal;
    }
    return isFinal;
  }

  drawPage(page: Page): boolean {
    return this.isolate((context) => {
      this.clip(page.getSize());
      const transform = context.getTransform();
      let isFinal = this.drawBackground(page);
      for (const layer of page.getLayers()) {
        for (const element of layer.getElements()) {
          isFinal = this.drawElement(element, transform) && isFinal;
        }
      }
      return isFinal;
    });
  }

  private drawBackground(page: Page): boolean {
    const { resources } = qem.resources;
    const uri = page.getBackground()?.getBackgroundUri();
    const size = page.getSize();
    if (!uri) return true;
    if (!resources.isBackgroundLoaded(uri)) {
      resources.loadBackground(uri).catch(ignore);
      return this.drawLoading(size);
    }
    return this.guard(size, () => {
      const background = resources.getBackground(uri);
      const image = this.images.getResource(background, size, this.zoom);
      return this.drawImage(image, size, background.getSize().cover(size));
    });
  }

  private isVisible(element: Element, { a, b, c, d, e, f }: DOMMatrix): boolean {
    const bounds = element.getBounds();
    const { width, height } = this.context.canvas;
    const x = a * element.getX() + c * element.getY() + e;
    const y = b * element.getX() + d * element.getY() + f;
    const reachX = (Math.abs(a) * bounds.getWidth() + Math.abs(c) * bounds.getHeight()) / 2;
    const reachY = (Math.abs(b) * bounds.getWidth() + Math.abs(d) * bounds.getHeight()) / 2;
    return x + reachX >= 0 && y + reachY >= 0 && x - reachX <= width && y - reachY <= height;
  }

  drawElement(element: Element, transform = this.context.getTransform()): boolean {
    const { settings, zoom } = this;
    if (!this.isVisible(element, transform)) return true;
    const isFinal = this.isolate((context) => {
      context.translate(element.getX(), element.getY());
      context.rotate(element.getRotation());
      context.translate(-element.getWidth() / 2, -element.getHeight() / 2);
      if (element === settings.snapElement && !element.isOpaque()) {
        drawSnapOutline(context, element.getWidth(), element.getHeight(), zoom);
      }
      return this.drawContent(element);
    });
    if (settings.showWarnings && element.getValidator().hasProblems()) {
      drawWarningIcon(this.context, element, zoom);
    }
    return isFinal;
  }

  private drawContent(element: Element): boolean {
    const size = element.getSize();
    if (element instanceof PictureElement) return this.drawPicture(element);
    if (element instanceof ClipartElement) return this.drawClipart(element);
    if (element instanceof SvgImageElement) {
      return this.drawImage(this.images.getSvg(element, this.zoom), size);
    }
    if (element instanceof TextElement) {
      return element.isEmpty() || element.isResizing()
        ? this.drawPlaceholder(rendererConfig.getTextPlaceholderPath(), size)
        : this.drawImage(this.images.getText(element, this.zoom), size);
    }
    console.warn(`Not drawing unsupported element type: ${element.getType()}`);
    return true;
  }

  private drawClipart(element: ClipartElement): boolean {
    const { resources } = qem.resources;
    const uri = element.getClipartUri();
    const size = element.getSize();
    if (!resources.isClipartLoaded(uri)) {
      resources.loadClipart(uri).catch(ignore);
      return this.drawLoading(size);
    }
    return this.guard(size, () => {
      if (element.isMirrored()) this.flip(size);
      return this.drawImage(
        this.images.getResource(resources.getClipart(uri), size, this.zoom),
        size,
      );
    });
  }

  private drawPicture(element: PictureElement): boolean {
    const { resources } = qem.resources;
    const id = element.getDecoEffectGroupId();
    const size = element.getSize();
    if (element.isEmpty() && !this.settings.showPlaceholders) return true;
    if (id && !resources.isDecoEffectGroupLoaded(id)) {
      resources.loadDecoEffectGroup(id).catch(ignore);
      return this.drawLoading(size);
    }
    return this.guard(size, () => {
      const group = id ? resources.getDecoEffectGroup(id) : null;
      const effect = group?.getActiveEffect(size.getWidth(), size.getHeight()) ?? null;
      if (element === this.settings.croppingElement) {
        this.context.globalAlpha = 0.35;
        this.drawPictureArea(element, effect, false);
        this.context.globalAlpha = 1;
      }
      return effect
        ? this.drawFramedPicture(element, effect)
        : this.drawPictureArea(element, null, true);
    });
  }

  private drawFramedPicture(element: PictureElement, effect: qem.resources.DecoEffect): boolean {
    const size = element.getSize();
    const shadow = effect.getShadow();
    const isShadowFinal =
      !shadow ||
      this.isolate((context) => {
        // The light comes from the same side for all elements of a page.
        context.rotate(-element.getRotation());
        context.translate(shadow.getOffsetX(), shadow.getOffsetY());
        context.rotate(element.getRotation());
        context.globalAlpha = shadow.getOpacity();
        return this.drawTiles(shadow, size);
      });
    const isPictureFinal = effect.getCutmask()
      ? this.drawCuttedPictureArea(element, effect)
      : this.drawPictureArea(element, effect, true);
    const isOverlayFinal = this.drawTiles(effect.getOverlay(), size);
    const hairline = effect.getHairline();
    if (hairline) {
      const { context } = this;
      context.strokeStyle = hairline.getColor().toHTML();
      context.globalAlpha = hairline.getColor().getAlpha() / 255;
      context.lineWidth = hairline.getWidth();
      context.strokeRect(0, 0, size.getWidth(), size.getHeight());
    }
    return isShadowFinal && isPictureFinal && isOverlayFinal;
  }

  private drawTiles(tiles: qem.resources.Tiles | null, size: nuvel.Dimension): boolean {
    let isFinal = true;
    for (const tile of tiles?.getTiles() ?? []) {
      const area = getTileArea(tile, size, this.zoom);
      isFinal = this.drawImageAt(this.images.getTile(tile, area, this.zoom), area) && isFinal;
    }
    return isFinal;
  }

  private drawPictureArea(
    element: PictureElement,
    effect: DecoEffect,
    isClipped: boolean,
  ): boolean {
    return this.isolate((context) => {
      const area = element.getPictureArea(effect);
      const size = area.getSize();
      context.translate(area.getX(), area.getY());
      if (element.isEmpty())
        return this.drawPlaceholder(rendererConfig.getPicturePlaceholderPath(), size);
      if (isOffline(element)) return this.drawError(size);
      if (size.isEmpty()) return true;

      const frame = element.getContentFrame(effect);
      const crop = element.getEffectiveCropping(effect);
      const density = crop.getWidth() / frame.getWidth();
      const image = this.images.getPicture(element, density, this.zoom, 2);
      if (image.isError() || !image.isReady()) return this.drawImage(image, size);

      if (isClipped) this.clip(size);
      if (element.isMirrored()) this.flip(size);
      if (element.getContentRotation() !== 0) {
        context.translate(size.getWidth() / 2, size.getHeight() / 2);
        context.rotate(element.getContentRotation());
        context.translate(-frame.getWidth() / 2, -frame.getHeight() / 2);
      }
      const content = element.getContentSize();
      const place = new nuvel.Rectangle(
        -crop.getX() / density,
        -crop.getY() / density,
        content.getWidth() / density,
        content.getHeight() / density,
      );
      return this.drawImage(image, frame, place);
    });
  }

  private drawCuttedPictureArea(
    element: PictureElement,
    effect: qem.resources.DecoEffect,
  ): boolean {
    const { width, height } = this.context.canvas;
    scratch ??= document.createElement("canvas").getContext("2d");
    if (!scratch) return false;
    if (scratch.canvas.width !== width || scratch.canvas.height !== height) {
      Object.assign(scratch.canvas, { width, height });
    }
    const { canvas } = scratch;
    const masked = new Painter(scratch, this.zoom, this.images, this.settings);
    const isFinal = masked.isolate((buffer) => {
      const area = element.getPictureArea(effect);
      buffer.clearRect(0, 0, width, height);
      buffer.setTransform(this.context.getTransform());
      buffer.translate(area.getX(), area.getY());
      const isMaskFinal = masked.drawTiles(effect.getCutmask(), area.getSize());
      buffer.translate(-area.getX(), -area.getY());
      buffer.globalCompositeOperation = "source-atop";
      return masked.drawPictureArea(element, effect, false) && isMaskFinal;
    });
    return this.isolate((context) => {
      context.resetTransform();
      context.drawImage(canvas, 0, 0);
      return isFinal;
    });
  }
}
