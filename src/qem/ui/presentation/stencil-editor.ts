/*
 * Draws up to four picture layers on a canvas and turns pointer drags into changes of one turned
 * box. Images load in the background into a map by layer, and the setters for pictures, viewport
 * and box invalidate the canvas, whose draw event leads to `redraw`. Drawing happens in viewport
 * units, scaled by the zoom to pixels; pointer positions go the other way through `toBoxFrame`
 * before `findHandle` and `dragBox` see them. A drag works out each box from a copy taken at the
 * press, not from the box of the step before.
 */
import { getNaturalSize } from "../elements";
import { dragBox, findHandle, getCursor, type Handle } from "./stencil-handles";

type Box2 = nuvel.graphics.Box2;
type Layer = "composition" | "background" | "overlay" | "cutmask";

/**
 * Places a picture of a design in a stencil by moving, resizing and turning it. Its box is measured in the units
 * of the viewport. `onChanged` is triggered with the editor at each step of a drag that changes the box.
 */
export class StencilEditor extends nuvel.ui.Component {
  static {
    nuvel.register(this, "qem.ui.StencilEditor");
  }

  private readonly canvas = new nuvel.ui.Canvas();
  /** The images that have loaded. */
  private readonly images = new Map<Layer, nuvel.ui.Image>();
  /**
   * The url last asked for in each layer. `setLayer` compares it with the url of an image that
   * arrives, so that a slow older image can't replace a newer choice.
   */
  private readonly urls = new Map<Layer, string | null>();
  private viewport = new nuvel.Dimension(
    this.readNumber("viewportWidth", 256),
    this.readNumber("viewportHeight", 256),
  );
  /**
   * `x` and `y` are the centre. The standard box therefore spans 28 to 228 across and 48 to 208
   * down in a viewport of 256 by 256.
   */
  private box = new nuvel.graphics.Box2(
    this.readNumber("compositionX", 128),
    this.readNumber("compositionY", 128),
    this.readNumber("compositionWidth", 200),
    this.readNumber("compositionHeight", 160),
    this.readNumber("compositionRotation", 0),
  );
  private readOnly = this.getData("readOnly") === "true";
  private isHovered = false;
  private isDragging = false;

  constructor(source?: HTMLElement | string | null) {
    super(source);
    // Without `touchAction: "none"` the browser would take a finger's drag for scrolling and
    // cancel the pointer.
    Object.assign(this.canvas.element.style, {
      width: "100%",
      height: "100%",
      touchAction: "none",
    });
    this.append(this.canvas);
    this.canvas.onDraw().add(() => this.redraw());
    this.onPointerMove().add(this.handlePointerMove, this);
    this.onPointerDown().add(this.handlePointerDown, this);
    this.onPointerEnter().add(() => this.setHovered(true));
    this.onPointerLeave().add(() => this.setHovered(false));
    for (const layer of ["composition", "background", "overlay", "cutmask"] as const) {
      this.setLayer(layer, this.getData(`${layer}Url`, null));
    }
  }

  setCompositionUrl(url: string | null): this {
    return this.setLayer("composition", url);
  }

  setBackgroundUrl(url: string | null): this {
    return this.setLayer("background", url);
  }

  setOverlayUrl(url: string | null): this {
    return this.setLayer("overlay", url);
  }

  setCutmaskUrl(url: string | null): this {
    return this.setLayer("cutmask", url);
  }

  getViewportSize(): nuvel.Dimension {
    return this.viewport;
  }

  setViewportSize(size: nuvel.Dimension): this {
    this.viewport = size;
    return this.invalidate();
  }

  setViewportWidth(width: number): this {
    return this.setViewportSize(new nuvel.Dimension(width, this.viewport.getHeight()));
  }

  setViewportHeight(height: number): this {
    return this.setViewportSize(new nuvel.Dimension(this.viewport.getWidth(), height));
  }

  /**
   * A copy, so that a caller can't change the box behind the editor's back, without a redraw.
   */
  getCompositionBox(): Box2 {
    return this.box.copy();
  }

  /**
   * Neither the least side that a drag keeps to nor `onChanged` applies here: a caller gets the
   * width it sets and is not told of it.
   */
  setCompositionWidth(width: number): this {
    this.box.width = width;
    return this.invalidate();
  }

  setCompositionHeight(height: number): this {
    this.box.height = height;
    return this.invalidate();
  }

  /** Of the centre. */
  setCompositionPosition(position: nuvel.Point): this {
    this.box.x = position.getX();
    this.box.y = position.getY();
    return this.invalidate();
  }

  /** Radians. */
  setCompositionRotation(rotation: number): this {
    this.box.rotation = rotation;
    return this.invalidate();
  }

