import {
  type AfterViewInit,
  ChangeDetectorRef,
  Component,
  type ElementRef,
  inject,
  input,
  viewChild,
  viewChildren,
} from "@angular/core";
import { DragDropDirective } from "@/vrx-ui/drag/DragDropDirective";
import { Composer3Module } from "../../../composer3/Composer3Module";
import {
  type RearrangerItem,
  RearrangerViewItemType,
  type SimpleBookViewModel,
} from "./SimpleBookViewModel";

/** The spreads of a book, whose pages can be dragged and deleted. It lies exactly over the overview. */
@Component({
  selector: "rearrange-grid",
  imports: [Composer3Module],
  template: `
    @let book = model();
    <div
      #list
      class="spreads"
      uiDragDropContainer
      uiReorderAnimationContainer
      [uiReorderInfo]="book.reorderInfo"
      [uiReorderAnimationDuration]="0.25"
      (onDrop)="book.onDrop($event)"
    >
      @for (parts of book.rearrangerViewItems; track $index; let viewIndex = $index) {
        @let view = book.views[viewIndex];
        <div class="spread" [style.width.px]="itemWidth()">
          <div class="parts" [style.aspect-ratio]="view.getWidth() / view.getHeight()">
            @for (part of parts; track $index; let partIndex = $index) {
              @if (part.type === RearrangerViewItemType.REARRANGEABLE_ITEM) {
                <div
                  class="part movable"
                  tabindex="0"
                  role="group"
                  uiDragDrop
                  uiReorderAnimation
                  [uiDragHandleTouchScroll]="true"
                  [class.half]="!book.mergedProduct"
                  [attr.aria-label]="'app.simpleBook.rearrange.' + (book.mergedProduct ? 'spread' : 'page') | message: getPartLabel(viewIndex, partIndex)"
                  [attr.aria-description]="'app.simpleBook.rearrange.keys' | message"
                >
                  @defer (on viewport) {
                    <view-preview [viewOrPage]="getItem(viewIndex, partIndex)" [renderSize]="renderSize() / (book.mergedProduct ? 1 : 2)" />
                  } @placeholder {
                    <span class="undrawn"></span>
                  }
                  <delete-icon
                    [label]="'app.simpleBook.rearrange.delete.' + (book.mergedProduct ? 'spread' : 'page') | message: getPartLabel(viewIndex, partIndex)"
                    (onDelete)="book.onDelete(viewIndex, partIndex)"
                  />
                </div>
              } @else if (part.type === RearrangerViewItemType.EMPTY_ITEM) {
                <div class="part half fixed"></div>
              } @else {
                <div class="part fixed">
                  <view-preview [viewOrPage]="getFixedView(viewIndex)" [renderSize]="renderSize()" />
                </div>
              }
            }
          </div>
          <span class="label">{{ getLabel(viewIndex) }}</span>
        </div>
      }
    </div>
  `,
  styleUrl: "../spreads.css",
  styles: `
    .parts { display: flex; gap: 4px; }
    .part { position: relative; display: flex; width: 100%; background: var(--paper); box-shadow: var(--shadow-1); }
    .half { width: calc(50% - 2px); }
    .movable { cursor: grab; }
    .fixed { opacity: 0.45; }
    .undrawn { flex: auto; }
  `,
})
export class RearrangeGrid implements AfterViewInit {
  readonly model = input.required<SimpleBookViewModel>();
  /** All in pixels. */
  readonly itemWidth = input.required<number>();
  readonly renderSize = input.required<number>();
  readonly scrollTop = input(0);

  /** In the order of the model's `rearrangeableItems`. */
  readonly draggables = viewChildren(DragDropDirective);

  protected readonly RearrangerViewItemType = RearrangerViewItemType;
  private readonly list = viewChild.required<ElementRef<HTMLElement>>("list");
  private readonly changes = inject(ChangeDetectorRef);

  /** Not by a binding, which is applied while the list is still empty. */
  ngAfterViewInit(): void {
    this.list().nativeElement.scrollTop = this.scrollTop();
  }

  getCurrentScrollTop(): number {
    return this.list().nativeElement.scrollTop;
  }

  /** For the time in which the overview behind it gets the new order: drawing that here too would hold it up. */
  freeze(): void {
    this.changes.detach();
  }

  protected getItem(viewIndex: number, partIndex: number): RearrangerItem {
    const model = this.model();
    return model.rearrangeableItems[model.getRearrangeableItemIndex(viewIndex, partIndex)];
  }

  /** The fixed spread at the end moves up when others are deleted. */
  protected getFixedView(viewIndex: number): RearrangerItem {
    const model = this.model();
    if (!model.mergedProduct) return model.views[viewIndex];
    return model.getAllRearrangerItems()[model.translateViewIndexToRearrangerIndex(viewIndex, 0)];
  }

  protected getLabel(viewIndex: number): string {
    return this.model().getPageLabelForView(viewIndex);
  }

  /** Where one part is the blank inside of the cover, the view has a single page. */
  protected getPartLabel(viewIndex: number, partIndex: number): string {
    const model = this.model();
    if (model.mergedProduct) return this.getLabel(viewIndex);
    const pages = model.views[viewIndex].getPages();
    return String(model.getPageNumber(pages[partIndex] ?? pages[0]));
  }
}
