import { type View, ViewImageLoader } from "../../composition";
import type { CompositionProvider } from "../../composition/view-list/view-list";
import { MovePagesCommand } from "../commands";
import { Editor } from "../editor/editor";
import { ViewSorterDragContext } from "./view-sorter-drag-context";
import { ViewSorterItem } from "./view-sorter-item";
import "./view-sorter.css";

const DEFAULT_IMAGE_SIZE = 200;
/** Below this nobody tells one page from another, or gets a finger on it. */
const MIN_IMAGE_SIZE = 64;
/** Tells the layer in which the pages are sorted that they would lose their new order with it. */
const WORK = "data-holds-work";

/** All views in a grid, which the style sheet lays out. Inner ones are dragged, or moved by arrow keys, to another place. */
export class ViewSorter extends nuvel.ui.Component {
  static {
    nuvel.register(this, "qem.composer.ViewSorter");
  }

  private readonly loader = new ViewImageLoader();
  private provider: CompositionProvider | null = null;
  private imageSize = Number(this.getData("imageSize", DEFAULT_IMAGE_SIZE));
  private drag: ViewSorterDragContext | null = null;

  constructor(element?: HTMLElement | string | null) {
    super(element);
    this.onDragDetect().add((drag) => {
      const move = drag.getPointerEvent() as nuvel.ui.events.PointerMoveEvent;
      this.startDrag(move.getPointerDownEvent(), drag);
    });
    this.onHold().add((down) => this.startDrag(down, down));
    // Otherwise the browser takes a finger that moves up or down as scrolling, even where nothing scrolls.
    this.element.addEventListener(
      "touchmove",
      (event) => {
        if (this.drag || this.getMaxScrollY() <= 0) event.preventDefault();
      },
      { passive: false },
    );
    this.element.addEventListener("keydown", (event) => this.handleKey(event));
  }

  protected override createElement(): HTMLElement {
    return document.createElement("ul");
  }

  setCompositionProvider(provider: CompositionProvider | null): void {
    const old = this.provider;
    if (provider === old) return;
    if (old && !nuvel.isDestroyed(old)) {
      if (old instanceof Editor) old.setViewSorter(null);
      old.onSetComposition().remove(this.setup, this);
    }
    this.provider = provider;
    if (provider instanceof Editor) provider.setViewSorter(this);
    provider?.onSetComposition().add(this.setup, this);
    this.setup();
  }

  /** The longer side of the narrowest view's image. */
  setImageSize(size: number): void {
    this.imageSize = Math.max(MIN_IMAGE_SIZE, size);
    this.setup();
  }

  private getViews(): readonly View[] {
    return this.provider?.getComposition()?.getViews() ?? [];
  }

  private getEntrySize(): nuvel.Dimension {
    const ratio = Math.min(...this.getViews().map((view) => view.getSize().getAspectRatio()));
    return new nuvel.Dimension(ratio, 1).contain(this.imageSize, this.imageSize).getSize();
  }

  /** Builds the entries, in the composition's order. */
  setup(): void {
    this.endDrag(null);
    this.empty();
    this.element.toggleAttribute(WORK, false);
    const size = this.getEntrySize();
    this.getViews().forEach((view, index) => {
      const item = new ViewSorterItem(this).setData("sortIndex", index);
      this.append(item);
      item.setImageElementSize(size);
      item.setView(view);
    });
  }

  loadImage(view: View): nuvel.CachedImage {
    return this.loader.loadImage(
      view,
      this.imageSize * nuvel.ui.window.getDevicePixelRatio(),
      qem.imageCache,
    );
  }

  private getItems(): ViewSorterItem[] {
    return this.getChildren().filter((child) => child instanceof ViewSorterItem);
  }

  getItem(index: number): ViewSorterItem | null {
    return this.getItems()[index] ?? null;
  }

  /** Where a pointer is in the scrolled content. */
  toContent(event: nuvel.ui.events.PointerEvent): nuvel.Point {
    const { element } = this;
    const { left, top } = element.getBoundingClientRect();
    return event
      .getPosition(nuvel.ui.window)
      .sub(
        new nuvel.Point(
          left + element.clientLeft - element.scrollLeft,
          top + element.clientTop - element.scrollTop,
        ),
      );
  }

  /** The entry at a point of the content, −1 for none, and where in it the point lies, from 0 to 1. */
  getTargetInfoAt(x: number, y: number): { index: number; x: number; y: number } {
    const places = this.getItems().map(({ element }, index) => ({
      index,
      x: (x - element.offsetLeft) / element.offsetWidth,
      y: (y - element.offsetTop) / element.offsetHeight,
    }));
    return (
      places.find((place) => place.x >= 0 && place.x < 1 && place.y >= 0 && place.y < 1) ?? {
        index: -1,
        x: 0,
        y: 0,
      }
    );
  }

  changeItemPosition(target: ViewSorterItem, item: ViewSorterItem, insertAfter: boolean): void {
    if (target === item) return;
    if (insertAfter) target.after(item);
    else target.before(item);
    this.element.toggleAttribute(WORK, true);
  }

  movePagesInEditor(): void {
    const { provider } = this;
    if (!(provider instanceof Editor) || provider.isDestroyed()) return;
    provider.doCommand(
      new MovePagesCommand(
        provider,
        this.getItems().map((item) => Number(item.getData("sortIndex"))),
      ),
    );
  }

  private startDrag(
    down: nuvel.ui.events.PointerDownEvent | null,
    event: nuvel.ui.events.PointerEvent,
  ): void {
    if (!down || this.drag || down.getButton() !== 0) return;
    const { x, y } = this.toContent(down).toObject();
    const item = this.getItem(this.getTargetInfoAt(x, y).index);
    if (!item?.isDraggable()) return;
    // A page that sticks out would scroll the list to its end, even while it is only held.
    item.scrollIntoView();
    const drag = new ViewSorterDragContext(this, item);
    this.drag = drag;
    drag.initDrag(down);
    drag.performDragging(event);
    down.onPointerMove().add((move) => this.drag?.performDragging(move), this);
    down.onPointerUp().add(this.endDrag, this);
    down.onPointerCancel().add(() => this.endDrag(null), this);
  }

  private endDrag(up: nuvel.ui.events.PointerEvent | null): void {
    this.drag?.stopDragging(up);
    this.drag = null;
  }

  private handleKey(event: KeyboardEvent): void {
    const step = { ArrowLeft: -1, ArrowRight: 1 }[event.key];
    const items = this.getItems();
    const index = items.findIndex((item) => item.element === event.target);
    if (!step || index < 0 || !items[index + step]?.isDraggable()) return;
    event.preventDefault();
    event.stopPropagation();
    this.changeItemPosition(items[index + step], items[index], step > 0);
    items[index].focus();
  }

  override destroy(): void {
    this.setCompositionProvider(null);
    super.destroy();
  }
}
