/*
 * Decides when a view or page is painted, and leaves the painting itself to a painter made for
 * each call. The two render methods pass their drawing and preloading steps to one private method,
 * which cancels the previous job, notes the canvas's transform and then waits for the images or
 * starts a timed thread. Preloading and painting share one image cache, and a counter tells a job
 * whether it is still current. The methods that create images set up a scaled canvas, await such a
 * job and encode its result.
 */
import { createCanvas, toImage } from "../../loaders/stepped-image-loader";
import type { Element } from "../elements/element";
import type { View } from "../model/view";
import type { Page } from "../page/page";
import { ImageRequests } from "./image-requests";
import { Painter, type PaintSettings } from "./painter";

type Context = CanvasRenderingContext2D;
type Rendering = nuvel.CancelablePromise<HTMLCanvasElement>;

/** Milliseconds between the passes of an incremental job. */
const SLICE = 40;

/**
 * Draws views and pages under the transform that a canvas has, one job at a time. An incremental job draws at once
 * and again until all images are there; any other loads them first and draws once.
 */
export class Renderer {
  static {
    nuvel.register(this, "qem.composition.rendering.Renderer");
  }

  private readonly images = new ImageRequests();
  /**
   * Handed to a new painter in each pass, so a setter called during an incremental job takes
   * effect with the next one.
   */
  private readonly settings: PaintSettings = {
    showPlaceholders: true,
    showWarnings: false,
    snapElement: null,
    croppingElement: null,
  };
  private thread: nuvel.Thread | null = null;
  /**
   * Raised by each cancellation. A job whose number differs from it has been overtaken.
   */
  private jobCounter = 0;

  setShowPlaceholders(show: boolean): void {
    this.settings.showPlaceholders = show;
  }

  setShowWarnings(show: boolean): void {
    this.settings.showWarnings = show;
  }

  /** The element gets a dashed outline. */
  setSnapElement(element: Element | null): void {
    this.settings.snapElement = element;
  }

  /** The element's whole picture shows behind its frame. */
  setCroppingElement(element: Element | null): void {
    this.settings.croppingElement = element;
  }

  /** Canvas pixels for one millimetre. */
  getZoom(context: Context): number {
    if (!context.getTransform) throw new nuvel.FatalError("Context has no currentTransform.");
    const { a, b, c, d } = context.getTransform();
    // The larger stretch of the two axes, whatever the rotation: scaled by 2 and turned by 90
    // degrees, a and d are 0, b is 2 and c is -2, so both sums are 4 and the zoom is 2.
    return Math.sqrt(Math.max(a * a + c * c, b * b + d * d));
  }

  /** Returns whether all that was drawn is final, as the two below. */
  drawView(context: Context, view: View, zoom = this.getZoom(context), clear = false): boolean {
    return new Painter(context, zoom, this.images, this.settings).drawView(view, clear);
  }

  drawPage(context: Context, page: Page, zoom = this.getZoom(context)): boolean {
    return new Painter(context, zoom, this.images, this.settings).drawPage(page);
  }

  drawElement(context: Context, element: Element, zoom = this.getZoom(context)): boolean {
    return new Painter(context, zoom, this.images, this.settings).drawElement(element);
  }

  preloadView(view: View, zoom: number, promises: PromiseLike<unknown>[]): void {
    this.images.preloadView(view, zoom, promises);
  }

  preloadPage(page: Page, zoom: number, promises: PromiseLike<unknown>[]): void {
    this.images.preloadPage(page, zoom, promises);
  }

  /**
   * An incremental job asks for clearing because it paints the same canvas repeatedly. The single
   * pass of any other keeps what is there, such as the fill from createViewImage.
   */
  renderView(view: View, canvas: HTMLCanvasElement, incremental = false): Rendering {
    return this.render(
      canvas,
      (context, zoom) => this.drawView(context, view, zoom, incremental),
      incremental ? null : (zoom, promises) => this.preloadView(view, zoom, promises),
    );
  }

