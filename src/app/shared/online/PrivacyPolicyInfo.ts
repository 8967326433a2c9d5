import { Component, inject } from "@angular/core";
import { ExternalLinkDirective } from "../../services/platform/ExternalLinkDirective";
import { downgrade } from "../../utils/bridge/marks";
import { VistrelXApp } from "../../vrx/VistrelXApp";
import { MessagePipe } from "../pipes/MessagePipe";

/** A link to the retailer's privacy policy, where there is one. */
@downgrade()
@Component({
  selector: "privacy-policy-info",
  imports: [ExternalLinkDirective, MessagePipe],
  template: `
    @if (privacyPolicyInfoUrl; as url) {
      <p>
        <a [href]="url" [externalLink]="url">{{ "app.common.privacyPolicyInfo.info" | message }}</a>
      </p>
    }
  `,
})
export class PrivacyPolicyInfo {
  protected readonly privacyPolicyInfoUrl = inject(VistrelXApp).getBrandingValue<string>(
    ["legal", "privacyPolicyUrl"],
    "",
  );
}
