import { Component, Input, type OnDestroy } from "@angular/core";
import type { CompositionCartItem } from "@/composer/project/CompositionCartItem";
import { fadeInOutFastAnimation } from "@/vrx-ui/animations";
import { SegmentButton } from "../../shared/buttons/SegmentButton";
import { SvgIcon } from "../../shared/buttons/SvgIcon";
import { MessagePipe } from "../../shared/pipes/MessagePipe";
import { hasOrientation, OrientationSwitch } from "./OrientationSwitch";

/** The switch between portrait and landscape that floats over the canvas. */
@Component({
  selector: "toggle-orientation-button",
  imports: [MessagePipe, SegmentButton, SvgIcon],
  animations: [fadeInOutFastAnimation],
  template: `
    @if (show && toggleAvailable) {
      <segment-button @fadeInOutFastAnimation (click)="onClick()">
        <svg-icon path="images/button/toggle_orientation" />
        {{ "app.composition.orientation.button" | message }}
      </segment-button>
    }
  `,
  styles: `
    :host segment-button {
      position: absolute;
      bottom: 10px;
      left: 10px;
      gap: var(--s1);
      border-radius: 999px;
      transition: bottom 0.3s;
    }
    svg-icon { transition: rotate 0.3s; }
    @media (hover: hover) { segment-button:hover svg-icon { rotate: -90deg; } }
  `,
})
export class ToggleOrientationButton implements OnDestroy {
  private readonly orientation = new OrientationSwitch();
  private item: CompositionCartItem | null = null;

  @Input() show = false;
  toggleAvailable = false;

  @Input()
  set cartItem(item: CompositionCartItem | null) {
    this.item?.onOptionChange.disconnect(this.updateToggleAvailable, this);
    this.item = item;
    item?.onOptionChange.connect(this.updateToggleAvailable, this);
    this.updateToggleAvailable();
  }

  ngOnDestroy(): void {
    this.cartItem = null;
  }

  updateToggleAvailable(): void {
    this.toggleAvailable = hasOrientation(this.item);
  }

  onClick(): void {
    if (this.item && this.toggleAvailable) this.orientation.toggle(this.item);
  }
}
