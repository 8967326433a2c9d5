import { type AfterViewInit, Directive, ElementRef, inject } from "@angular/core";

@Directive({ selector: "[autoFocusElement]" })
export class AutofocusDirective implements AfterViewInit {
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  ngAfterViewInit(): void {
    this.element.focus();
    // What is typed replaces a proposed text.
    if (this.element instanceof HTMLInputElement) this.element.select();
  }
}
