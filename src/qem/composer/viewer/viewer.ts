import {
  type Composition,
  type Element,
  ElementType,
  rendering,
  type View,
  type ViewPage,
} from "../../composition";
import { getVisibleBox, isSeenAt } from "../../composition/page/companions";
import { RuledAction } from "../actions/ruled-action";
import { ElementHeldEvent, ElementTappedEvent, PageTappedEvent, VoidTappedEvent } from "./events";
import { ViewerAnimation } from "./viewer-animation";
import "./viewer.css";

type PointerEvent = nuvel.ui.events.PointerEvent;
type CartItem = qem.cart.CompositionCartItem;

const { clamp } = nuvel.math;
const { PREVENT_AND_STOP } = nuvel.ui.events.Event;

/** 100 % shows the whole view. */
export const MAX_ZOOM_PERCENT = 500;
/** Pixels that stay free on every side of the view. */
const PADDING = 10;
const ANIMATION_TIME = 250;
/** Pixels that a pointer moves before it scrolls. */
const SCROLL_THRESHOLD = 5;
/** Noted on a pointer that has begun to scroll or to move something: it isn't held any more, however slow. */
export const HAS_MOVED = "hasMoved";
/** Pixels of wheel travel that double the zoom. */
const WHEEL_DOUBLING = 400;
/** Milliseconds after which a hidden canvas is tried again. */
export const HIDDEN_RETRY = 250;

/**
 * Shows one view of a composition, which the user zooms and scrolls. Composition coordinates are millimetres from
 * the view's top left corner, viewer coordinates CSS pixels from the viewer's.
 */
export class Viewer extends nuvel.ui.Component {
  static {
    nuvel.register(this, "qem.composer.Viewer");
  }

  protected readonly actions = new Map<string, nuvel.ui.Action>();
  private readonly canvas = new nuvel.ui.Canvas();
  /** Under the canvas, on which a page without a background leaves nothing. */
  private readonly paper = Object.assign(document.createElement("div"), { className: "paper" });
  private readonly renderer = new rendering.Renderer();
  private readonly animation = new ViewerAnimation(this);
  private cartItem: CartItem | null = null;
  private composition: Composition | null = null;
  private view: View | null = null;
  /** As last measured: gestures ask for it at every move. */
  private viewport = nuvel.Dimension.EMPTY;
  private zoom = 1;
  private minZoom = 1;
  /** Of the view's centre from the viewer's. */
  private offsetX = 0;
  private offsetY = 0;
  private scrollLock = false;

  constructor(element?: HTMLElement | string | null) {
    super(element);
    this.makeOffsetParent().append(this.canvas);
    this.element.prepend(this.paper);
    this.canvas.onDraw().add(this.paint, this);
    this.setShowPlaceholders(this.getData("hidePlaceholders") !== "true");
    this.addTurnAction("nextView", (view) => view.getNextView());
    this.addTurnAction("previousView", (view) => view.getPreviousView());
    this.onResize().add(this.updateLayout, this);
    this.onPointerDown().add(this.handlePointerDown, this);
    this.onTap().add(this.handleTap, this);
    this.onDoubleTap().add(this.handleDoubleTap, this);
    this.onHold().add(this.handleHold, this);
    this.onWheel().add(this.handleWheel, this);
    this.onPinchStart().add(this.handlePinch, this);
    this.onContextMenu().add(PREVENT_AND_STOP);
    nuvel.loadRetry.onRetry().add(this.draw, this);
    if (this.hasData("cartItemId")) {
      this.setCartItemId(
        Number(this.getData("cartItemId")),
        Number(this.getData("viewIndex", "0")),
      ).done();
    }
  }

  private addTurnAction(name: string, getTarget: (view: View) => View | null): void {
    const findTarget = () => this.view && getTarget(this.view);
    const action = new RuledAction(name, {
      isVisible: () => (this.composition?.countViews() ?? 0) > 1,
      isEnabled: () => findTarget() !== null,
      run: () => this.setView(findTarget()),
    });
    action.update();
    this.actions.set(name, action);
  }

  onSetComposition(): nuvel.ListenerList<Composition | null> {
    return nuvel.listOf(this, "onSetComposition");
  }

  onViewChanged(): nuvel.ListenerList<View | null> {
    return nuvel.listOf(this, "onViewChanged");
  }

