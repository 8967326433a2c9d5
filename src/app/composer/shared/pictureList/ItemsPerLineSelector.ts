import { Component, Input, output } from "@angular/core";
import { MessagePipe } from "../../../shared/pipes/MessagePipe";
import { downgrade } from "../../../utils/bridge/marks";

/** A row of icons that sets how many pictures a list shows side by side. */
@downgrade()
@Component({
  selector: "items-per-line-selector",
  imports: [MessagePipe],
  template: `
    @for (value of values; track value) {
      @let name = "ItemsPerLineSelector-items" + value;
      @let label = "app.itemsPerLine.tooltip" | message: value;
      <button
        type="button"
        [class]="value === itemsPerLine ? [name, name + '--active'] : name"
        [style.--count]="value"
        [title]="label"
        [attr.aria-label]="label"
        [attr.aria-pressed]="value === itemsPerLine"
        (click)="itemsPerLine = value"
      ></button>
    }
  `,
  styles: `
    :host { display: flex; }
    button {
      display: grid;
      place-items: center;
      width: 44px;
      height: 44px;
      color: color-mix(in srgb, var(--ink-soft) 55%, transparent);
      outline-offset: -2px;
    }
    button:hover { color: var(--ink-soft); }
    button[aria-pressed="true"] { color: var(--accent); }
    /* As many squares across as there will be pictures. */
    button::before {
      --step: calc(24px / var(--count));
      content: "";
      width: 24px;
      height: 24px;
      background: conic-gradient(at calc(100% - 2px) calc(100% - 2px), transparent 75%, currentColor 0)
        0 0 / var(--step) var(--step);
    }
  `,
})
export class ItemsPerLineSelector {
  /** Bound before the count, which is checked against it. */
  @Input() values?: readonly number[];
  readonly onItemsPerLineChanged = output<number>();

  private count = 0;

  @Input() set itemsPerLine(wanted: number) {
    const count = this.check(wanted);
    if (count === this.count) return;
    this.count = count;
    this.onItemsPerLineChanged.emit(count);
  }

  get itemsPerLine(): number {
    return this.count;
  }

  private check(count: number): number {
    if (!this.values || this.values.includes(count)) return count;
    console.warn(`Items per line ${count} is not an allowed value.`);
    if (this.count !== 0) return this.count;
    console.warn(`Using ${this.values[0]} as fallback`);
    return this.values[0];
  }
}
