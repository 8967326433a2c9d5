import { Directive, ElementRef, inject, input, type OnChanges } from "@angular/core";
import { toTextArgument } from "./textArgument";

/** Keeps the element's whole text at a message with its arguments. */
@Directive({ selector: "[textKey]" })
export class TextKeyDirective implements OnChanges {
  readonly textKey = input<string | null>();
  /** Invalid entries are replaced in this very list. */
  readonly textArgs = input<unknown[] | null>();
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  ngOnChanges(): void {
    const key = this.textKey();
    const given = this.textArgs() ?? [];
    const args = given.map((value, index) => toTextArgument(value, index, key));
    Object.assign(given, args);
    if (key) this.element.textContent = nuvel.message(key, ...args) ?? "";
    else console.warn("missing text key: on Element:", this.element);
  }
}