  /** The name under which view lists know `onViewChanged`. */
  onSetView(): nuvel.ListenerList<View | null> {
    return this.onViewChanged();
  }

  /** Triggered with the zoom in percent. */
  onZoomChanged(): nuvel.ListenerList<number> {
    return nuvel.listOf(this, "onZoomChanged");
  }

  onElementTapped(): nuvel.ListenerList<ElementTappedEvent> {
    return nuvel.listOf(this, "onElementTapped");
  }

  onPageTapped(): nuvel.ListenerList<PageTappedEvent> {
    return nuvel.listOf(this, "onPageTapped");
  }

  onVoidTapped(): nuvel.ListenerList<VoidTappedEvent> {
    return nuvel.listOf(this, "onVoidTapped");
  }

  onElementHeld(): nuvel.ListenerList<ElementHeldEvent> {
    return nuvel.listOf(this, "onElementHeld");
  }

  onPageHeld(): nuvel.ListenerList<ViewPage> {
    return nuvel.listOf(this, "onPageHeld");
  }

  getAction(name: string): nuvel.ui.Action {
    const action = this.actions.get(name);
    if (!action) throw new nuvel.IllegalArgumentError(`Unknown action: ${name}`);
    return action;
  }

  updateActions(): void {
    for (const action of this.actions.values()) action.update();
  }

  getRenderer(): rendering.Renderer {
    return this.renderer;
  }

  setShowPlaceholders(show: boolean): this {
    this.renderer.setShowPlaceholders(show);
    return this.redraw();
  }

  getCartItem(): CartItem | null {
    return this.cartItem ?? this.composition?.getCartItem() ?? null;
  }

  setCartItem(cartItem: CartItem | null, viewIndex = 0): this {
    this.cartItem = cartItem;
    if (cartItem && !cartItem.hasComposition()) {
      cartItem.loadComposition().done((composition) => {
        if (!this.isDestroyed() && this.cartItem === cartItem)
          this.setComposition(composition, viewIndex);
      });
    }
    return this.setComposition(cartItem?.getComposition() ?? null, viewIndex);
  }

  /** Shows an item of the server's cart. */
  async setCartItemId(id: number, viewIndex = 0): Promise<void> {
    const item = await qem.cart.cartService.loadCartItem(id);
    if (!(item instanceof qem.cart.CompositionCartItem)) {
      throw new nuvel.IllegalArgumentError(`The cart item ${id} has no composition`);
    }
    if (!this.isDestroyed()) this.setCartItem(item, viewIndex);
  }

  getComposition(): Composition | null {
    return this.composition;
  }

  setComposition(composition: Composition | null, viewIndex = 0): this {
    if (composition === this.composition) return this;
    if (this.composition) this.unfollow(this.composition);
    this.composition = composition;
    if (composition) this.follow(composition);
    const views = composition?.getViews() ?? [];
    this.toggleClass("multi-view", views.length > 1).toggleClass("single-view", views.length === 1);
    this.onSetComposition().trigger(composition);
    return this.setView(views[Math.min(viewIndex, views.length - 1)] ?? null);
  }

  protected follow(composition: Composition): void {
    composition.on("replace", this.handleReplace, this);
    composition.onChanged().add(this.handleChange, this);
  }

  protected unfollow(composition: Composition): void {
    composition.off("replace", this.handleReplace, this);
    composition.onChanged().remove(this.handleChange, this);
  }

  private handleReplace(_event: unknown, replacement: unknown): void {
    this.setComposition(replacement as Composition, this.view?.getIndex());
  }

  protected handleChange(): void {
    this.redraw();
  }

  getView(): View | null {
    return this.view;
  }

  setView(view: View | null): this {
    if (view === this.view) return this;
    this.view = view;
    this.fit();
    this.handleNewView();
    this.onViewChanged().trigger(view);
    return this;
  }

  protected handleNewView(): void {
    this.updateActions();
  }

  /** The viewer's size in CSS pixels. */
  getViewport(): nuvel.Dimension {
    return this.viewport;
  }

  private updateViewport(): void {
    this.viewport = new nuvel.Dimension(this.element.clientWidth, this.element.clientHeight);
    const room = this.getRoom();
    const { view } = this;
    if (view && !room.isEmpty())
      this.minZoom = view.getSize().contain(room).getWidth() / view.getWidth();
  }

