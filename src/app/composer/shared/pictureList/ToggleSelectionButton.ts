import { Component, computed, Input, type OnDestroy, signal } from "@angular/core";
import { Pressable } from "../../../shared/buttons/Pressable";
import { downgrade } from "../../../utils/bridge/marks";
import "./ToggleSelectionButton.css";

/** Selects all pictures of a list, or none when some are selected. Its host gives it its words. */
@downgrade()
@Component({
  selector: "toggle-selection-button",
  hostDirectives: [Pressable],
  template: "<ng-content />",
  host: {
    "[class.disabled]": "disabled()",
    "[class.selectAll]": "!selected()",
    "[class.deselectAll]": "selected()",
    "[attr.aria-disabled]": "disabled()",
    "[title]": "title()",
    "(click)": "toggle()",
  },
})
export class ToggleSelectionButton implements OnDestroy {
  readonly selected = signal(false);
  readonly disabled = signal(true);
  protected readonly title = computed(() =>
    nuvel.message(`app.selectedImages.${this.selected() ? "deselectAll" : "selectAll"}.tooltip`),
  );
  private pictureList: qem.media.PictureList | null = null;

  @Input() set list(list: qem.media.PictureList | null | undefined) {
    this.follow("remove");
    this.pictureList = list ?? null;
    this.follow("add");
    this.updateState();
  }

  /** Leaves out what the design has. */
  @Input() onlyMissing = false;

  ngOnDestroy(): void {
    this.follow("remove");
  }

  updateState(): void {
    this.disabled.set(!this.pictureList?.getItemCount());
    this.selected.set(!!this.pictureList?.getSelectionCount());
  }

  protected toggle(): void {
    if (this.selected()) this.pictureList?.deselectAll();
    else if (this.onlyMissing) this.pictureList?.selectMissing();
    else if (!this.disabled()) this.pictureList?.selectAll();
  }

  private follow(how: "add" | "remove"): void {
    if (this.pictureList?.isDestroyed()) return;
    this.pictureList?.onSelectionChanged()[how](this.updateState, this);
    this.pictureList?.onPicturesChanged()[how](this.updateState, this);
  }
}
