import {
  type AfterContentInit,
  Component,
  ElementRef,
  Input,
  inject,
  type OnDestroy,
} from "@angular/core";
import { downgrade } from "../../utils/bridge/marks";
import { PopOver } from "./PopOver";
import type { PopOverDirection } from "./placeBubble";

/** Opens and closes the pop-over around it. Its clicks never reach the elements around it. */
@downgrade()
@Component({
  selector: "pop-over-toggle",
  template: "<ng-content />",
  styles: ":host { display: inline-block; } :host(:not(.disabled)) { cursor: pointer; }",
  host: {
    "[class.disabled]": "disabled",
    "(click)": "handleClick($event)",
    "(touchstart)": "handleTouch($event)",
    "(mouseenter)": "handleHover($event)",
    "(mouseleave)": "handleHover($event)",
    "(window:click)": "handleClickBeside()",
  },
})
export class PopOverToggle implements AfterContentInit, OnDestroy {
  @Input() popOverDirection: PopOverDirection = "down";
  @Input() openPopOverOnHover = false;
  /** The anchor, or a selector of it inside the toggle; by default the toggle itself. */
  @Input() referenceElement: ElementRef<Element> | Element | string | null = null;
  /** Grows the anchor on every side. */
  @Input() popOverOffset: { readonly x: number; readonly y: number } = { x: 0, y: 0 };
  /** The arrow points to where the pointer was, not to the anchor's middle. */
  @Input() freeHorizontalPosition = false;
  @Input() autoOpen = false;
  /** Seconds. */
  @Input() autoOpenAfterTimeout = 0;
  @Input() disabled = false;

  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly popOver = inject(PopOver);
  private openTimer?: number;

  ngAfterContentInit(): void {
    if (!this.autoOpen) return;
    this.openTimer = window.setTimeout(() => this.openPopOver(), this.autoOpenAfterTimeout * 1000);
  }

  ngOnDestroy(): void {
    clearTimeout(this.openTimer);
  }

  openPopOver(event?: MouseEvent | TouchEvent): void {
    const { popOver } = this;
    if (this.disabled || popOver.isOpen) return;
    if (this.openPopOverOnHover) {
      popOver.autoclose = false;
      popOver.group = "popover-hover";
    }
    const box = this.getReference().getBoundingClientRect();
    const { x, y } = this.popOverOffset;
    const anchor = new DOMRect(box.x - x, box.y - y, box.width + 2 * x, box.height + 2 * y);
    const position =
      this.freeHorizontalPosition && event ? { x: getPageX(event), y: box.bottom } : undefined;
    popOver.show(anchor, this.popOverDirection, position);
  }

  closePopOver(): void {
    this.popOver.hide();
  }

  isPopOverOpen(): boolean {
    return this.popOver.isOpen;
  }

  updatePopOverPosition(): void {
    this.popOver.updatePosition();
  }

  /** A click that no pointer made comes from the keyboard, which can't hover. */
  protected handleClick(event: MouseEvent): void {
    event.preventDefault();
    event.stopPropagation();
    if (!this.openPopOverOnHover || event.detail === 0) this.toggle(event);
  }

  protected handleTouch(event: TouchEvent): void {
    if (!this.openPopOverOnHover) return;
    event.preventDefault();
    this.toggle(event);
  }

  protected handleHover(event: MouseEvent): void {
    if (!this.openPopOverOnHover) return;
    event.preventDefault();
    event.stopPropagation();
    if (event.type === "mouseenter") this.toggle(event);
    else this.closePopOver();
  }

  /** A finger doesn't leave, and no cover takes its tap. Without a result, since `false` would cancel the click. */
  protected handleClickBeside(): void {
    if (this.openPopOverOnHover) this.closePopOver();
  }

  private toggle(event: MouseEvent | TouchEvent): void {
    if (this.popOver.isVisible) this.closePopOver();
    else this.openPopOver(event);
  }

  private getReference(): Element {
    const reference = this.referenceElement ?? this.element;
    if (reference instanceof ElementRef) return reference.nativeElement;
    if (typeof reference !== "string") return reference;
    const found = this.element.querySelector(reference);
    if (!found) throw new Error(`Can't find element with "${reference}" as selector.`);
    return found;
  }
}

function getPageX(event: MouseEvent | TouchEvent): number {
  return "pageX" in event ? event.pageX : (event.touches[0]?.pageX ?? 0);
}
