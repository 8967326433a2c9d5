import { Component, input, output } from "@angular/core";
import { downgrade } from "../../utils/bridge/marks";
import { MessagePipe } from "../pipes/MessagePipe";

/** Stands where something could not be loaded, and offers another try. */
@downgrade()
@Component({
  selector: "retry-notice",
  imports: [MessagePipe],
  template: `
    <p class="outcome bad" role="alert">{{ messageKey() | message }}</p>
    <button type="button" class="btn quiet" (click)="retry.emit()">
      {{ "app.checkout.retry" | message }}
    </button>
  `,
})
export class RetryNotice {
  readonly messageKey = input("app.checkout.loading.failed");
  readonly retry = output();
}
