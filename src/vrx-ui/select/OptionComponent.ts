/*
 * Draws one choice and passes what the user does with it to the select around it. A tap runs
 * `select` and a mouse move `preselect`; both only ask the select, while the option's look follows
 * the `selected` and `preselected` flags, which are set from outside. Setting `selected` to true
 * also reports to the select through `adoptOption`. Without a `SelectOptionsService` above it, the
 * option is still drawn, but taps and moves choose nothing.
 */
import { Component, forwardRef, Input, inject, signal } from "@angular/core";
import { BRANDING_COMPONENT, BrandingDirective } from "../branding/BrandingDirective";
import { darkenColor, lightenColor } from "../branding/colors";
import type { BrandingComponent } from "../branding/HostBranding";
import type { StyleRecord } from "../branding/styleClass";
import type { Theme } from "../branding/theme";
import { injectHostElement } from "../hostElement";
import { iconColor } from "../icon/iconColor";
import { SvgIconComponent } from "../icon/SvgIconComponent";
import { onHostTap } from "../pointer/TapDirective";
import { UrlResolver } from "../UrlResolver";
import { SelectOptionsService } from "./SelectOptionsService";

/**
 * Shared by all options on the page, so that generated ids don't repeat from one select to the
 * next.
 */
let nextId = 0;

/** One choice of a `ui-select`; its content is its text. */
@Component({
  selector: "ui-option",
  imports: [BrandingDirective, SvgIconComponent],
  providers: [{ provide: BRANDING_COMPONENT, useExisting: forwardRef(() => OptionComponent) }],
  host: {
    role: "option",
    "[id]": "id",
    "[attr.aria-selected]": "selected",
    "[attr.tabindex]": "fullscreen ? 0 : null",
    "(mousemove)": "preselect()",
  },
  template: `
    <div
      uiBranding
      class="box"
      [class.selected]="selected"
      [class.preselected]="preselected && !selected"
      [class.fullscreen]="fullscreen"
      [class.dropdown]="!fullscreen"
    >
      <span class="text"><ng-content /></span>
      @if (fullscreen) {
        <ui-svg-icon [imageUrl]="svgImageUrl" [size]="26" />
      }
    </div>
  `,
  styles: `
    :host { display: block; cursor: pointer; outline-offset: -2px; }
    :host(:focus-visible) { position: relative; }
    .box { display: flex; align-items: center; gap: 8px; padding: 4px 12px; min-height: 36px; }
    .fullscreen { padding: 12px; border-bottom: 1px solid rgb(0 0 0 / 10%); }
    .text {
      flex: 1;
      overflow: hidden;
      text-overflow: ellipsis;
      white-space: nowrap;
      -webkit-user-select: none;
      user-select: none;
    }
    @media (pointer: coarse) { .box { min-height: 44px; } }
  `,
})
export class OptionComponent<Value = unknown> implements BrandingComponent {
  private readonly host = injectHostElement();
  /**
   * Signals, so that a flag set by code reaches the template and the host attributes.
   */
  private readonly isSelected = signal(false);
  private readonly isPreselected = signal(false);

  /**
   * An id already on the host is kept; the counter moves only when there is none.
   */
  readonly id = this.host.id || `ui-option-${nextId++}`;
  /**
   * Read once, so the service must know its select before the option is created.
   */
  readonly parentSelect = inject(SelectOptionsService, { optional: true })?.selectComponent ?? null;

  /** Travels in the select's change record. */
  @Input() value: Value | null = null;
  @Input() svgImageUrl = inject(UrlResolver).resolve("images/select_helper.svg");

  constructor() {
    onHostTap(() => this.select());
  }

  get selected(): boolean {
    return this.isSelected();
  }

  /** True makes this the select's choice. */
  @Input()
  set selected(selected: boolean) {
    // An unchanged value ends here. As the flag is set before `adoptOption` is called, a select
    // that writes true back to this option doesn't start a second round.
    if (selected === this.selected) return;
    this.isSelected.set(selected);
    if (selected) this.parentSelect?.adoptOption(this);
  }

  get preselected(): boolean {
    return this.isPreselected();
  }

  set preselected(preselected: boolean) {
    this.isPreselected.set(preselected);
  }

  /**
   * Taken from the DOM at each reading, so it follows changed content, but is empty until the
   * content is rendered.
   */
  get viewValue(): string {
    return this.host.textContent ?? "";
  }

  /**
   * When true, the option can be reached with the Tab key and shows its icon.
   */
  get fullscreen(): boolean {
    return this.parentSelect?.fullscreen ?? false;
  }

  select(): void {
    this.parentSelect?.selectOption(this);
  }

  preselect(): void {
    this.parentSelect?.preselectOption(this);
  }

  scrollIntoView(): void {
    // Moves nothing if the option is already in full view.
    this.host.scrollIntoView({ block: "nearest" });
  }

  /** The selection colour is shaded where text stands on it, which would be hard to read otherwise. */
  getBrandingStyle(theme: Theme): StyleRecord {
    // In a dropdown the choice shows in the background; fullscreen it shows only in the icon,
    // which takes the selection colour unshaded.
    const { uiSelectionColor } = theme;
    return {
      "": { backgroundColor: theme.uiBackgroundColor, color: theme.uiFontColorDark },
      "&.dropdown.selected": {
        backgroundColor: darkenColor(uiSelectionColor, 0.1),
        color: theme.uiFontColorLight,
      },
      "&.dropdown.preselected": { backgroundColor: lightenColor(uiSelectionColor, 0.75) },
      "ui-svg-icon": iconColor(theme.uiFontColorDark),
      ".dot": { fill: theme.uiBackgroundColor },
      "&.selected ui-svg-icon": iconColor(uiSelectionColor),
      "&.selected .dot": { fill: uiSelectionColor },
    };
  }
}
