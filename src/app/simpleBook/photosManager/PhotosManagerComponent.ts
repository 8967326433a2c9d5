import {
  Component,
  computed,
  DestroyRef,
  ElementRef,
  inject,
  input,
  model,
  NgZone,
  type OnInit,
  output,
  signal,
  viewChild,
} from "@angular/core";
import { firstValueFrom, Subject } from "rxjs";
import type { Picture } from "@/picture/Picture";
import { createStyleClass } from "@/vrx-ui/branding/styleClass";
import {
  moveItemInArray,
  type ReorderInfo,
  switchElementsInArray,
} from "@/vrx-ui/reorder/reorderInfo";
import { sleep } from "@/zirca/async";
import { Composer3Service } from "../../composer3/core/Composer3Service";
import { observe } from "../../composer3/leftMenu/editorState";
import { injectGridSize } from "../../composer3/leftMenu/gridSize";
import { injectTileCount } from "../../composer3/leftMenu/tileCount";
import { SharedModule } from "../../shared/SharedModule";
import { type Drop, getDropIndex } from "../drop";
import { getInnerPages } from "../service/bookPages";
import { DEFAULT_DENSITY } from "../service/SimpleBookService";
import { TUTORIAL_KEYS, TutorialService } from "../tutorial/TutorialService";
import { PhotosManagerService } from "./PhotosManagerService";
import { WizardPictureView } from "./WizardPictureView";

export enum DragSource {
  COVER,
  PAGES,
}

export const MAX_DENSITY = 6;

/** Milliseconds. */
const HINT_DELAY = 500;

const SORTS = [
  { type: "date", order: "ascending", icon: "date_range_ascending" },
  { type: "date", order: "descending", icon: "date_range_descending" },
  { type: "alphabet", order: "ascending", icon: "sort_by_alpha_ascending" },
  { type: "alphabet", order: "descending", icon: "sort_by_alpha_descending" },
] as const;

/** The wizard's pictures for cover and pages, to be reordered and deleted by dragging. */
@Component({
  selector: "photos-manager",
  imports: [SharedModule, WizardPictureView],
  templateUrl: "./PhotosManagerComponent.html",
  styleUrl: "./PhotosManagerComponent.css",
  host: { "[style.--grid-bottom-spacing.px]": "0.75 * gridElementSize()" },
})
export class PhotosManagerComponent implements OnInit {
  protected readonly photos = inject(PhotosManagerService);
  private readonly composer3 = inject(Composer3Service);
  private readonly tutorial = inject(TutorialService);
  private readonly life = inject(DestroyRef);
  private readonly zone = inject(NgZone);

  readonly pictureDensity = model(DEFAULT_DENSITY);
  readonly coverDesignable = input(false);
  /** Where the wizard has no room for its own control. */
  readonly showDensity = input(false);
  /** A reordering has been shown to its end. */
  readonly onApplySorting = output();
  readonly onAddPictures = output();
  readonly onDrag = output();
  readonly onDrop = output();

  readonly gridGap = 10;
  /** Seconds. */
  readonly reorderAnimationDuration = 0.3;
  private readonly grid = injectGridSize(this.gridGap);
  readonly gridElementSize = computed(() => this.grid().tileSize);
  readonly numberOfColumns = computed(() => this.grid().columns);
  readonly isDragging = signal(false);
  private readonly pictureCount = observe(
    () => [this.photos.onPicturesChanged$],
    () => this.photos.pictures.length + this.composer3.arrivingPictures().length,
  );
  private readonly tileCount = injectTileCount(this.pictureCount);

  draggedPicture: { readonly picture: Picture; readonly source: DragSource } | null = null;
  coverReorderInfo: ReorderInfo = [];
  reorderInfo: ReorderInfo = [];

  private readonly mobileDensityTrigger = viewChild("densityTrigger", { read: ElementRef });
  protected readonly reorderAnimationEnd$ = new Subject<void>();
  protected readonly DragSource = DragSource;
  protected readonly sorts = SORTS;
  protected readonly densities = Array.from({ length: MAX_DENSITY }, (_, index) => index + 1);
  protected readonly deleteZoneHover = createStyleClass({ "": { background: "#888 !important" } });