  private getRoom(): nuvel.Dimension {
    return this.viewport.sub(new nuvel.Dimension(2 * PADDING, 2 * PADDING));
  }

  /** The same part of the view stays in sight. */
  private updateLayout(): void {
    const share = this.zoom / this.minZoom;
    this.updateViewport();
    this.setZoom(share * this.minZoom).setOffset(this.offsetX, this.offsetY);
  }

  getZoom(): number {
    return this.zoom;
  }

  /** The anchor, in composition coordinates, keeps its place on screen. */
  setZoom(zoom: number, anchor?: nuvel.Point | null): this {
    const limited = this.limitZoom(zoom);
    if (limited !== this.zoom) {
      const before = anchor && this.mapFromComposition(anchor);
      this.offsetX *= limited / this.zoom;
      this.offsetY *= limited / this.zoom;
      this.zoom = limited;
      const shift =
        before && anchor ? before.sub(this.mapFromComposition(anchor)) : nuvel.Point.ORIGIN;
      this.setOffset(this.offsetX + shift.getX(), this.offsetY + shift.getY());
      this.onZoomChanged().trigger(this.getZoomPercent());
    }
    return this.setCursor(limited === this.minZoom ? "auto" : "move");
  }

  private limitZoom(zoom: number): number {
    return clamp(zoom, this.minZoom, (this.minZoom * MAX_ZOOM_PERCENT) / 100);
  }

  getZoomPercent(): number {
    return Math.round((100 * this.zoom) / this.minZoom);
  }

  setZoomPercent(percent: number): this {
    return this.setZoom(this.minZoom * (percent / 100));
  }

  /** Shows the whole view. */
  fit(animated = false): this {
    this.updateViewport();
    if (animated && this.view)
      return this.zoomTo(new nuvel.Rectangle(0, 0, this.view.getWidth(), this.view.getHeight()));
    this.animation.stop();
    return this.setZoom(this.minZoom).setOffset(0, 0);
  }

  /** With a minimum size in pixels it zooms in only as far as the rectangle needs to cover that. */
  zoomTo(rectangle: nuvel.Rectangle, minimumSize?: nuvel.Dimension | null): this {
    const [room, size] = [this.getRoom(), rectangle.getSize()];
    const zoom = this.limitZoom(
      minimumSize
        ? Math.max(this.zoom, minimumSize.getWidth() / minimumSize.contain(size).getWidth())
        : size.contain(room).getWidth() / size.getWidth(),
    );
    const x = rectangle.getX() * zoom - (room.getWidth() - size.getWidth() * zoom) / 2;
    const y = rectangle.getY() * zoom - (room.getHeight() - size.getHeight() * zoom) / 2;
    const range = this.getScrollRange(zoom);
    this.animation
      .start(
        Math.round(clamp(x, 0, range.getWidth())),
        Math.round(clamp(y, 0, range.getHeight())),
        zoom,
        ANIMATION_TIME,
      )
      .done(() => this.isDestroyed() || this.onZoomChanged().trigger(this.getZoomPercent()));
    return this;
  }

  zoomToElement(element: Element): this {
    const viewPage = element.getPage()?.getViewPage(this.view);
    if (!viewPage) return this;
    const bounds = element.getBounds();
    return this.zoomTo(
      new nuvel.Rectangle(
        viewPage.getX() + bounds.getLeft(),
        viewPage.getY() + bounds.getTop(),
        bounds.getWidth(),
        bounds.getHeight(),
      ),
    );
  }

  zoomToPage(viewPage: ViewPage): this {
    const page = viewPage.getPage();
    return this.zoomTo(
      new nuvel.Rectangle(viewPage.getX(), viewPage.getY(), page.getWidth(), page.getHeight()),
    );
  }

  private getScrollRange(zoom = this.zoom): nuvel.Dimension {
    const { view, viewport } = this;
    // A fitted view must not get a pixel to scroll from a rounding error.
    const getRange = (extent = 0, visible = 0) =>
      Math.max(0, Math.ceil(extent * zoom + 2 * PADDING - 1e-6) - visible);
    return new nuvel.Dimension(
      getRange(view?.getWidth(), viewport.getWidth()),
      getRange(view?.getHeight(), viewport.getHeight()),
    );
  }

