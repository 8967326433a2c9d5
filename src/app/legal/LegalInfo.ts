import { Component, computed, inject, input } from "@angular/core";
import { BrandingService } from "../services/branding/BrandingService";
import { growingFontSize } from "../services/branding/style";
import { ExternalLinkDirective } from "../services/platform/ExternalLinkDirective";
import { MessagePipe } from "../shared/pipes/MessagePipe";
import { downgrade } from "../utils/bridge/marks";

/** The notes that stand below prices, with links to the retailer's conditions. */
@downgrade()
@Component({
  selector: "legal-info",
  imports: [ExternalLinkDirective, MessagePipe],
  template: `
    <span>{{ showPrefix() && priceInfoText() ? "*" : "" }}{{ priceInfoText() }}</span>&ngsp;
    @if (deliveryInfoUrl; as url) {
      <a class="external" rel="nofollow" [href]="url" [externalLink]="url">{{
        "app.common.deliveryLinkText" | message
      }}</a>&ngsp;
    }
    @if (deliveryBreak()) {
      <br />
    }
    @if (orderInfoTextKey(); as key) {
      <span>{{ key | message }}</span>&ngsp;
    }
    @if (paymentInfoTextKey(); as key) {
      <span>{{ key | message }}</span>&ngsp;
    }
    @if (paymentInfoUrl; as url) {
      <a [href]="url" [externalLink]="url">{{ "app.common.paymentInfoLinkText" | message }}</a>&ngsp;
    }
    @if (privacyPolicyUrl; as url) {
      <p>
        <a [href]="url" [externalLink]="url">{{ "app.common.privacyPolicyInfo.info" | message }}</a>
      </p>
    }
  `,
  styles: `
    :host { display: block; margin-bottom: 10px; color: var(--ink-soft); font-weight: 400; text-align: left; hyphens: auto; }
    :host(.atEnd) { text-align: right; }
    a { padding-block: 10px; color: var(--link-color); white-space: nowrap; }
    :host(:not(.atEnd)) a { margin-right: 0.4em; }
    p { margin-top: 10px; }
  `,
  host: {
    "[style.font-size]": "fontSize",
    "[class.atEnd]": "deliveryBreak()",
    "[style.--link-color]": "branding.contentFontColor",
  },
})
export class LegalInfo {
  readonly priceInfoTextKey = input<string>();
  readonly orderInfoTextKey = input<string>();
  readonly paymentInfoTextKey = input<string>();
  /** An asterisk before the note on prices, for prices that carry one. */
  readonly showPrefix = input(false);
  /** Aligns the notes to the right, those on orders in a line of their own. */
  readonly deliveryBreak = input(false);

  protected readonly branding = inject(BrandingService);
  protected readonly deliveryInfoUrl = this.getUrl("deliveryInfoUrl");
  protected readonly paymentInfoUrl = this.getUrl("paymentInfoUrl");
  protected readonly privacyPolicyUrl = this.getUrl("privacyPolicyUrl");
  protected readonly fontSize = growingFontSize(
    this.branding,
    this.branding.device === "phone" ? "tiny" : "small",
  );
  protected readonly priceInfoText = computed(() => {
    const key = this.priceInfoTextKey();
    return key ? nuvel.message(key) : "";
  });

  private getUrl(name: string): string {
    return this.branding.getBrandingValue<string>(["legal", name], "");
  }
}
