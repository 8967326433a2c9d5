import { isPriceInfoShown } from "../../shared/price/listPrice";
import { inject, service } from "../../utils/bridge/marks";
import type { VistrelXApp } from "../../vrx/VistrelXApp";

type Wizard = qem.portfolio.UpsellingWizard;

export interface UpsellingStep {
  /** No option is left to offer. */
  readonly finished: boolean;
  /** The user has gone back from the first option. */
  readonly cancelled: boolean;
  readonly selector?: ReturnType<Wizard["getOptionSelector"]>;
  /** At the end the result; after going back, the wizard's item. */
  readonly cartItem?: qem.cart.CartItem;
  /** About options whose value had to be dropped. */
  readonly warnings?: readonly string[];
  /** The design was converted, so the user should see it before it is ordered. */
  readonly showPreview?: boolean;
}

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

  async nextStep(): Promise<UpsellingStep> {
    const { wizard } = this;
    const option = wizard.next();
    if (option)
      return { finished: false, cancelled: false, selector: wizard.getOptionSelector(option) };
    this.upsold = true;
    return {
      finished: true,
      cancelled: false,
      ...(wizard.hasWarnings() && { warnings: wizard.getWarnings() }),
      showPreview: wizard.isConversionNeeded(),
      cartItem: await wizard.createCartItem(),
    };
  }

  async undo(): Promise<UpsellingStep> {
    const { wizard } = this;
    const option = wizard.undo();
    return {
      finished: false,
      cancelled: !option,
      ...(option && { selector: wizard.getOptionSelector(option) }),
      cartItem: wizard.getCartItem(),
    };
  }
}
