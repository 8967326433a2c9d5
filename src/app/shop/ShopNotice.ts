import { Component, input, output } from "@angular/core";
import { RouterLink } from "@angular/router";
import { MessagePipe } from "../shared/pipes/MessagePipe";

/** Stands in place of what the shop can't show, with a way on. */
@Component({
  selector: "shop-notice",
  imports: [MessagePipe, RouterLink],
  template: `
    @if (failureKey(); as key) {
      <p class="outcome bad" role="alert">{{ key | message }}</p>
      <button type="button" class="btn" (click)="retry.emit()">{{ "app.startpage.retry.text" | message }}</button>
    } @else {
      <p>{{ "app.shop.empty.text" | message }}</p>
      <a class="btn" routerLink="/">{{ "app.shop.home.text" | message }}</a>
    }
  `,
  styles: ":host { padding: var(--s12) 0; }",
  host: { class: "page-notice" },
})
export class ShopNotice {
  /** Without one, nothing has failed: there is just nothing to show. */
  readonly failureKey = input<string | null>(null);
  readonly retry = output();
}
