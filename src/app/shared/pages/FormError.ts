import { afterRenderEffect, Component, input } from "@angular/core";
import { injectHostElement } from "@/vrx-ui/hostElement";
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

  constructor() {
    const host = injectHostElement();
    // A phone shows a part of the form, and the button that sends it stands in a bar of its own.
    afterRenderEffect(() => {
      if (this.message()) host.scrollIntoView({ block: "nearest" });
    });
  }
}
