// The steps of an upselling wizard, as the dialogs of the older and the newer editors show them.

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

/** `onLast` is called as soon as no option is left, before the result is made. */
export async function stepForward(wizard: Wizard, onLast?: () => void): Promise<UpsellingStep> {
  const option = wizard.next();
  if (option) {
    return { finished: false, cancelled: false, selector: wizard.getOptionSelector(option) };
  }
  onLast?.();
  return {
    finished: true,
    cancelled: false,
    ...(wizard.hasWarnings() && { warnings: wizard.getWarnings() }),
    showPreview: wizard.isConversionNeeded(),
    cartItem: await wizard.createCartItem(),
  };
}

export function stepBack(wizard: Wizard): UpsellingStep {
  const option = wizard.undo();
  return {
    finished: false,
    cancelled: !option,
    ...(option && { selector: wizard.getOptionSelector(option) }),
    cartItem: wizard.getCartItem(),
  };
}
