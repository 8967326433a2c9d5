import { ChangeDetectionStrategy, Component, Input, Output } from "@angular/core";
import { Subject } from "rxjs";
import { TapDirective } from "@/vrx-ui/pointer/TapDirective";
import { MessagePipe } from "../pipes/MessagePipe";

/** The ways on from the bubble of a tour. A tap on it leads to the next, so that only the other one needs a listener. */
@Component({
  selector: "tutorial-actions",
  imports: [MessagePipe, TapDirective],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @if (canSkip) {
      <button type="button" class="skip" (uiTap)="onSkip.next()">{{ "app.tenzo.wizard.tutorial.skip" | message }}</button>
    }
    <button type="button">{{ "app.tenzo.wizard.tutorial.next" | message }}</button>
  `,
  styles: `
    :host { display: flex; justify-content: space-evenly; }
    button { min-height: 44px; padding: 0 var(--s3); color: var(--accent); font-weight: 500; }
    .skip { color: var(--ink-soft); }
  `,
})
export class TutorialActions {
  @Input() canSkip = true;
  @Output() readonly onSkip = new Subject<void>();
}