  renderPage(page: Page, canvas: HTMLCanvasElement, incremental = false): Rendering {
    return this.render(
      canvas,
      (context, zoom) => this.drawPage(context, page, zoom),
      incremental ? null : (zoom, promises) => this.preloadPage(page, zoom, promises),
    );
  }

  /** The running job resolves with its canvas as it is. */
  cancel(): void {
    // A job still waiting for its images has no thread to stop; the raised counter makes it skip
    // its drawing. For an incremental job, stopping the thread runs the handler that resolves its
    // promise.
    this.jobCounter++;
    this.thread?.stop();
    this.thread = null;
    this.images.cache.clear();
  }

  private render(
    canvas: HTMLCanvasElement,
    draw: (context: Context, zoom: number) => boolean,
    preload: ((zoom: number, promises: PromiseLike<unknown>[]) => void) | null,
  ): Rendering {
    this.cancel();
    // Read after cancel() has raised the counter, otherwise this job would count as overtaken from
    // the start.
    const job = this.jobCounter;
    const context = canvas.getContext("2d")!;
    const zoom = this.getZoom(context);
    // Kept because the caller may change the transform between now and a later pass.
    const transform = context.getTransform();
    // True means that no further pass is needed, because all is final or the job was overtaken.
    // The caller's canvas state comes back even if drawing throws.
    const pass = () => {
      context.save();
      try {
        context.setTransform(transform);
        return job !== this.jobCounter || draw(context, zoom);
      } finally {
        context.restore();
      }
    };
    // The check keeps an overtaken job from cancelling its successor.
    const end = () => {
      if (job === this.jobCounter) this.cancel();
    };

    return new nuvel.CancelablePromise((resolve, reject) => {
      if (preload) {
        const promises: PromiseLike<unknown>[] = [];
        preload(zoom, promises);
        // Cleaning up comes before the outcome is passed on, so a failed load empties the cache
        // too and then rejects.
        Promise.all(promises)
          .then(pass)
          .finally(end)
          .then(() => resolve(canvas), reject);
      } else {
        this.thread = new nuvel.Thread(pass, SLICE);
        // Added before the start, since the first pass runs at once and may be the last. It serves
        // a finished job as well as a cancelled one.
        this.thread.onStop().add(() => {
          this.images.cache.clear();
          resolve(canvas);
        });
        this.thread.start();
      }
      return (confirm) => {
        confirm();
        end();
      };
    });
  }

  /** The size is the longer side in pixels. */
  createViewImage(view: View, size: number, type?: string, quality?: number, background?: string) {
    // JPEG has no transparency, so it gets white unless a background is given.
    const fill = background || (type === "image/jpeg" ? "#fff" : null);
    const context = prepareCanvas(view.getSize(), size, fill);
    return encode("view", () => this.renderView(view, context.canvas), type, quality);
  }

  createPageImage(page: Page, size: number, type?: string, quality?: number) {
    const context = prepareCanvas(page.getSize(), size, null);
    return encode("page", () => this.renderPage(page, context.canvas), type, quality);
  }
}

function prepareCanvas(sheet: nuvel.Dimension, size: number, fill: string | null): Context {
  const context = createCanvas(sheet, size);
  const { width, height } = context.canvas;
  if (fill) {
    context.fillStyle = fill;
    context.fillRect(0, 0, width, height);
  }
  // Each axis has its own factor: canvas sides are whole pixels and may miss the sheet's exact
  // proportions. The fill above is in plain pixels and has to come first.
  context.scale(width / sheet.getWidth(), height / sheet.getHeight());
  return context;
}

async function encode(subject: string, render: () => Rendering, type?: string, quality?: number) {
  try {
    // Awaited here so that a failed encoding is logged too.
    return await toImage(await render(), type, quality);
  } catch (error) {
    console.error(`Error while creating ${subject} image:`, error);
    throw error;
  }
}
