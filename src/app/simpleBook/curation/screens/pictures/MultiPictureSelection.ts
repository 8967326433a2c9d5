import {
  ScrollingModule as CdkScrollingModule,
  CdkVirtualScrollViewport,
} from "@angular/cdk/scrolling";
import { type AfterViewInit, Component, inject, input, output, viewChild } from "@angular/core";
import { toSignal } from "@angular/core/rxjs-interop";
import { fromEvent, map, startWith } from "rxjs";
import type { PointerEvent } from "@/zirca-ui/PointerEvent";
import { SharedModule } from "../../../../shared/SharedModule";
import { ScrollingModule } from "../../../../shared/scrolling/ScrollingModule";
import { LoadAssetImagePipe } from "../../sdk/LoadAssetImagePipe";
import { type CurationPicture, CurationPictureStore } from "../../service/CurationPictureStore";

/** Pixels. */
const TILE_SIZE = 180;

const countColumns = () => Math.max(3, Math.round(innerWidth / TILE_SIZE));

/** The grid of pictures. A tap selects one, holding it shows it large. */
@Component({
  selector: "curation-multi-picture-selection",
  imports: [CdkScrollingModule, LoadAssetImagePipe, ScrollingModule, SharedModule],
  template: `
    <cdk-virtual-scroll-viewport gridScroll [gridContainer]="grid">
      <div #grid="gridContainer" ui-grid [gridElementsPerGroup]="columns()">
        <button
          *cdkVirtualFor="let picture of store.pictures$; let index = index; templateCacheSize: 0"
          type="button"
          [attr.aria-label]="picture.asset.vrimage.name"
          [attr.aria-pressed]="picture.isSelected"
          (uiTap)="toggle(picture); handleSelectItemTap($event)"
          (uiHold)="handleSelectItemHold($event, index)"
        >
          @if (picture.asset | loadAssetImage: "trim" : tilePercentage | async; as url) {
            <img alt="" draggable="false" [src]="url" />
          }
          <ui-selection-indicator [selected]="picture.isSelected" />
        </button>
      </div>
    </cdk-virtual-scroll-viewport>
  `,
  styles: `
    :host, cdk-virtual-scroll-viewport { position: absolute; inset: 0; }
    button { position: relative; aspect-ratio: 1; background: var(--line); }
    img { position: absolute; inset: 0; width: 100%; height: 100%; object-fit: cover; pointer-events: none; }
    [aria-pressed="false"] img { opacity: 0.55; }
    ui-selection-indicator { position: absolute; top: var(--s2); right: var(--s2); width: 24px; height: 24px; }
  `,
})
export class MultiPictureSelection implements AfterViewInit {
  protected readonly store = inject(CurationPictureStore);
  private readonly viewport = viewChild.required(CdkVirtualScrollViewport);

  readonly displayedPictureIndex = input(0);
  readonly pictureSelectionChange = output();
  readonly enterSinglePictureViewEvent = output<number>();

  /** More on a phone that is turned on its side. */
  protected readonly columns = toSignal(
    fromEvent(window, "resize").pipe(startWith(null), map(countColumns)),
    { requireSync: true },
  );
  /** The pictures that are there stay as they are when the phone is turned. */
  protected readonly tilePercentage = (100 * Math.min(devicePixelRatio, 2)) / countColumns();

  ngAfterViewInit(): void {
    const viewport = this.viewport();
    setTimeout(() => viewport.scrollToIndex(this.displayedPictureIndex() - 2, "auto"));
  }

  protected toggle(picture: CurationPicture): void {
    if (picture.isSelectable) picture.isSelected = !picture.isSelected;
  }

  handleSelectItemTap(event: PointerEvent): void {
    stop(event);
    this.pictureSelectionChange.emit();
  }

  handleSelectItemHold(event: PointerEvent, index: number): void {
    stop(event);
    this.enterSinglePictureViewEvent.emit(index);
  }
}

function stop(event: PointerEvent): void {
  event.preventDefault();
  event.stopPropagation();
  event.stopImmediatePropagation();
}
