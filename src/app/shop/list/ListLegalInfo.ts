/*
 * Gives legal-info the same three text keys for every list, so a caller decides only about the
 * prefix.
 */
import { Component, input } from "@angular/core";
import { LegalInfo } from "../../legal/LegalInfo";

/** The legal notes below the prices of a list. */
@Component({
  selector: "list-legal-info",
  imports: [LegalInfo],
  template: `
    <legal-info
      priceInfoTextKey="app.productOverview.deliveryPriceInfo"
      orderInfoTextKey="app.productOverview.deliveryOrderInfo"
      paymentInfoTextKey="app.productOverview.paymentInfo"
      [showPrefix]="showPrefix()"
    />
  `,
  styles: ":host { display: block; margin-top: var(--s6); }",
})
export class ListLegalInfo {
  /**
   * ProductList works this out from its prices and the delivery link.
   */
  readonly showPrefix = input(false);
}
