import { Directive, ElementRef, Input, inject, type OnDestroy } from "@angular/core";
import { ResizeService } from "../../services/ResizeService";

/** Scrolls its element into view on demand, or when the on-screen keyboard may have covered it. */
@Directive({
  selector: "[scrollIntoView]",
  host: { "(focus)": "focused = true", "(blur)": "focused = false" },
})
export class ScrollIntoViewDirective implements OnDestroy {
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly onResize = inject(ResizeService).onResize;
  protected focused = false;

  /** The bare attribute gives an empty text, and only makes `scrollOnFocus` available. */
  @Input() set scrollIntoView(scroll: boolean | "") {
    if (scroll) this.element.scrollIntoView(true);
  }

  @Input() set scrollOnFocus(enabled: boolean) {
    this.onResize.remove(this.handleResize, this);
    if (enabled) this.onResize.add(this.handleResize, this);
  }

  ngOnDestroy(): void {
    this.scrollOnFocus = false;
  }

  private handleResize(): void {
    this.scrollIntoView = this.focused;
  }
}
