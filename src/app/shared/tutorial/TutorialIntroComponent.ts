import { ChangeDetectionStrategy, Component, Input, Output } from "@angular/core";
import { Subject } from "rxjs";
import { FAST } from "@/vrx-ui/durations";
import { injectHostElement } from "@/vrx-ui/hostElement";
import { enter, leave } from "@/vrx-ui/motion";
import { PushButton } from "../buttons/PushButton";
import { MessagePipe } from "../pipes/MessagePipe";

/** The card with which a tutorial begins. Its creator destroys it. */
@Component({
  selector: "tutorial-intro",
  imports: [MessagePipe, PushButton],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <div class="card" role="dialog" aria-modal="true" [attr.aria-label]="title" [style.max-width.px]="maxWidth">
      <h2>{{ title }}</h2>
      @for (line of messageLines; track $index) {
        <p>{{ line }}</p>
      }
      <push-button [primary]="true" (click)="close()">{{ "app.tenzo.wizard.tutorial.startButton" | message }}</push-button>
    </div>
  `,
  styles: `
    :host { position: fixed; inset: 0; z-index: 99; display: grid; place-items: center; padding: var(--s4); background: rgb(0 0 0 / 40%); }
    .card { display: grid; justify-items: center; gap: var(--s2); padding: var(--s6); border: 1px solid var(--line); border-radius: 5px; background: var(--paper); text-align: center; }
    h2 { font-size: var(--t20); }
    p { min-height: 1.5em; }
    push-button { margin-top: var(--s3); }
  `,
  host: { "[attr.title]": "null" },
})
export class TutorialIntroComponent {
  private readonly host = injectHostElement();

  @Input() maxWidth = 400;
  @Input() title = "";
  @Output() readonly onContinue = new Subject<void>();
  /** Once it has faded out. */
  @Output() readonly afterClose = new Subject<void>();

  messageLines: readonly string[] = [];

  constructor() {
    enter(this.host, { opacity: 0 }, FAST);
  }

  @Input() set message(message: string) {
    this.messageLines = message.split("<br>");
  }

  close(): void {
    this.onContinue.next();
  }

  /** To be awaited before it is destroyed, which takes its element and its styles away at once. */
  async fadeOut(): Promise<void> {
    this.host.inert = true;
    await leave(this.host, { opacity: 0 }, FAST);
    this.afterClose.next();
  }
}
