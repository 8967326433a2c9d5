import { Directive, ElementRef, inject } from "@angular/core";

/** Makes an element that is no button act as one for the keyboard and for screen readers. */
@Directive({
  selector: "[pressable]",
  host: {
    role: "button",
    tabindex: "0",
    "(keydown.enter)": "press($event)",
    "(keydown.space)": "press($event)",
  },
})
export class Pressable {
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  protected press(event: Event): void {
    if (event.target !== this.element) return;
    event.preventDefault();
    if (!this.element.classList.contains("disabled")) this.element.click();
  }
}
