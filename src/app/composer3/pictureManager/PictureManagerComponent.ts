import {
  ChangeDetectionStrategy,
  Component,
  computed,
  effect,
  inject,
  input,
  output,
  viewChild,
} from "@angular/core";
import { takeUntilDestroyed, toSignal } from "@angular/core/rxjs-interop";
import { debounceTime, Subject } from "rxjs";
import type { Picture } from "@/picture/Picture";
import { ButtonComponent } from "@/vrx-ui/button/ButtonComponent";
import { GridComponent } from "@/vrx-ui/grid/GridComponent";
import { SvgIconComponent } from "@/vrx-ui/icon/SvgIconComponent";
import { LazyLoadingContainerDirective } from "@/vrx-ui/lazy/LazyLoadingContainerDirective";
import { ConnectedOverlayTrigger } from "@/vrx-ui/overlay/ConnectedOverlayTrigger";
import { DoubleTapDirective } from "@/vrx-ui/pointer/DoubleTapDirective";
import { TapDirective } from "@/vrx-ui/pointer/TapDirective";
import { ConnectedSheetMenuComponent } from "@/vrx-ui/sheet/ConnectedSheetMenuComponent";
import { SheetMenuItemComponent } from "@/vrx-ui/sheet/SheetMenuItemComponent";
import type { Point } from "@/zirca/math/Point";
import { AssetUrlPipe } from "../../shared/pipes/AssetUrlPipe";
import { MessagePipe } from "../../shared/pipes/MessagePipe";
import { Composer3Service } from "../core/Composer3Service";
import { DraggableTile } from "../leftMenu/DraggableTile";
import { injectIsPortrait, listen, observe } from "../leftMenu/editorState";
import { injectGridSize } from "../leftMenu/gridSize";
import { LeftMenuStyles } from "../leftMenu/LeftMenuStyles";
import { injectTileCount } from "../leftMenu/tileCount";
import { PictureManagerService } from "./PictureManagerService";
import { PictureView } from "./PictureView";

export interface AddPictureRequest {
  readonly picture: Picture;
  /** Where it was dropped, in window pixels. Without one, the host chooses the page. */
  readonly position?: Point;
}

const sortings = [
  { type: "date", order: "ascending", icon: "images/date_range_ascending.svg" },
  { type: "date", order: "descending", icon: "images/date_range_descending.svg" },
  { type: "alphabet", order: "ascending", icon: "images/sort_by_alpha_ascending.svg" },
  { type: "alphabet", order: "descending", icon: "images/sort_by_alpha_descending.svg" },
] as const;

type Sorting = (typeof sortings)[number];

/** The pictures at hand, to be dragged onto pages. Placing them is the host's work. */
@Component({
  selector: "picture-manager",
  imports: [
    AssetUrlPipe,
    ButtonComponent,
    ConnectedOverlayTrigger,
    ConnectedSheetMenuComponent,
    DoubleTapDirective,
    DraggableTile,
    GridComponent,
    LazyLoadingContainerDirective,
    MessagePipe,
    PictureView,
    SheetMenuItemComponent,
    SvgIconComponent,
    TapDirective,
  ],
  hostDirectives: [LeftMenuStyles],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: "./PictureManagerComponent.html",
  styleUrl: "../leftMenu/leftMenu.css",
  styles: `
    .sortBar { flex: none; display: flex; border-bottom: 1px solid var(--line); }
    .sortBar button { justify-content: flex-start; gap: var(--s2); padding-inline: var(--s3); border-radius: 0; outline-offset: -2px; }
    button.current { background: rgb(0 0 0 / 10%); }
    picture-view {
      justify-self: center;
      animation: appear 300ms;
      transition: 0.2s cubic-bezier(0.215, 0.61, 0.355, 1);
      transition-property: scale, box-shadow;
    }
    picture-view.dragEffect { animation: none; }
    picture-view.leaving { opacity: 0; transition: opacity 300ms; }
    @keyframes appear { from { opacity: 0; } }
    @media (hover: hover) { picture-view:hover { box-shadow: var(--ring); scale: 1.05; } }
    @media (orientation: portrait) { div.actionBar { padding: 0; } }
  `,
})
export class PictureManagerComponent {
  protected readonly service = inject(PictureManagerService);
  private readonly composer3 = inject(Composer3Service);
  private readonly composition = toSignal(this.composer3.composition);
  private readonly list = viewChild(LazyLoadingContainerDirective);
  private readonly isPortrait = injectIsPortrait();

  readonly showUsedCount = input(true);
  readonly onAddPicture = output<AddPictureRequest>();

  protected readonly sortings = sortings;
  protected readonly gridGap = 16;
  protected readonly grid = injectGridSize(this.gridGap);
  protected readonly orientation = computed(() => (this.isPortrait() ? "horizontal" : "vertical"));

  private readonly ownTiles = observe(
    () => [this.service.onPicturesChanged$],
    () => {
      const counts = new Map<string | undefined, number>();
      for (const element of this.composition()?.getPictureElements() ?? []) {
        const id = element.getPicture()?.getLocalId();
        counts.set(id, (counts.get(id) ?? 0) + 1);
      }
      return this.service.pictures.map((picture) => ({
        picture,
        timesUsed: counts.get(picture.getLocalId()) ?? 0,
      }));
    },
  );

  /** The newest first, as the whole selection will stand there. */
  protected readonly tiles = computed(() => [
    ...this.composer3
      .arrivingPictures()
      .map((picture) => ({ picture, timesUsed: null }))
      .reverse(),
    ...this.ownTiles(),
  ]);

  private readonly tileCount = injectTileCount(() => this.tiles().length);
  protected readonly createdTiles = computed(() => this.tiles().slice(0, this.tileCount()));

  constructor() {
    // Filling a book reports each picture.
    const changes = new Subject<void>();
    changes
      .pipe(debounceTime(0), takeUntilDestroyed())
      .subscribe(() => this.service.syncWithComposition());
    this.service.syncWithComposition();
    effect(() => {
      this.composition();
      changes.next();
    });
    listen(
      () => [this.composition()?.onPicturesChange],
      () => changes.next(),
    );
    // Sorting brings other tiles into sight.
    listen(
      () => [this.service.onPicturesChanged$],
      () => this.list()?.requestUpdate(),
    );
    listen(
      () => [this.service.onPicturesAdded$],
      () => this.list()?.element.scrollTo({ top: 0, left: 0, behavior: "smooth" }),
    );
  }

  protected get sortIcon(): string {
    if (this.service.sortedBy === "unsorted") return "images/tenzo/unsorted.svg";
    return this.service.sortOrder === "ascending"
      ? "images/tenzo/sort_asc.svg"
      : "images/tenzo/sort_desc.svg";
  }

  protected isSortOrderSelected({ type, order }: Sorting): boolean {
    return type === this.service.sortedBy && order === this.service.sortOrder;
  }

  protected sort({ type, order }: Sorting): void {
    if (type === "date") this.service.sortByDate(order === "descending");
    else this.service.sortByAlphabet(order === "descending");
  }
}
