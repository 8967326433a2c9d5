import { Component, input } from "@angular/core";
import { downgrade } from "../../utils/bridge/marks";

/** What went wrong with a whole form. The server's texts may hold markup, which Angular sanitises. */
@downgrade()
@Component({
  selector: "form-error",
  template: `
    @if (message()) {
      <div class="outcome bad" role="alert"><div [innerHTML]="message()"></div></div>
    }
  `,
})
export class FormError {
  readonly message = input<string | undefined>("");
}
