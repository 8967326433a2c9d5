import {
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  Input,
  inject,
  signal,
} from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { fadeInOutVeryFastAnimation } from "@/vrx-ui/animations";
import { onHostTap } from "@/vrx-ui/pointer/TapDirective";
import { SelectionIndicatorComponent } from "@/vrx-ui/selectionList/SelectionIndicatorComponent";
import { SelectionList } from "./SelectionList";

/** An entry of a `selection-list`, which a tap selects. */
@Component({
  selector: "selection-item",
  imports: [SelectionIndicatorComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  animations: [fadeInOutVeryFastAnimation],
  template: `
    <ng-content />
    @if (!disabled) {
      <ui-selection-indicator [selected]="selected" @fadeInOutVeryFastAnimation />
    }
  `,
  styles: `
    :host { position: relative; display: block; cursor: pointer; }
    ui-selection-indicator { position: absolute; top: var(--s3); right: var(--s3); width: 28px; height: 28px; }
  `,
  host: {
    role: "checkbox",
    tabindex: "0",
    "[attr.aria-checked]": "selected",
    "[attr.aria-disabled]": "disabled",
  },
})
export class SelectionItem {
  private readonly list = inject(SelectionList);
  private readonly isSelected = signal(false);
  private readonly isDisabled = signal(false);
  private currentValue: unknown;

  constructor() {
    this.list.cleared$.pipe(takeUntilDestroyed()).subscribe(() => this.isSelected.set(false));
    onHostTap(() => {
      if (!this.disabled) this.selected = !this.selected;
    });
  }

  @Input() set value(value: unknown) {
    if (value === this.currentValue) return;
    this.currentValue = value;
    this.isSelected.set(this.list.selectedItems.isSelected(value));
  }

  get selected(): boolean {
    return this.isSelected();
  }

  @Input({ transform: booleanAttribute }) set selected(selected: boolean) {
    if (selected === this.selected || (this.disabled && this.selected)) return;
    this.isSelected.set(selected);
    this.list.selectedItems.toggle(this.currentValue);
  }

  get disabled(): boolean {
    return this.list.disabled() && this.isDisabled();
  }

  @Input({ transform: booleanAttribute }) set disabled(disabled: boolean) {
    this.isDisabled.set(disabled);
  }
}
