import { component, inject } from "../../utils/bridge/marks";
import type { CheckoutService, TermsType } from "../CheckoutService";
import type { DialogScope } from "../parts/DialogScope";

/** Shows the terms without leaving the order. */
@component({
  template: `
    <div id="termsPopup" nuvel-dialog>
      <div class="content" tabindex="0">
        <terms-content ng-if="termsPopup.type" type="termsPopup.type"></terms-content>
      </div>
      <div class="bottom-bar">
        <button type="button" class="btn" ng-click="termsPopup.close()">
          {{ ::"app.help.termsOfUse.close" | message }}
        </button>
      </div>
    </div>`,
})
@inject("$scope", "CheckoutService")
export class TermsPopup {
  type?: TermsType;
  title = "";

  constructor(
    private readonly scope: DialogScope,
    checkout: CheckoutService,
  ) {
    checkout.termsPopupListener.add(this.open, this, scope);
  }

  private open(type: TermsType): void {
    this.type = type === "termsOfUse" ? type : "cancellationTerms";
    this.title = nuvel.message(`app.help.${this.type}.title`);
    this.scope.dialog?.setTitle(this.title).open();
    this.scope.$applyAsync();
  }

  close(): void {
    this.scope.dialog?.close();
  }
}
