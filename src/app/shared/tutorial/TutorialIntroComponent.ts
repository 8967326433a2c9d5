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
      <button type="button" (click)="onSkip.next()">{{ "app.tenzo.wizard.tutorial.skip" | message }}</button>
    </div>
  `,
  styles: `
    :host { position: fixed; inset: 0; z-index: 99; display: grid; place-items: center; padding: var(--s4); background: rgb(0 0 0 / 40%); }
    .card { display: grid; justify-items: center; gap: var(--s2); padding: var(--s6); border: 1px solid var(--line); border-radius: 5px; background: var(--paper); text-align: center; }
    h2 { font-size: var(--t20); }
    p { min-height: 1.5em; }
    push-button { margin-top: var(--s3); }
    button { min-height: 44px; padding: 0 var(--s4); color: var(--ink-soft); }
  `,
  host: { "[attr.title]": "null", "(click)": "handleClick($event)" },
})
export class TutorialIntroComponent {
  private readonly host = injectHostElement();

  @Input() maxWidth = 400;
  @Input() title = "";
  @Output() readonly onContinue = new Subject<void>();
  @Output() readonly onSkip = new Subject<void>();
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

  /** The card comes when the customer may be about to press something on the screen. Whoever does so needs no tour. */
  protected handleClick({ target, clientX, clientY }: MouseEvent): void {
    if (target !== this.host) return;
    const below = document.elementsFromPoint(clientX, clientY).find((each) => each !== this.host);
    this.onSkip.next();
    if (below instanceof HTMLElement) below.click();
  }

  /** To be awaited before it is destroyed, which takes its element and its styles away at once. */
  async fadeOut(): Promise<void> {
    this.host.inert = true;
    await leave(this.host, { opacity: 0 }, FAST);
    this.afterClose.next();
  }
}
