import {
  type AfterContentInit,
  Component,
  ContentChildren,
  EventEmitter,
  forwardRef,
  Input,
  Output,
  QueryList,
} from "@angular/core";
import { moveFocus } from "../../keys";
import { ButtonToggleComponent, DEFAULT_TOGGLE_SIZE, ToggleGroup } from "./ButtonToggleComponent";

/** A row of toggles of which at most one is selected. Reports only what the user does. */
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
export class ButtonToggleGroupComponent implements ToggleGroup, AfterContentInit {
  @ContentChildren(ButtonToggleComponent) private toggles = new QueryList<ButtonToggleComponent>();
  private value: string | null = null;

  @Input() disabled = false;
  /** The outer size of each toggle. */
  @Input() toggleSize = DEFAULT_TOGGLE_SIZE;
  @Output() readonly selectedValueChange = new EventEmitter<string>();

  get selectedValue(): string | null {
    return this.value;
  }

  @Input()
  set selectedValue(value: string | null) {
    this.value = value;
    const toggle = this.findToggle(value);
    if (toggle) this.handleSelection(toggle, false);
  }

  ngAfterContentInit(): void {
    this.setUpToggles();
    this.toggles.changes.subscribe(() => this.setUpToggles());
  }

  handleSelection(toggle: ButtonToggleComponent, isByUser: boolean): void {
    this.value = toggle.value;
    toggle.selected = true;
    for (const other of this.toggles.filter((other) => other !== toggle && other.selected)) {
      other.selected = false;
      if (isByUser) other.selectedChange.emit(false);
    }
    if (isByUser) this.selectedValueChange.emit(toggle.value);
  }

  protected handleKey(event: KeyboardEvent): void {
    moveFocus(event, "ui-button-toggle:not([aria-disabled])")?.click();
  }

  private setUpToggles(): void {
    const toggle = this.toggles.find(({ selected }) => selected) ?? this.findToggle(this.value);
    if (toggle) this.handleSelection(toggle, false);
  }

  private findToggle(value: string | null): ButtonToggleComponent | undefined {
    return value ? this.toggles.find((toggle) => toggle.value === value) : undefined;
  }
}
