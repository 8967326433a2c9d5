import { Directive, Input } from "@angular/core";
import type { CompositionCartItem } from "@/composer/project/CompositionCartItem";
import { hasOrientation, ORIENTATION, OrientationSwitch } from "./OrientationSwitch";

/** Makes its host a switch between the orientations of a product that has exactly two. */
@Directive({
  selector: "[toggleOrientation]",
  host: { "[class.disabled]": "disabled", "(click)": "onClick()" },
})
export class ToggleOrientation {
  private readonly orientation = new OrientationSwitch();
  private item: CompositionCartItem | null = null;
  disabled = true;

  @Input()
  set cartItem(item: CompositionCartItem | null) {
    this.item = item;
    this.disabled = !hasOrientation(item) || item.getValidOptionValues(ORIENTATION).length !== 2;
  }

  onClick(): void {
    if (this.item && !this.disabled) this.orientation.toggle(this.item);
  }
}
