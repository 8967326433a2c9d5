import type { PictureList } from "./picture-list";

/** A box that points at the selected entry of a picture list. */
export class PictureEntryContextBox extends nuvel.ui.ContextBox {
  static {
    nuvel.register(this, "qem.media.PictureEntryContextBox");
  }

  private list: PictureList<unknown> | null = null;
  private readonly singleSelectionMode = this.getData("singleSelectionMode") === "true";
  /** The entry for which it was last shown. */
  private index = -1;

  constructor(element?: HTMLElement | string | null) {
    super(element);
    this.hide();
    this.setPictureList(nuvel.ui.get<PictureList<unknown>>(this.getData("list")));
  }

  setPictureList(list: PictureList<unknown> | null): void {
    if (list === this.list) return;
    this.follow("remove");
    this.list = list;
    list?.append(this);
    this.follow("add");
    this.update();
  }

  private follow(how: "add" | "remove"): void {
    const { list } = this;
    if (!list || list.isDestroyed()) return;
    list.onSelectionChanged()[how](this.update, this);
    list.onPicturesChanged()[how](this.update, this);
    list.onResize()[how](this.updatePosition, this);
    list.onScroll()[how](this.updatePosition, this);
  }

  private hasTooManySelected(): boolean {
    return this.singleSelectionMode && (this.list?.getSelectionCount() ?? 0) > 1;
  }

  update(): void {
    const index = this.list?.getSelectedIndex() ?? -1;
    if (this.hasTooManySelected()) {
      this.hide();
    } else if (index !== this.index) {
      this.hide();
      this.index = index;
      this.updatePosition();
    }
  }

  updatePosition(): void {
    const { list, index } = this;
    if (!list || index < 0 || this.isDisabled() || this.hasTooManySelected()) return;
    const area = list.getIndexBounds(index);
    this.setAlignArea({
      left: area.getX(),
      top: area.getY(),
      width: area.getWidth(),
      height: area.getHeight(),
      parent: {
        width: list.getWidth(),
        height: list.getHeight(),
        scrollX: list.getScrollX(),
        scrollY: list.getScrollY(),
      },
    }).show();
  }

  override destroy(): void {
    this.follow("remove");
    super.destroy();
  }
}
