import {
  Component,
  computed,
  effect,
  inject,
  linkedSignal,
  signal,
  untracked,
} from "@angular/core";
import type { EditablePicture } from "@/picture/EditablePicture";
import { ButtonComponent } from "@/vrx-ui/button/ButtonComponent";
import { GridComponent } from "@/vrx-ui/grid/GridComponent";
import { TapDirective } from "@/vrx-ui/pointer/TapDirective";
import { MessagePipe } from "../../../shared/pipes/MessagePipe";
import { listen, observe } from "../../leftMenu/editorState";
import { getGridSize, injectHostWidth } from "../../leftMenu/gridSize";
import { PictureEditor } from "../PictureEditor";
import { ResetLabel } from "../ResetLabel";
import { type FilterPreview, ImageFiltersService, ORIGINAL_TAG } from "./ImageFiltersService";

/** The selected picture in each ready-made look. Hosts hide this panel, so that its previews stay. */
@Component({
  selector: "image-filters",
  imports: [ButtonComponent, GridComponent, MessagePipe, ResetLabel, TapDirective],
  template: `
    <ui-grid
      class="contentGrid"
      [uiGridElementsPerGroup]="grid().columns"
      [uiGridGapSize]="isPortrait() ? 15 : 10"
      [uiGridOrientation]="isPortrait() ? 'horizontal' : 'vertical'"
    >
      @for (preview of filterPreviews(); track preview.name) {
        <button
          type="button"
          class="contentItemContainer"
          [class.selected]="isSelected(preview)"
          [attr.aria-pressed]="isSelected(preview)"
          [style.width.px]="tileSize()"
          [style.height.px]="tileSize()"
          (uiTap)="applyFilter(preview)"
        >
          <img alt="" draggable="false" [src]="preview.previewImageDataUrl" />
          <span>{{ "app.filters." + preview.name + ".title" | message }}</span>
        </button>
      }
    </ui-grid>
    @if (isDesktop()) {
      <div class="actionBar">
        <button type="button" uiButton (uiTap)="revertEffects()"><reset-label /></button>
      </div>
    }
  `,
  styleUrl: "../../leftMenu/leftMenu.css",
  styles: `
    ui-grid.contentGrid.uiGridHorizontal { min-height: 150px; }
    button.contentItemContainer { padding: 0; overflow: hidden; }
    button.contentItemContainer.selected { z-index: 1; scale: 1.1; }
    @media (hover: hover) { button.contentItemContainer:hover { z-index: 1; scale: 1.1; } }
    img { width: 100%; height: 100%; object-fit: cover; }
    span {
      position: absolute;
      inset: auto 0 0;
      padding: 2px;
      background: rgb(0 0 0 / 60%);
      color: #fff;
      font-size: var(--t12);
      line-height: 1.2;
    }
    @media (max-width: 767px), (max-height: 424px) { span { font-size: var(--font-medium); } }
  `,
})
export class ImageFilters extends PictureEditor {
  private readonly service = inject(ImageFiltersService);
  private readonly width = injectHostWidth();

  protected readonly grid = computed(() => getGridSize(this.width(), 10));
  protected readonly tileSize = computed(() => (this.isPortrait() ? 120 : this.grid().tileSize));
  protected readonly filterPreviews = signal<readonly FilterPreview[]>([]);

  /** Follows the selection only while the panel shows: each picture costs a rendering for every look. */
  private readonly previewedPicture = linkedSignal<EditablePicture | null, EditablePicture | null>({
    source: () => (this.width() > 0 && this.selectedPicture()) || null,
    computation: (picture, previous) => picture ?? previous?.value ?? null,
  });

  private readonly activeTag = observe(
    () => [this.selectedPicture()?.getFilters().onChange],
    () => {
      const picture = this.selectedPicture();
      return picture && this.service.getActiveFilterTag(picture);
    },
  );

  constructor() {
    super();
    effect((onCleanup) => {
      const picture = this.previewedPicture();
      if (!picture) return;
      this.filterPreviews.set([]);
      const previews = untracked(() =>
        this.service
          .createFilterPreviews(picture)
          .subscribe((preview) => this.filterPreviews.update((shown) => [...shown, preview])),
      );
      onCleanup(() => previews.unsubscribe());
    });
    listen(
      () => [this.selectedPicture() && this.service.onChange],
      () => this.onExecute.emit(),
    );
  }

  isSelected({ filter }: FilterPreview): boolean {
    return this.activeTag() === (filter?.getTag() ?? ORIGINAL_TAG);
  }

  async applyFilter(preview: FilterPreview): Promise<void> {
    const picture = this.selectedPicture();
    if (picture && !this.isSelected(preview)) await this.service.applyFilter(picture, preview);
  }

  async revertEffects(): Promise<void> {
    const picture = this.selectedPicture();
    if (picture) await this.service.revertFilters(picture);
  }
}