  override getScrollX(): number {
    return this.getScrollRange().getWidth() / 2 - this.offsetX;
  }

  override getScrollY(): number {
    return this.getScrollRange().getHeight() / 2 - this.offsetY;
  }

  getScrollPosition(): nuvel.Point {
    return new nuvel.Point(this.getScrollX(), this.getScrollY());
  }

  setScrollPosition(position: nuvel.Point): this {
    const range = this.getScrollRange();
    return this.setOffset(
      range.getWidth() / 2 - position.getX(),
      range.getHeight() / 2 - position.getY(),
    );
  }

  setScrollAndZoom(x: number, y: number, zoom: number): this {
    return this.setZoom(zoom).setScrollPosition(new nuvel.Point(x, y));
  }

  /** A view that is smaller than the viewer stays centred. */
  setOffset(x: number, y: number): this {
    const { width, height } = this.getScrollRange().toObject();
    this.offsetX = clamp(x, -width / 2, width / 2);
    this.offsetY = clamp(y, -height / 2, height / 2);
    return this.redraw();
  }

  isScrollLock(): boolean {
    return this.scrollLock;
  }

  setScrollLock(locked: boolean): this {
    this.scrollLock = locked;
    return this;
  }

  /** The viewer coordinate of a composition coordinate. */
  mapX(x: number): number {
    return (
      this.viewport.getWidth() / 2 +
      this.offsetX +
      (x - (this.view?.getWidth() ?? 0) / 2) * this.zoom
    );
  }

  mapY(y: number): number {
    return (
      this.viewport.getHeight() / 2 +
      this.offsetY +
      (y - (this.view?.getHeight() ?? 0) / 2) * this.zoom
    );
  }

  mapFromComposition(point: nuvel.Point): nuvel.Point {
    return new nuvel.Point(this.mapX(point.getX()), this.mapY(point.getY()));
  }

  mapToComposition(x: number, y: number): nuvel.Point {
    return new nuvel.Point((x - this.mapX(0)) / this.zoom, (y - this.mapY(0)) / this.zoom);
  }

  /** Where an event happened, in composition coordinates. */
  locate(event: Pick<PointerEvent, "getX" | "getY">): nuvel.Point {
    const origin = this.canvas.getOrigin();
    return this.mapToComposition(event.getX() - origin.getX(), event.getY() - origin.getY());
  }

  /** The topmost element under the pointer with which the user can do something. */
  findElement(event: PointerEvent): Element | null {
    return this.findMark(event) ?? this.findTopmost(event);
  }

  private findTopmost(event: PointerEvent, isHit?: typeof isSeenAt): Element | null {
    const elements = this.view?.getElementsAt(this.locate(event), isHit) ?? [];
    return (
      elements.find((each) => each.getType() !== ElementType.SVG && each.isSelectable()) ?? null
    );
  }

  /** The text or sticker that is seen under the pointer. Another text's box may lie over it, far beyond the words. */
  findMark(event: PointerEvent): Element | null {
    const [top, seen] = [this.findTopmost(event), this.findTopmost(event, isSeenAt)];
    if (!top || !seen || seen.getType() === ElementType.PICTURE) return null;
    const words = getVisibleBox(top);
    // A short text that is written on a sticker would be hard to tap.
    return seen !== top && isSeenAt(seen, words.x, words.y) ? null : seen;
  }

  findViewPage(event: PointerEvent): ViewPage | null {
    return this.view?.getViewPageAt(this.locate(event)) ?? null;
  }

  override redraw(delay = 0): this {
    if (delay > 0) return super.redraw(delay);
    this.draw();
    return this;
  }

  protected override draw(): void {
    this.canvas.invalidate();
  }

  /** Draws at once; `redraw` waits for the next frame. */
  paint(): void {
    const context = this.canvas.getContext2D();
    if (!context) {
      this.redraw(HIDDEN_RETRY);
      return;
    }
    const { canvas } = context;
    const ratio = nuvel.ui.window.getDevicePixelRatio();
    this.renderer.cancel();
    context.clearRect(0, 0, canvas.width, canvas.height);
    this.placePaper();
    if (!this.view) return;
    context.save();
    context.scale(ratio, ratio);
    context.translate(this.mapX(0), this.mapY(0));
    context.scale(this.zoom, this.zoom);
    this.renderer.renderView(this.view, canvas, true).done();
    context.restore();
  }

