import { ImageView } from "../../ui/image-view";
import type { ViewSorter } from "./view-sorter";
import type { ViewSorterItem } from "./view-sorter-item";

type PointerEvent = nuvel.ui.events.PointerEvent;

/** Milliseconds. */
const SCROLL_PERIOD = 25;
const MARKERS = "drag-over-after drag-over-before";

/** One drag of an entry. Positions are pixels in the sorter's scrolled content. */
export class ViewSorterDragContext {
  private readonly visual = new nuvel.ui.Component().addClass(
    "qem-composer-viewsorter-drag-visual",
  );
  /** From the visual's corner to the pointer. */
  private offset = nuvel.Point.ORIGIN;
  /** The furthest that the visual's corner goes. */
  private limit = nuvel.Point.ORIGIN;
  private x = 0;
  private y = 0;
  private drop: { readonly target: ViewSorterItem; readonly isAfter: boolean } | null = null;
  private timer = 0;

  constructor(
    private readonly sorter: ViewSorter,
    private readonly item: ViewSorterItem,
  ) {}

  initDrag(down: PointerEvent): void {
    const { sorter, item, visual } = this;
    const { width, height } = item.getImageArea().toObject();
    item.addClass("dragging");
    const image = visual
      .getOrCreateChild("div", "image-container")
      .setSize(width, height)
      .getOrCreateChild("div", "image");
    new ImageView(image).setImage(item.getCachedImage());
    this.offset = down.getPosition(item.getChild(null, "image"));
    this.limit = new nuvel.Point(
      sorter.element.scrollWidth - width,
      sorter.element.scrollHeight - height,
    );
    sorter.append(visual);
    sorter.onWheel().add(this.stopAutoScroll, this);
    this.performDragging(down);
  }

  /** Without an event after the sorter has scrolled under the pointer. */
  performDragging(event: PointerEvent | null): void {
    const { sorter, item } = this;
    if (event) {
      const { x, y } = sorter.toContent(event).sub(this.offset).toObject();
      [this.x, this.y] = [x, y];
      this.timer ||= window.setInterval(() => this.autoScroll(), SCROLL_PERIOD);
      nuvel.ui.events.Event.PREVENT_AND_STOP(event);
    }
    this.x = nuvel.math.clamp(Math.round(this.x), 0, this.limit.getX());
    this.y = nuvel.math.clamp(Math.round(this.y), 0, this.limit.getY());
    this.visual.setXY(this.x, this.y);
    const area = item.getImageArea();
    const { index, x } = sorter.getTargetInfoAt(
      this.x + area.getWidth() / 2,
      this.y + area.getHeight() / 2,
    );
    const [target, isAfter] = [sorter.getItem(index), x > 0.5];
    const isPossible =
      target?.isDraggable() || sorter.getItem(index + (isAfter ? 1 : -1))?.isDraggable();
    this.drop?.target.removeClass(MARKERS);
    this.drop = target && isPossible ? { target, isAfter } : null;
    this.drop?.target.addClass(isAfter ? "drag-over-after" : "drag-over-before");
  }

  /** Scrolls by as much as the visual sticks out. */
  autoScroll(): void {
    const { element } = this.sorter;
    const top = this.y - element.scrollTop;
    const step =
      top < 0
        ? top
        : Math.max(0, top + this.item.getImageArea().getHeight() - element.clientHeight);
    if (step === 0) return;
    element.scrollTop += step;
    this.y += step;
    this.performDragging(null);
  }

  stopAutoScroll(): void {
    window.clearInterval(this.timer);
    this.timer = 0;
  }

  /** Without an event the drag was cancelled, and moves nothing. */
  stopDragging(event: PointerEvent | null): void {
    const { sorter, item, drop } = this;
    this.stopAutoScroll();
    sorter.onWheel().remove(this.stopAutoScroll, this);
    item.removeClass("dragging");
    drop?.target.removeClass(MARKERS);
    this.visual.remove().destroy();
    if (!event) return;
    if (drop) sorter.changeItemPosition(drop.target, item, drop.isAfter);
    nuvel.ui.events.Event.PREVENT_AND_STOP(event);
  }
}
