/*
 * Builds a small help button from a pop-over, its toggle and a single item that shows the
 * description. The toggle anchors the bubble to the inner button, so the arrow points at the
 * circle even where a coarse pointer gets a wider tap area around it. The description is also set
 * on the button itself, so assistive technology has it without opening the bubble.
 */
import { Component, input } from "@angular/core";
import { MessagePipe } from "../pipes/MessagePipe";
import { PopOver } from "./PopOver";
import { PopOverItem } from "./PopOverItem";
import { PopOverToggle } from "./PopOverToggle";

/** A round "i" that tells more while it is hovered, or after a tap. */
@Component({
  selector: "information-mark",
  imports: [MessagePipe, PopOver, PopOverItem, PopOverToggle],
  template: `
    <pop-over [contentPadding]="contentPadding()">
      <pop-over-toggle referenceElement="button" [openPopOverOnHover]="true" [popOverOffset]="offset()">
        <button
          type="button"
          [attr.aria-label]="'app.informationMark.label' | message"
          [attr.aria-description]="description()"
        >i</button>
      </pop-over-toggle>
      <div class="pop-over-content">
        <pop-over-item>{{ description() }}</pop-over-item>
      </div>
    </pop-over>
  `,
  styles: `
    button {
      display: block;
      width: 20px;
      height: 20px;
      border-radius: 50%;
      background: var(--mark, var(--ink));
      color: var(--on-mark, var(--paper));
      font-size: var(--t14);
      font-weight: 500;
      line-height: 20px;
      opacity: 0.5;
    }
    button:hover, button:focus-visible { opacity: 1; }
    pop-over-toggle { vertical-align: middle; }
    .pop-over-content { width: 250px; }
    @media (pointer: coarse) {
      pop-over-toggle { margin: -15px; padding: 15px; }
    }
  `,
})
export class InformationMark {
  readonly description = input.required<string>();
  /**
   * The margin to the window's edges, not a space inside the bubble.
   */
  readonly contentPadding = input(10);
  /**
   * Grows the anchor: a y of 5 puts a bubble below the button 5 pixels lower.
   */
  readonly offset = input({ x: 0, y: 0 });
}
