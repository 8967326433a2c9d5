import { isNewerProduct } from "../../catalogue/isNewerProduct";

export type TransitionHook = (cartItem: qem.cart.CompositionCartItem) => Promise<unknown>;

/** A step from one screen to the next for products that carry the tag; without a tag, for all. */
export class StateTransition {
  constructor(
    readonly sourceState: string,
    readonly targetState: string,
    readonly tag?: string,
    readonly postStateTransitionHooks: TransitionHook[] = [async () => {}],
  ) {}

  /** Prepares a design of the older editor for the next screen, whose name is returned. */
  async trigger(cartItem: qem.cart.CartItem): Promise<string> {
    const isOlder = cartItem instanceof qem.cart.CompositionCartItem;
    if (isNewerProduct(cartItem.getProduct()) || !isOlder) return this.targetState;
    await qem.loadLateScript();
    await Promise.all(this.postStateTransitionHooks.map((hook) => hook(cartItem)));
    if (qem.getPlatformId() !== "lumora") await cartItem.loadComposition();
    return this.targetState;
  }
}
