import { isPriceInfoShown } from "../../shared/price/listPrice";
import { inject, service } from "../../utils/bridge/marks";
import type { VistrelXApp } from "../../vrx/VistrelXApp";
import { stepBack, stepForward, type UpsellingStep } from "./upsellingSteps";

type Wizard = qem.portfolio.UpsellingWizard;

/** Runs the offers before an older design is ordered, one option at a time. */
@service()
@inject("vrxApp")
export class UpsellingService {
  /** A wizard has run to its end, so that this page offers nothing more. */
  upsold = false;
  declare private wizard: Wizard;

  constructor(private readonly vrxApp: Pick<VistrelXApp, "getBrandingValue">) {}

  createWizard(cartItem: qem.cart.CartItem): Wizard {
    this.wizard = new qem.portfolio.UpsellingWizard(cartItem);
    this.wizard.setShowDeltaPrices(isPriceInfoShown(this.vrxApp));
    this.upsold = false;
    return this.wizard;
  }

  nextStep(): Promise<UpsellingStep> {
    return stepForward(this.wizard, () => {
      this.upsold = true;
    });
  }

  async undo(): Promise<UpsellingStep> {
    return stepBack(this.wizard);
  }
}
