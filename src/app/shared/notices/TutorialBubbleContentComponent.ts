import { ChangeDetectionStrategy, Component, Input } from "@angular/core";

/** The text in the bubble of a hint or a tutorial. */
@Component({
  selector: "tutorial-bubble-content",
  template: "<div>{{ text }}</div>",
  styles: ":host { display: block; padding: var(--s3) var(--s4); text-align: center; }",
  changeDetection: ChangeDetectionStrategy.OnPush,
  host: { "[style.max-width.px]": "maxWidth" },
})
export class TutorialBubbleContentComponent {
  @Input() text = "";
  /** Pixels. */
  @Input() maxWidth = 200;
}
