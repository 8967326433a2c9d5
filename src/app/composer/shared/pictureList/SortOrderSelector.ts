import { Component, Input, inject, input, output } from "@angular/core";
import { BrandingService } from "../../../services/branding/BrandingService";
import { SvgIcon } from "../../../shared/buttons/SvgIcon";
import { MessagePipe } from "../../../shared/pipes/MessagePipe";
import { PopOver } from "../../../shared/popover/PopOver";
import { PopOverItem } from "../../../shared/popover/PopOverItem";
import { PopOverToggle } from "../../../shared/popover/PopOverToggle";
import { downgrade } from "../../../utils/bridge/marks";

type SortOrder = qem.media.PictureListSortOrder;

/** A menu of the orders in which a picture list can be sorted. */
@downgrade()
@Component({
  selector: "sort-order-selector",
  imports: [MessagePipe, PopOver, PopOverItem, PopOverToggle, SvgIcon],
  template: `
    <pop-over>
      <pop-over-toggle>
        <button type="button" [class.active]="sorted()">
          {{ "app.editor.pictureSource.sortOrder" + (sorted() ? "" : ".null") | message }}
          <svg-icon
            path="images/button/sortphotos"
            [fullSize]="false"
            [highlight]="sorted()"
            [highlightColor]="highlightColor"
            normalColor="#b1b4bc"
          />
        </button>
      </pop-over-toggle>
      <div class="pop-over-content">
        @for (entry of sortOrders; track entry.id) {
          <pop-over-item
            [attr.aria-pressed]="entry.order === selectedSortOrder"
            (click)="selectedSortOrder = entry.order"
          >
            {{ "app.editor.pictureSource.sortOrder." + entry.id | message }}
            <span class="tick"></span>
          </pop-over-item>
        }
      </div>
    </pop-over>
  `,
  styles: `
    button {
      display: flex;
      align-items: center;
      gap: var(--s2);
      min-height: 44px;
      padding: 0 var(--s2);
      color: var(--ink-soft);
      font-size: var(--t14);
      outline-offset: -2px;
    }
    button.active { color: var(--ink); }
    svg-icon, .tick { flex: none; width: 20px; height: 20px; }
    pop-over-toggle { vertical-align: middle; }
    pop-over-item { justify-content: space-between; white-space: nowrap; }
    [aria-pressed="true"] > .tick {
      background: var(--accent);
      mask: var(--nuvel-ui-check) center / contain no-repeat;
    }
  `,
})
export class SortOrderSelector {
  readonly sorted = input(false);
  /** Follows every assignment, also one of the current order. */
  readonly onSortOrderChanged = output<SortOrder>();

  protected readonly sortOrders = (["NAME", "NAME_INV", "EXIF_DATE", "EXIF_DATE_INV"] as const).map(
    (name) => ({ order: qem.media.PictureListSortOrder[name], id: name.toLowerCase() }),
  );
  protected readonly highlightColor = inject(BrandingService).getBrandingValue(
    ["colors", "secondary-color"],
    "#3fa6fa",
  );
  private order: SortOrder = qem.media.PictureListSortOrder.NAME;

  @Input() set selectedSortOrder(order: SortOrder) {
    this.order = order;
    this.onSortOrderChanged.emit(order);
  }

  get selectedSortOrder(): SortOrder {
    return this.order;
  }
}
