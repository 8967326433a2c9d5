import type { View } from "../../composition";
import { ImageView } from "../../ui/image-view";
import type { ViewSorter } from "./view-sorter";

export class ViewSorterItem extends nuvel.ui.Component {
  static {
    nuvel.register(this, "qem.composer.ViewSorterItem");
  }

  private readonly imageElement = this.getOrCreateChild("div", "image").addClass("loading");
  private readonly label = this.getOrCreateChild("div", "label");
  private readonly imageView = new ImageView(this.imageElement);
  private view: View | null = null;
  private imageArea = nuvel.Dimension.EMPTY;

  constructor(private readonly sorter: ViewSorter) {
    super();
    this.getOrCreateChild("div", "drop-target");
  }

  protected override createElement(): HTMLElement {
    return document.createElement("li");
  }

  onSetView(): nuvel.ListenerList<View> {
    return nuvel.listOf(this, "onSetView");
  }

  setView(view: View): void {
    this.view = view;
    this.label.setText(view.getCaption());
    this.toggleClass("not-draggable", !this.isDraggable());
    if (this.isDraggable()) this.element.tabIndex = 0;
    this.imageView.setImage(this.sorter.loadImage(view));
    this.onSetView().trigger(view);
  }

  isDraggable(): boolean {
    return this.view?.isInner() ?? false;
  }

  getCachedImage(): nuvel.CachedImage | null {
    return this.imageView.getImage();
  }

  getImageArea(): nuvel.Dimension {
    return this.imageArea;
  }

  setImageElementSize(size: nuvel.Dimension): void {
    this.imageArea = size;
    this.imageElement.setSize(size.getWidth(), size.getHeight());
  }
}
