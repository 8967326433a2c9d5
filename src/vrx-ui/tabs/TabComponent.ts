/*
 * Renders the label button of a tab and holds its content in a template, without placing that
 * content itself. A tap only emits the key through onSelect. The group listens, decides, and
 * writes selected back on its tabs, then renders tabContent below the row. So a tab never selects
 * itself, and outside a group a tap changes nothing.
 */
import {
  type AfterViewInit,
  Component,
  EventEmitter,
  Input,
  type OnDestroy,
  Output,
  signal,
  TemplateRef,
  ViewChild,
} from "@angular/core";
import { type BrandingComponent, createBrandingDirective } from "../branding/HostBranding";
import type { StyleRecord } from "../branding/styleClass";
import type { Theme } from "../branding/theme";
import { ButtonComponent } from "../button/ButtonComponent";
import { injectHostElement } from "../hostElement";

/** One tab of a group, which shows its content while it is selected. */
@Component({
  selector: "ui-tab",
  imports: [ButtonComponent],
  host: {
    role: "presentation",
    "[class.selected]": "selected",
    "[style.min-width.px]": "minWidth",
  },
  template: `
    <button
      type="button"
      uiFlatButton
      class="label"
      role="tab"
      [attr.aria-selected]="selected"
      [disabled]="disabled"
      (click)="handleTap()"
    >
      <span>{{ label }}</span>
    </button>
    <ng-template><ng-content /></ng-template>
  `,
  styles: `
    :host { display: flex; flex: 1 1 0; border-bottom: 1px solid var(--line, #dedede); }
    :host(.selected) { border-bottom-color: transparent; }
    :host > .label { min-width: 0; padding: 8px; border-radius: 0; outline-offset: -2px; }
    span { overflow: hidden; text-overflow: ellipsis; white-space: nowrap; }
  `,
})
export class TabComponent implements BrandingComponent, AfterViewInit, OnDestroy {
  /**
   * A signal, since the group writes it from outside and the host class and aria-selected must
   * follow.
   */
  private readonly isSelected = signal(false);
  /**
   * Public because the group measures it to place the selection line.
   */
  readonly element = injectHostElement();

  @Input("uiTabMinWidth") minWidth = 30;
  @Input() label = "";
  /**
   * Should be unique within its group, which takes the first tab that matches.
   */
  @Input() key = "";
  @Input() disabled = false;
  @Output() readonly onSelect = new EventEmitter<string>();
  /**
   * Static, so the template is there as soon as the tab's view is created, before the group
   * renders it.
   */
  @ViewChild(TemplateRef, { static: true }) tabContent!: TemplateRef<unknown>;

  constructor() {
    createBrandingDirective(this);
  }

  get selected(): boolean {
    return this.isSelected();
  }

  /** For the group alone. */
  set selected(selected: boolean) {
    this.isSelected.set(selected);
  }

  ngAfterViewInit(): void {
    // Missing inputs are only reported; without a key the tab emits an empty string.
    if (!this.label) console.warn("TabComponent.label is not set!)");
    if (!this.key) console.warn("TabComponent.key is not set!)");
  }

  ngOnDestroy(): void {
    // Ends the group's subscription to this tab.
    this.onSelect.complete();
  }

  handleTap(): void {
    if (!this.selected) this.onSelect.emit(this.key);
  }

  getBrandingStyle(theme: Theme): StyleRecord {
    // Neighbours each draw half of the line between them, 0.5px and 0.5px, while the outer edges
    // of the row stay free.
    const border = `0.5px solid ${theme.uiBorderColor}`;
    return {
      "&:not(:first-of-type)": { borderLeft: border },
      "&:not(:last-of-type)": { borderRight: border },
      "&.selected > .label": { color: theme.uiPrimaryColor, backgroundColor: "transparent" },
    };
  }
}
