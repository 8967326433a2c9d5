/*
 * Shows projected content as a selectable tile and turns gestures on it into changes of its
 * selected state. Gestures that select go through toggle(), which writes to the `selected` setter,
 * the one place that stores the state and emits the change. The signal `listSelectionActive`,
 * written from outside, decides whether a tap on the tile selects it or is passed on as `itemTap`.
 * The two hover flags affect only how the indicator looks, never the selection.
 */
import { Component, EventEmitter, forwardRef, Input, Output, signal } from "@angular/core";
import { i18n } from "@/zirca/i18n";
import type { TapEvent } from "@/zirca-ui/gestures";
import type { PointerEvent } from "@/zirca-ui/PointerEvent";
import { BRANDING_COMPONENT, BrandingDirective } from "../branding/BrandingDirective";
import { lightenColor } from "../branding/colors";
import type { BrandingComponent } from "../branding/HostBranding";
import type { StyleRecord } from "../branding/styleClass";
import type { Theme } from "../branding/theme";
import { VERY_FAST } from "../durations";
import { HoldDirective } from "../pointer/HoldDirective";
import { TapDirective } from "../pointer/TapDirective";
import { isTouchDevice$ } from "../responsive/Breakpoint";
import { SelectionIndicatorComponent } from "./SelectionIndicatorComponent";

/** Wraps one tile of a selection list. */
@Component({
  selector: "ui-selection-list-item",
  imports: [BrandingDirective, HoldDirective, SelectionIndicatorComponent, TapDirective],
  providers: [
    { provide: BRANDING_COMPONENT, useExisting: forwardRef(() => SelectionListItemComponent) },
  ],
  host: {
    role: "listitem",
    "(mouseenter)": "isMouseOver = true",
    "(mouseleave)": "isMouseOver = false",
  },
  template: `
    @if (hasSelectionBackground && selected) {
      <div class="background" uiBranding></div>
    }
    <div
      class="container"
      role="group"
      tabindex="0"
      [attr.aria-label]="label || null"
      [class.selected]="selected && listSelectionActive()"
      (contextmenu)="$event.preventDefault()"
      (uiTap)="onContainerTap($event)"
      (uiHold)="onContainerHold($event)"
    >
      <ng-content />
    </div>
    @if (isSelectable && hasSelectionIndicator) {
      <ui-selection-indicator
        role="checkbox"
        tabindex="0"
        [attr.aria-checked]="selected"
        [attr.aria-label]="label || selectLabel"
        [class.shown]="hasIndicator"
        [selected]="selected && listSelectionActive()"
        [semiSelected]="semiSelected"
        (mouseenter)="isMouseOverIndicator = true"
        (mouseleave)="isMouseOverIndicator = false"
        (uiTap)="onSelectionIndicatorTap($event)"
      />
    }
  `,
  styles: `
    :host { position: relative; display: block; }
    .background { position: absolute; inset: 0; border-radius: var(--r-s, 0); transform: scale(0.98); }
    .container {
      position: relative;
      width: 100%;
      height: 100%;
      transition: transform ${VERY_FAST};
      -webkit-touch-callout: none;
      -webkit-user-select: none;
      user-select: none;
    }
    .container.selected { transform: scale(0.9); }
    /* While it is not shown, the keyboard still reaches it: that is its way into selecting. */
    ui-selection-indicator {
      position: absolute;
      top: 8px;
      right: 8px;
      width: 28px;
      height: 28px;
      opacity: 0;
      cursor: pointer;
      pointer-events: none;
      transition: opacity ${VERY_FAST};
    }
    .shown, ui-selection-indicator:focus-visible { opacity: 1; pointer-events: auto; }
  `,
})
export class SelectionListItemComponent implements BrandingComponent {
  private readonly isSelected = signal(false);
  protected readonly selectLabel = i18n("vrxUi.selectionList.select");

  @Input() isSelectable = true;
  @Input() hasSelectionIndicator = true;
  @Input() hasSelectionBackground = false;
  /** What the tile shows, for screen readers. */
  @Input() label = "";
  @Output() readonly selectedChange = new EventEmitter<boolean>();
  @Output() readonly onSelectionChange = new EventEmitter<SelectionListItemComponent>();
  /** A tap while the list is not in selection mode. */
  @Output() readonly itemTap = new EventEmitter<TapEvent>();

  /** Set by the list. */
  readonly listSelectionActive = signal(false);
  /** True while a change is reported that the user made with Shift held. */
  isShiftPressed = false;
  isMouseOver = false;
  isMouseOverIndicator = false;

  get selected(): boolean {
    return this.isSelected();
  }

  /**
   * Accepts null and undefined so that an unset binding leaves the state as it is. A write from a
   * binding or from code emits just as a gesture does, provided it changes the value.
   */
  @Input()
  set selected(selected: boolean | null | undefined) {
    // Comparing with the current value stops the echo of a two-way binding: the parent writes back
    // what was just emitted, and nothing is emitted again. With isSelectable false, even a write
    // of false is ignored.
    if (typeof selected !== "boolean" || !this.isSelectable || selected === this.selected) return;
    // The state is stored before the events go out, so a listener that reads `selected` from the
    // emitted component sees the new value.
    this.isSelected.set(selected);
    this.selectedChange.emit(selected);
    this.onSelectionChange.emit(this);
  }

  /**
   * Previews a selection under the mouse. Over the indicator this holds in either mode; over the
   * rest of the tile only while the list is selecting, because only then would a click there
   * select.
   */
  get semiSelected(): boolean {
    const isHovered = this.isMouseOverIndicator || (this.listSelectionActive() && this.isMouseOver);
    return isHovered && !isTouchDevice$.value;
  }

  /**
   * Outside selection mode the indicator appears on hover, which a touch device does not offer, so
   * there it shows only once the list is selecting.
   */
  get hasIndicator(): boolean {
    const isWanted = this.listSelectionActive() || (this.isMouseOver && !isTouchDevice$.value);
    return this.isSelectable && this.hasSelectionIndicator && isWanted;
  }

  onContainerTap(tap: TapEvent): void {
    if (this.listSelectionActive()) this.toggle(tap);
    else this.itemTap.emit(tap);
  }

  /**
   * Toggles in either mode, so on a touch device, where the indicator is still hidden, a hold can
   * select the first tile.
   */
  onContainerHold(press: PointerEvent): void {
    this.toggle(press);
  }

  /**
   * The indicator is a sibling of the container, so this tap does not pass through onContainerTap.
   * Stopping it keeps it from handlers further out.
   */
  onSelectionIndicatorTap(tap: TapEvent): void {
    tap.stopPropagation();
    this.toggle(tap);
  }

  getBrandingStyle(theme: Theme): StyleRecord {
    return { "": { backgroundColor: lightenColor(theme.uiSelectionColor, 0.8) } };
  }

  /**
   * The Shift flag must be set before the write and cleared after it, because the emitters call
   * their listeners during the assignment. A Shift tap on an unselected tile sets the flag,
   * changes `selected` from false to true, runs the listeners, then clears the flag. If the tile
   * is not selectable, the setter returns early and nobody sees the flag.
   */
  private toggle(gesture: PointerEvent): void {
    this.isShiftPressed = gesture.isShiftPressed();
    this.selected = !this.selected;
    this.isShiftPressed = false;
  }
}
