import { Component, input, output } from "@angular/core";
import { GridComponent } from "@/vrx-ui/grid/GridComponent";
import { LazyLoadingContainerDirective } from "@/vrx-ui/lazy/LazyLoadingContainerDirective";
import { type ImageFactory, LazyLoadingImgDirective } from "@/vrx-ui/lazy/LazyLoadingImgDirective";
import { TapDirective } from "@/vrx-ui/pointer/TapDirective";
import type { Point } from "@/zirca/math/Point";
import { OfflineNotification } from "../../shared/online/OfflineNotification";
import { MessagePipe } from "../../shared/pipes/MessagePipe";
import { DraggableTile } from "./DraggableTile";
import type { GridSize } from "./gridSize";

/** In pixels. */
export const TILE_GAP = 12;

export interface ContentTile<Item> {
  readonly item: Item;
  readonly id: string;
  readonly image: string | ImageFactory;
  /** Makes a small image as large as its tile. */
  readonly imageClass?: "fillHeight" | "fillWidth";
}

export interface ContentListing<Item> {
  readonly isOnline: boolean;
  /** The message that tells why there are no tiles. */
  readonly noticeKey: string | null;
  readonly tiles: readonly ContentTile<Item>[];
  readonly grid: GridSize;
  readonly orientation: "vertical" | "horizontal";
}

/** The tiles of a content panel, to be tapped or dragged onto a page, or the reason why there are none. */
@Component({
  selector: "content-tiles",
  imports: [
    DraggableTile,
    GridComponent,
    LazyLoadingContainerDirective,
    LazyLoadingImgDirective,
    MessagePipe,
    OfflineNotification,
    TapDirective,
  ],
  template: `
    @let shown = listing();
    @if (!shown.isOnline) {
      <offline-notification
        msgKey="app.offlineNotification.onlineDesignContent.message"
        [vertical]="shown.orientation === 'vertical'"
      />
    } @else if (shown.noticeKey) {
      <p class="notice" role="status">{{ shown.noticeKey | message }}</p>
    } @else {
      <ui-grid
        class="contentGrid"
        uiLazyLoadingContainer
        [uiGridElementsPerGroup]="shown.grid.columns"
        [uiGridGapSize]="gap"
        [uiGridOrientation]="shown.orientation"
      >
        @for (tile of shown.tiles; track tile.id) {
          <button
            type="button"
            class="contentItemContainer"
            [class.ringsOnHover]="ringsOnHover()"
            [class.selected]="tile.id === selectedId()"
            [attr.aria-pressed]="selectedId() === undefined ? null : tile.id === selectedId()"
            [attr.aria-label]="labelKey() | message: $index + 1"
            [style.width.px]="shown.grid.tileSize"
            [style.height.px]="shown.grid.tileSize"
            [draggableTile]="shown.orientation"
            (tileDrop)="itemDrop.emit({ item: tile.item, position: $event })"
            (uiTap)="itemTap.emit(tile.item)"
          >
            <img
              alt=""
              class="contentItem"
              [class]="tile.imageClass"
              [uiLazyLoadingImg]="tile.image"
              [uiLazyLoadingPreloadArea]="50"
              (uiLazyLoadingOnImageLoadStart)="itemSeen.emit(tile.item)"
            />
          </button>
        }
      </ui-grid>
    }
  `,
  styleUrl: "./leftMenu.css",
  styles: ".fillHeight { height: 100%; } .fillWidth { width: 100%; }",
  host: { style: "display: contents" },
})
export class ContentTiles<Item> {
  readonly listing = input.required<ContentListing<Item>>();
  /** Names a tile by its number, since the content has no names. */
  readonly labelKey = input.required<string>();
  /** Not given for content that is added rather than chosen. */
  readonly selectedId = input<string | null>();
  readonly ringsOnHover = input(true);
  /** When its picture begins to load, shortly before the tile is in view. */
  readonly itemSeen = output<Item>();
  readonly itemTap = output<Item>();
  /** The position is in window pixels. */
  readonly itemDrop = output<{ readonly item: Item; readonly position: Point }>();

  protected readonly gap = TILE_GAP;
}
