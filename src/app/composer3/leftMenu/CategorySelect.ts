import { Component, input, output } from "@angular/core";
import type { DesignCategory } from "@/composer/content/DesignCategory";
import { OptionComponent } from "@/vrx-ui/select/OptionComponent";
import { type OptionChangeEvent, SelectComponent } from "@/vrx-ui/select/SelectComponent";
import { MessagePipe } from "../../shared/pipes/MessagePipe";
import { injectIsDesktop } from "./editorState";

/** A choice that is no category of the retailer's, such as "all". */
export interface PseudoCategory {
  readonly id: string;
  readonly messageKey: string;
}

@Component({
  selector: "category-select",
  imports: [MessagePipe, OptionComponent, SelectComponent],
  template: `
    @if (isDesktop()) {
      <span aria-hidden="true">{{ labelKey() | message }}</span>
    }
    <ui-select
      [label]="labelKey() | message"
      [fullscreen]="!isDesktop()"
      (selectedOptionChange)="handleChange($event)"
    >
      @for (entry of pseudoCategories(); track entry.id) {
        <ui-option [value]="entry.id" [selected]="entry.id === selectedId()">{{ entry.messageKey | message }}</ui-option>
      }
      @for (category of categories(); track category.getId()) {
        <ui-option [value]="category.getId()" [selected]="category.getId() === selectedId()">{{ category.getLocalizedName() }}</ui-option>
      }
    </ui-select>
  `,
  styles: `
    :host { flex: none; display: grid; gap: var(--s1); padding: var(--s2) var(--s3) 0; }
    span { color: var(--ink-soft); }
  `,
})
export class CategorySelect {
  readonly labelKey = input.required<string>();
  readonly pseudoCategories = input.required<readonly PseudoCategory[]>();
  readonly categories = input.required<readonly DesignCategory[]>();
  readonly selectedId = input.required<string>();
  /** Only for another category than the one shown. */
  readonly categoryChange = output<string>();

  protected readonly isDesktop = injectIsDesktop();

  protected handleChange({ currentOption: { value } }: OptionChangeEvent): void {
    if (value && value !== this.selectedId()) this.categoryChange.emit(String(value));
  }
}
