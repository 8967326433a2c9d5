/*
 * Makes the AngularJS component usable as an Angular element, with the base class passing inputs
 * down and events up.
 */
import { Directive, ElementRef, type EventEmitter, Injector, Input, Output } from "@angular/core";
import { UpgradeComponent } from "@angular/upgrade/static";
import "./CartItemOptions";

/** The option controls in Angular's templates. */
@Directive({ selector: "cart-item-options" })
export class CartItemOptionsWrapper extends UpgradeComponent {
  /**
   * The three names must match the component's bindings.
   */
  @Input() cartItem?: qem.cart.CartItem | null;
  @Input() creation?: boolean;
  @Output() onChange!: EventEmitter<unknown>;

  constructor(element: ElementRef, injector: Injector) {
    super("cartItemOptions", element, injector);
  }
}