  setReadOnly(readOnly: boolean): this {
    this.readOnly = readOnly;
    return this;
  }

  /** Shrinks the viewport so that no picture of the stencil is enlarged. Returns whether it had to. */
  correctViewportSize(): boolean {
    let size = this.viewport;
    // The composition is left out, as its size on the stencil comes from the box and not from its
    // picture.
    for (const layer of ["background", "overlay", "cutmask"] as const) {
      const image = this.images.get(layer);
      if (!image) continue;
      const natural = getNaturalSize(image);
      // Each side is limited by itself, so the proportions may change: 256 by 256 with a picture
      // of 200 by 300 becomes 200 by 256. A side of 0 counts as no limit and takes the picture's;
      // `Math.min` would otherwise keep it at 0, and `redraw` would draw nothing.
      size = new nuvel.Dimension(
        Math.min(natural.getWidth(), size.getWidth() || Infinity),
        Math.min(natural.getHeight(), size.getHeight() || Infinity),
      );
    }
    if (size.equals(this.viewport)) return false;
    this.setViewportSize(size);
    return true;
  }

  /** A canvas that takes up no room yet asks again when it does. */
  override redraw(): this {
    const context = this.canvas.getContext2D();
    const { viewport } = this;
    // The zoom divides by the viewport's width, so an empty viewport must stop here. The negated
    // comparison also catches NaN, which a data value that is no number would give.
    if (!context || !(viewport.getWidth() > 0 && viewport.getHeight() > 0)) return this;
    const output = this.getOutput();
    const zoom = this.getZoom();
    context.save();
    context.scale(window.devicePixelRatio, window.devicePixelRatio);
    // Clears the whole widget, margins around the viewport included, so it has to come before the
    // origin moves to the output.
    context.clearRect(0, 0, this.getWidth(), this.getHeight());
    context.translate(output.getX(), output.getY());
    context.scale(zoom, zoom);
    this.drawLayer(context, "background");
    // Until the cutmask has loaded, the composition is drawn without one.
    if (this.images.has("cutmask")) this.drawMasked(context, output.getSize(), zoom);
    else this.drawComposition(context);
    this.drawLayer(context, "overlay");
    if (this.isHovered && !this.isDragging) this.drawHud(context, zoom);
    context.restore();
    return this;
  }

  private invalidate(): this {
    this.canvas.invalidate();
    return this;
  }

  private readNumber(key: string, standard: number): number {
    return Number(this.getData(key, standard));
  }

  private setLayer(layer: Layer, url: string | null): this {
    this.urls.set(layer, url);
    // The old picture goes at once, so the layer stays empty while the new one loads.
    this.images.delete(layer);
    if (!url) return this.invalidate();
    nuvel.ui.Image.preload(url).then(
      (image) => {
        // The url may have been replaced or set to null while the image was loading.
        if (this.isDestroyed() || this.urls.get(layer) !== url) return;
        this.images.set(layer, image);
        // Invalidates only if the viewport shrinks, hence the call after it.
        this.correctViewportSize();
        this.invalidate();
      },
      (error) => console.error(`Unable to load the stencil's ${layer}:`, error),
    );
    return this.invalidate();
  }

  /** The viewport in the widget, in pixels. */
  private getOutput(): nuvel.Rectangle {
    return this.viewport.contain(this.getSize());
  }

  /**
   * Pixels for each viewport unit: an output 512 pixels wide for a viewport of 256 units gives 2.
   * One factor serves both axes, so the output must have the viewport's proportions.
   */
  private getZoom(): number {
    return this.getOutput().getWidth() / this.viewport.getWidth();
  }

  private drawLayer(context: CanvasRenderingContext2D, layer: Layer): void {
    const image = this.images.get(layer)?.element;
    if (image) context.drawImage(image, 0, 0, this.viewport.getWidth(), this.viewport.getHeight());
  }

  private drawMasked(context: CanvasRenderingContext2D, size: nuvel.Dimension, zoom: number): void {
    const canvas = document.createElement("canvas");
    // `drawImage` throws for a canvas with a side of 0, so a tiny output still gets one pixel.
    canvas.width = Math.max(1, size.getWidth());
    canvas.height = Math.max(1, size.getHeight());
    const masked = canvas.getContext("2d")!;
    masked.scale(zoom, zoom);
    this.drawLayer(masked, "cutmask");
    // Paints only where the canvas already has pixels, here those of the cutmask. On the main
    // canvas the background would count as well, which is why the mask has a canvas of its own.
    masked.globalCompositeOperation = "source-atop";
    this.drawComposition(masked);
    // The context is already scaled by the zoom, so the picture is given its size in viewport
    // units.
    context.drawImage(canvas, 0, 0, this.viewport.getWidth(), this.viewport.getHeight());
  }

