import {
  type AfterViewChecked,
  Component,
  ElementRef,
  inject,
  ViewEncapsulation,
} from "@angular/core";
import { Pressable } from "./Pressable";

@Component({
  selector: "segment-button",
  hostDirectives: [Pressable],
  template: "<ng-content />",
  encapsulation: ViewEncapsulation.None,
  styles: `
    segment-button {
      flex: auto;
      display: flex;
      align-items: center;
      justify-content: center;
      gap: var(--s2);
      min-height: 44px;
      padding: 0 var(--s4);
      border: 1px solid var(--line);
      background: var(--paper);
      cursor: pointer;
    }
    segment-button + segment-button { border-left: 0; }
    segment-button:first-child { border-radius: var(--r-s) 0 0 var(--r-s); }
    segment-button:last-child { border-radius: 0 var(--r-s) var(--r-s) 0; }
    segment-button.active { border-color: var(--ink); background: var(--ink); color: var(--paper); }
    segment-button svg-icon { flex: none; width: 21px; height: 21px; }
  `,
})
export class SegmentButton implements AfterViewChecked {
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  ngAfterViewChecked(): void {
    this.element.setAttribute("aria-pressed", String(this.element.classList.contains("active")));
  }
}
