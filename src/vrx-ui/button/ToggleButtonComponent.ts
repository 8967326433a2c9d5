import { ChangeDetectorRef, Component, EventEmitter, Input, inject, Output } from "@angular/core";
import { type BrandingComponent, createBrandingDirective } from "../branding/HostBranding";
import type { StyleRecord } from "../branding/styleClass";
import type { Theme } from "../branding/theme";
import { FAST } from "../durations";
import { onHostTap } from "../pointer/TapDirective";

/** A switch. One without `uiLabel` needs an `aria-label`. */
@Component({
  selector: "ui-toggle-button",
  host: {
    role: "switch",
    "[tabIndex]": "disabled ? -1 : 0",
    "[attr.aria-checked]": "!!value",
    "[attr.aria-disabled]": "disabled || null",
    "[class.active]": "value",
    "[class.disabled]": "disabled",
  },
  template: `
    <div class="toggleContainer"><div class="knob"></div></div>
    @if (uiLabel) {
      <span class="toggleLabel">{{ uiLabel }}</span>
    }
  `,
  styles: `
    :host { display: inline-flex; align-items: center; gap: 8px; min-height: 44px; cursor: pointer; }
    :host(.disabled) { opacity: 0.5; pointer-events: none; }
    .toggleContainer {
      display: flex;
      flex: none;
      align-items: center;
      box-sizing: content-box;
      width: 32px;
      height: 18px;
      padding: 2px 4px;
      border-radius: var(--r-m, 3px);
      transition: background-color ${FAST};
    }
    .knob {
      width: 14px;
      height: 14px;
      border-radius: inherit;
      background: #fff;
      transition: transform ${FAST};
    }
    :host(.active) .knob { transform: translateX(calc(32px - 100%)); }
    .toggleLabel { -webkit-user-select: none; user-select: none; }
  `,
})
export class ToggleButtonComponent implements BrandingComponent {
  private readonly changes = inject(ChangeDetectorRef);

  @Input() value = false;
  @Input() disabled = false;
  @Input() uiLabel?: string | null;
  @Output() readonly valueChange = new EventEmitter<boolean>();

  constructor() {
    createBrandingDirective(this);
    onHostTap(() => this.toggleValue());
  }

  toggleValue(): void {
    if (this.disabled) return;
    this.value = !this.value;
    this.changes.markForCheck();
    this.valueChange.emit(this.value);
  }

  getBrandingStyle(theme: Theme): StyleRecord {
    return {
      ".toggleLabel": { color: theme.uiFontColorDark },
      ".toggleContainer": { backgroundColor: theme.uiInactiveColor },
      "&.active .toggleContainer": { backgroundColor: theme.uiPrimaryColor },
    };
  }
}