  private drawComposition(context: CanvasRenderingContext2D): void {
    const image = this.images.get("composition")?.element;
    if (!image) return;
    this.inBoxFrame(context, () => context.drawImage(image, 0, 0, this.box.width, this.box.height));
  }

  /** The frame, with the knob that turns it. */
  private drawHud(context: CanvasRenderingContext2D, zoom: number): void {
    const { width, height } = this.box;
    this.inBoxFrame(context, () => {
      context.beginPath();
      context.rect(0, 0, width, height);
      context.moveTo(width / 2, 0);
      // Lengths are divided by the zoom to look the same at any scale. The knob spans 20 to 30
      // pixels above the box, within the 18 to 32 that `findHandle` accepts; change both together.
      context.lineTo(width / 2, -20 / zoom);
      // Starts at the bottom of the circle, where the line ends, so that no extra stroke joins
      // them.
      context.arc(width / 2, -25 / zoom, 5 / zoom, Math.PI / 2, Math.PI * 2.5);
      context.lineWidth = 5 / zoom;
      context.strokeStyle = "rgba(255, 255, 255, 0.75)";
      context.stroke();
      // The same path again, thinner: a white rim of one pixel stays on either side of the red.
      context.lineWidth = 3 / zoom;
      context.strokeStyle = "rgba(255, 0, 0, 0.75)";
      context.stroke();
    });
  }

  /** Draws with the origin at the top left corner of the turned box. */
  private inBoxFrame(context: CanvasRenderingContext2D, draw: () => void): void {
    const { x, y, width, height, rotation } = this.box;
    context.save();
    // Canvas transforms act on a drawn point in reverse order: it is shifted to put the centre at
    // the origin, then turned, then moved into place. The box therefore turns about its centre.
    context.translate(x, y);
    context.rotate(rotation);
    context.translate(-width / 2, -height / 2);
    draw();
    context.restore();
  }

  private setHovered(hovered: boolean): void {
    this.isHovered = hovered;
    this.invalidate();
  }

  /**
   * Undoes output offset, zoom, position and turn, in that order. With the output at 0, zoom 2 and
   * an unturned box centred on 128, 128, the pixel 456, 256 becomes 228, 128 and then 100, 0: the
   * right edge of a box 200 wide.
   */
  private toBoxFrame(event: nuvel.ui.events.PointerEvent, box: Box2): nuvel.graphics.Vector2 {
    const position = event.getPosition(this.canvas).sub(this.getOutput().getLocation());
    const point = position.scale(1 / this.getZoom());
    const fromCentre = new nuvel.graphics.Vector2(point.getX() - box.x, point.getY() - box.y);
    return fromCentre.rotate(-box.rotation);
  }

  private findHandle(event: nuvel.ui.events.PointerEvent): Handle | null {
    return findHandle(this.toBoxFrame(event, this.box), this.box, this.getZoom());
  }

  private handlePointerMove(event: nuvel.ui.events.PointerEvent): void {
    if (this.isDragging || this.readOnly) return;
    this.canvas.setCursor(getCursor(this.findHandle(event), this.box.rotation));
  }

  private handlePointerDown(down: nuvel.ui.events.PointerDownEvent): void {
    if (this.readOnly) return;
    // Asked anew: a finger has not hovered.
    const handle = this.findHandle(down);
    // The whole drag is measured against this copy. Were each step based on the last, turns of 2
    // degrees would be rounded down to the same multiple of 5 each time, and the box would never
    // turn.
    const start = this.box.copy();
    const from = this.toBoxFrame(down, start);
    const setDragging = (dragging: boolean) => {
      this.isDragging = dragging;
      this.redraw();
    };
    down.onPointerMove().add((move) => {
      // A press beside the box has no handle and keeps the box as it is, yet its events are
      // stopped too.
      const box = handle ? dragBox(start, handle, from, this.toBoxFrame(move, start)) : this.box;
      if (!nuvel.deepEquals({ ...box }, { ...this.box })) {
        // Replaced before the trigger, so that listeners read the new box from
        // `getCompositionBox`.
        this.box = box;
        this.onChanged().trigger(this);
        this.redraw();
      }
      nuvel.ui.events.Event.PREVENT_AND_STOP(move);
    }, this);
    down.onPointerUp().add(() => setDragging(false), this);
    down.onPointerCancel().add(() => setDragging(false), this);
    setDragging(true);
    nuvel.ui.events.Event.PREVENT_AND_STOP(down);
  }
}
