import { Component, input } from "@angular/core";
import { MessagePipe } from "../pipes/MessagePipe";

@Component({
  selector: "usage-count-indicator",
  imports: [MessagePipe],
  template: `<div>{{ "app.usageCountIdenticator.text" | message: used() : max() }}</div>`,
  styles: `
    :host { display: inline-block; }
    div {
      padding: 0 var(--s2);
      border-radius: 999px;
      background: var(--accent-tint);
      color: var(--accent-strong);
      font-size: var(--t14);
      white-space: nowrap;
    }
  `,
})
export class UsageCountIndicator {
  readonly used = input(0);
  readonly max = input(0);
}
