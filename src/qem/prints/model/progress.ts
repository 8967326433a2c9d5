type CartItem = qem.cart.CartItem;

/** Puts prints in the place of those that the cart on the server has of their tag. */
export class PrintsCartItemsUpload extends qem.progress.ProgressStep<void> {
  static {
    nuvel.register(this, "qem.prints.progress.PrintsCartItemsUpload");
  }

  constructor(tag: string, items: readonly CartItem[]) {
    const send = () =>
      new Promise<void>((resolve, reject) => {
        this.setAction("upload");
        qem.cart.cartService.setProductTagCartItems(tag, items, () => resolve(), reject);
      });
    super(qem.cart.progress.stoppable(send), "uploadCartItems", true, true, 1);
  }
}

/** The pictures of the prints go up, and then the prints. */
export class PrintsUpload extends qem.cart.progress.ItemsUpload {
  static {
    nuvel.register(this, "qem.prints.progress.PrintsUpload");
  }

  constructor(
    private readonly tag: string,
    items: readonly CartItem[],
  ) {
    super(items);
  }

  protected override uploadItems(items: readonly CartItem[]): qem.progress.ProgressStep {
    return new PrintsCartItemsUpload(this.tag, items);
  }
}
