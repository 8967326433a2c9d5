import { Directive, inject, input } from "@angular/core";
import { openExternalLink } from "../../vrx/externalLink";
import { VistrelXApp } from "../../vrx/VistrelXApp";

/** Opens its URL outside the application, whatever its element would do on a click. */
@Directive({ selector: "[externalLink]", host: { "(click)": "open($event)" } })
export class ExternalLinkDirective {
  readonly externalLink = input.required<string>();
  private readonly vrxApp = inject(VistrelXApp);

  static openExternalLink(url: string, app: Pick<VistrelXApp, "runtime">): void {
    openExternalLink(url, app);
  }

  open(event: Event): void {
    event.preventDefault();
    ExternalLinkDirective.openExternalLink(this.externalLink(), this.vrxApp);
  }
}
