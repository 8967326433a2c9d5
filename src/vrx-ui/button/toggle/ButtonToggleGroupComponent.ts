import {
  type AfterContentInit,
  Component,
  ContentChildren,
  EventEmitter,
  forwardRef,
  Input,
  type OnChanges,
  type OnDestroy,
  Output,
  QueryList,
  type SimpleChanges,
} from "@angular/core";
import { Subscription } from "rxjs";
import { moveFocus } from "../../keys";
import { ButtonToggleComponent, ToggleGroup } from "./ButtonToggleComponent";

/** A row of toggles of which at most one is selected. */
@Component({
  selector: "ui-button-toggle-group",
  providers: [{ provide: ToggleGroup, useExisting: forwardRef(() => ButtonToggleGroupComponent) }],
  host: { role: "radiogroup", "[class.disabled]": "disabled", "(keydown)": "handleKey($event)" },
  template: `<ng-content select="ui-button-toggle" />`,
  styles: `
    :host { display: inline-flex; }
    :host(.disabled) { opacity: 0.5; pointer-events: none; }
  `,
})
export class ButtonToggleGroupComponent
  implements ToggleGroup, OnChanges, AfterContentInit, OnDestroy
{
  @ContentChildren(ButtonToggleComponent) private toggles = new QueryList<ButtonToggleComponent>();
  private selections = new Subscription();
  private size = 35;
  private value: string | null = null;

  @Input() disabled = false;
  /** Taken when all inputs are set, so that a group which is disabled with it reports nothing. */
  @Input("selectedValue") givenValue: string | null = null;
  /** Also for what a binding selects. */
  @Output() readonly selectedValueChange = new EventEmitter<string | null>();

  /** The outer size of each toggle. */
  get toggleSize(): number {
    return this.size;
  }

  @Input()
  set toggleSize(size: number) {
    this.size = size;
    for (const toggle of this.toggles) toggle.matchIconSize(size);
  }

  get selectedValue(): string | null {
    return this.value;
  }

  /** A value that no toggle has leaves them as they are. */
  set selectedValue(value: string | null) {
    if (value === this.value) return;
    this.value = value;
    const toggle = value ? this.toggles.find((each) => each.value === value) : undefined;
    if (toggle) toggle.selected = true;
    if (!this.disabled) this.selectedValueChange.emit(value);
  }

  ngOnChanges(changes: SimpleChanges): void {
    if ("givenValue" in changes) this.selectedValue = this.givenValue;
  }

  ngAfterContentInit(): void {
    this.setUpToggles();
    this.toggles.changes.subscribe(() => this.setUpToggles());
  }

  ngOnDestroy(): void {
    this.selections.unsubscribe();
  }

  protected handleKey(event: KeyboardEvent): void {
    moveFocus(event, "ui-button-toggle:not([aria-disabled])")?.click();
  }

  private setUpToggles(): void {
    this.selections.unsubscribe();
    this.selections = new Subscription();
    for (const toggle of this.toggles) {
      toggle.matchIconSize(this.size);
      this.selections.add(
        toggle.selectedChange.subscribe((isSelected) => isSelected && this.select(toggle)),
      );
    }
    const selected = this.toggles.find((toggle) => toggle.selected);
    if (selected) this.select(selected);
    else this.selectedValue = null;
  }

  private select(toggle: ButtonToggleComponent): void {
    this.selectedValue = toggle.value;
    for (const other of this.toggles) if (other !== toggle) other.selected = false;
  }
}