  /** A view with a picture or a shape of its own is no plain sheet. */
  private placePaper(): void {
    const { paper, view, zoom } = this;
    const isPlain = view !== null && !view.getBackground() && !view.getClipPath();
    paper.hidden = !isPlain;
    if (!isPlain) return;
    paper.classList.toggle("folded", view.countPages() === 2);
    paper.style.left = `${this.mapX(0)}px`;
    paper.style.top = `${this.mapY(0)}px`;
    paper.style.width = `${view.getWidth() * zoom}px`;
    paper.style.height = `${view.getHeight() * zoom}px`;
  }

  protected handlePointerDown(down: nuvel.ui.events.PointerDownEvent): void {
    if (down.getButton() !== 0) return;
    PREVENT_AND_STOP(down);
    if (this.isScrollLock() || this.zoom <= this.minZoom) return;
    const [start, startZoom] = [this.getScrollPosition(), this.zoom];
    const pointer = down.getContext();
    down.onPointerMove().add((move) => {
      if (this.isScrollLock() || pointer.isDragging()) return;
      const delta = move.getDelta();
      if (delta.getLength() > SCROLL_THRESHOLD) pointer.setAttribute(HAS_MOVED, true);
      if (!pointer.getAttribute(HAS_MOVED)) return;
      // After a pinch the position from before it means nothing.
      if (move.getPointerCount() === 1 && this.zoom === startZoom) {
        this.setScrollPosition(start.sub(new nuvel.Point(delta.x, delta.y)));
      }
      PREVENT_AND_STOP(move);
    }, this);
  }

  protected handleTap(tap: PointerEvent): void {
    if (!this.view) return;
    const [element, viewPage] = [this.findElement(tap), this.findViewPage(tap)];
    if (element) this.onElementTapped().trigger(new ElementTappedEvent(tap, element));
    else if (viewPage) this.onPageTapped().trigger(new PageTappedEvent(tap, viewPage));
    else this.onVoidTapped().trigger(new VoidTappedEvent(tap));
    PREVENT_AND_STOP(tap);
  }

  protected handleDoubleTap(tap: PointerEvent): void {
    if (tap.getButton() !== 0 || tap.isTouch() || !this.view) return;
    const [element, viewPage] = [this.findElement(tap), this.findViewPage(tap)];
    if (element) this.zoomToElement(element);
    else if (viewPage) this.zoomToPage(viewPage);
    // It was already shown that way.
    if (!(element ?? viewPage) || !this.animation.isRunning()) this.fit(true);
  }

  protected handleHold(down: PointerEvent): void {
    const [element, viewPage] = [this.findElement(down), this.findViewPage(down)];
    if (element) this.onElementHeld().trigger(new ElementHeldEvent(down, element));
    else if (viewPage) this.onPageHeld().trigger(viewPage);
    PREVENT_AND_STOP(down);
  }

  private handleWheel(wheel: nuvel.ui.events.WheelEvent): void {
    PREVENT_AND_STOP(wheel);
    if (this.isScrollLock()) return;
    this.animation.stop();
    this.setZoom(this.zoom * 2 ** (-wheel.getDelta() / WHEEL_DOUBLING), this.locate(wheel));
  }

  /** Zooms about the point that was between the fingers at first: two of them don't scroll. */
  protected handlePinch(start: nuvel.ui.events.PinchEvent<nuvel.ui.gestures.PinchContext>): void {
    const { current1: a, current2: b } = start;
    const middle = new nuvel.Point((a.x + b.x) / 2, (a.y + b.y) / 2);
    const [anchor, startZoom] = [this.locate(middle), this.zoom];
    this.animation.stop();
    start
      .getPinchContext()
      .onChange()
      .add((pinch) => {
        this.setZoom((startZoom * pinch.getSpan()) / start.getSpan());
        const drift = this.locate(middle).sub(anchor).scale(this.zoom);
        this.setOffset(this.offsetX + drift.getX(), this.offsetY + drift.getY());
      }, this);
  }

  override destroy(): void {
    nuvel.loadRetry.onRetry().remove(this.draw, this);
    this.animation.stop();
    this.renderer.cancel();
    if (this.composition) this.unfollow(this.composition);
    super.destroy();
  }
}