  ngOnInit(): void {
    this.life.onDestroy(() => this.reorderAnimationEnd$.complete());
    sleep().then(() => this.checkForTutorial());
  }

  /** With those that have arrived while others are being read. */
  protected get pagePictures(): readonly Picture[] {
    const pictures = [...this.photos.pictures, ...this.composer3.arrivingPictures()];
    return pictures.slice(0, this.tileCount());
  }

  protected get sortIcon(): string {
    const { sortedBy, sortOrder } = this.photos;
    if (sortedBy === "unsorted") return "images/tenzo/sort";
    return sortOrder === "ascending" ? "images/tenzo/sort_asc" : "images/tenzo/sort_desc";
  }

  /** On the inner pages. */
  getTimesUsed(picture: Picture): number {
    return this.countUses().get(picture.getLocalId()) ?? 0;
  }

  /** Counted once for all tiles, since the screen asks at every check. */
  protected countUses(): ReadonlyMap<string, number> {
    const composition = this.composer3.compositionSnapshot;
    const counts = new Map<string, number>();
    for (const page of composition ? getInnerPages(composition) : []) {
      for (const id of page.getPictures().map((picture) => picture.getLocalId())) {
        counts.set(id, (counts.get(id) ?? 0) + 1);
      }
    }
    return counts;
  }

  protected handleDragStart(picture: Picture, source: DragSource): void {
    this.draggedPicture = { picture, source };
    this.zone.run(() => {
      this.isDragging.set(true);
      this.onDrag.emit();
    });
  }

  protected handleDragEnd(): void {
    this.isDragging.set(false);
    this.onDrop.emit();
  }

  async handleRearrange(drop: Drop | null, inCoverGroup = false): Promise<void> {
    if (!drop || drop.toIndex < 0) return;
    const to = getDropIndex(drop);
    if (to === drop.fromIndex) return;
    const reorder = drop.dropPosition === "center" ? switchElementsInArray : moveItemInArray;
    if (inCoverGroup) {
      this.coverReorderInfo = reorder(this.photos.coverPictures, drop.fromIndex, to);
    } else {
      this.reorderInfo = reorder(this.photos.pictures, drop.fromIndex, to);
      this.photos.setLastCustomSort();
    }
    await firstValueFrom(this.reorderAnimationEnd$, { defaultValue: undefined });
    // A panel that was closed meanwhile has no listeners any more, but the book must follow.
    if (this.life.destroyed) this.photos.onPicturesChanged$.next();
    else this.onApplySorting.emit();
  }

  deleteDroppedPicture(): void {
    const composition = this.composer3.compositionSnapshot;
    if (!this.draggedPicture || !composition) return;
    const { picture, source } = this.draggedPicture;
    const isFromCover = source === DragSource.COVER;
    if (isFromCover) this.photos.deletePictureFromCover(picture);
    else this.photos.deletePictureFromPages(picture);
    composition
      .getPages()
      .filter((page) => page.isCover() === isFromCover)
      .flatMap((page) => page.getPictureElements())
      .find((element) => this.photos.areSamePictures(element.getPicture(), picture))
      ?.remove();
    this.draggedPicture = null;
  }

  protected deleteByKey(picture: Picture, source: DragSource): void {
    this.draggedPicture = { picture, source };
    this.deleteDroppedPicture();
  }

  async checkForTutorial(): Promise<void> {
    const key = TUTORIAL_KEYS.MOBILE_PHOTOMANAGER;
    const trigger = this.mobileDensityTrigger();
    if (!trigger || !this.tutorial.isTutorialNeeded(key)) return;
    await sleep(HINT_DELAY);
    if (this.life.destroyed) return;
    await this.tutorial.showTutorialForElement({
      highlightedElement: trigger,
      tutorialText: nuvel.message("app.tenzo.wizard.tutorial.density"),
      allowElementInteraction: false,
      isLast: true,
    });
    this.tutorial.setTutorialDone(key);
  }
}
