import { Directive, ElementRef, inject, type OnInit } from "@angular/core";

/** Fades a picture in when it comes. One that the browser still has is there at once. */
@Directive({ selector: "img[fadeIn]", host: { class: "fade-in", "(load)": "show()" } })
export class FadeIn implements OnInit {
  private readonly image = inject<ElementRef<HTMLImageElement>>(ElementRef).nativeElement;

  ngOnInit(): void {
    if (this.image.naturalWidth > 0) this.show();
  }

  protected show(): void {
    this.image.classList.add("loaded");
  }
}
