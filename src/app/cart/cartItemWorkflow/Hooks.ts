type Steps = readonly qem.resources.WorkflowStep[];

/** The tags by which a product chooses its way to the cart begin with this. */
export const workflowTag = (name: string) => `option_tag.tagproductcreationworkflow:${name}`;

/** The item's design with all that the older editor's model can do. */
export const compositionOf = (cartItem: qem.cart.CompositionCartItem) =>
  cartItem.getComposition() as qem.composition.Composition | null;

/** What a product or its theme asks to be done to a design before the older editor shows it. */
export const Hooks = {
  /** Leaves the user no other theme to choose. */
  async lockTheme(cartItem: qem.cart.CompositionCartItem, steps: Steps = []): Promise<void> {
    const isLocked =
      cartItem.getProduct().hasTag(workflowTag("locktheme")) ||
      steps.includes(qem.resources.WorkflowStep.LOCK_THEME);
    const composition = compositionOf(cartItem);
    if (!isLocked || !composition?.getSelectedPackageUris().length) return;
    const packages = await composition.loadPackages();
    packages.optionalPackages = packages.getSelectedPackages().slice(0, 1);
  },

  async applyFirstLayout(cartItem: qem.cart.CompositionCartItem, steps: Steps = []): Promise<void> {
    const product = cartItem.getProduct();
    const composition = compositionOf(cartItem);
    const hasTheme = Boolean(composition?.getSelectedPackageUris().length);
    if (product.hasTag(workflowTag("skiptheme")) && !hasTheme) return;
    const isWanted =
      product.hasTag(qem.portfolio.ProductTag.APPLY_FIRST_LAYOUT) ||
      steps.includes(qem.resources.WorkflowStep.AUTO_APPLY_FIRST_LAYOUT);
    if (isWanted) await composition?.applyFirstLayout();
  },
};
