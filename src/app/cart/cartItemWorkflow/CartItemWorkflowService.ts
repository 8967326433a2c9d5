import { Injectable, inject } from "@angular/core";
import { UpdateService } from "../../update/UpdateService";
import { downgradeInjectable } from "../../utils/bridge/marks";
import { compositionOf, Hooks, workflowTag } from "./Hooks";
import { StateTransition } from "./StateTransition";

type Item = qem.cart.CompositionCartItem;
type Steps = readonly qem.resources.WorkflowStep[];

/** Source, target and the tag that a product needs. Of several that fit, the earlier one is preferred. */
const builtInTransitions: readonly (readonly [string, string, string?])[] = [
  ["productDetails", "gridPageLayoutEditor", workflowTag("gridpagelayout")],
  ["productDetails", "composer", workflowTag("composeronly")],
  ["productDetails", "themeWizard", workflowTag("themeselection")],
  ["productDetails", "wizardWorkflowSelection", workflowTag("wizardselection")],
  ["productDetails", "photobookWizard", workflowTag("forcewizard")],
  ["themeWizard", "wizardWorkflowSelection", workflowTag("wizardselection")],
  ["productDetails", "wizardWorkflowSelection", "product_type.photobook"],
  ["productDetails", "themeWizard", "category.pk_cards"],
  ["productDetails", "composer"],
  ["themeWizard", "composer"],
  ["photobookWizard", "composer"],
  ["composer", "cart"],
  ["gridPageLayoutEditor", "composer"],
];

/** The screens after which a design gets its theme's treatment. */
const preparingStates = ["themeWizard", "photobookWizard", "productDetails"];

/** Knows which screen follows which on the road from a product to the cart, and prepares older designs on it. */
@downgradeInjectable()
@Injectable({ providedIn: "root" })
export class CartItemWorkflowService {
  private readonly stateTransition: StateTransition[] = [];
  /** By the URI of a theme's package. */
  private themeWorkflows: Readonly<Record<string, Steps>> = {};

  constructor() {
    for (const row of builtInTransitions) this.addStateTransition(new StateTransition(...row));
    inject(UpdateService)
      .onUpdateApplied()
      .add(() => this.registerThemeWorkflowsFromPortfolio());
  }

  addStateTransition(transition: StateTransition): void {
    const { sourceState } = transition;
    if (preparingStates.includes(sourceState)) {
      transition.postStateTransitionHooks.push(async (cartItem) => {
        if (!cartItem.hasComposition()) await cartItem.createComposition();
        // The wizard has laid the pages out itself.
        if (sourceState === "photobookWizard") this.applyLockThemeToCartItem(cartItem);
        else this.applyFirstLayoutAndLockCartItem(cartItem);
      });
    }
    this.stateTransition.push(transition);
  }

  /** A state such as "productDetails.options" counts as the one that it begins with. */
  getStateTransitionsForCartItem(state: string, cartItem: qem.cart.CartItem): StateTransition[] {
    return this.stateTransition.filter(
      ({ sourceState, tag }) =>
        state.startsWith(sourceState) && (!tag || cartItem.getProduct().hasTag(tag)),
    );
  }

  registerThemeWorkflows(workflows: Readonly<Record<string, Steps>>): void {
    this.themeWorkflows = workflows;
  }

  /** When they can't be loaded, those from before stay. */
  async registerThemeWorkflowsFromPortfolio(): Promise<void> {
    try {
      this.registerThemeWorkflows(await qem.resources.workflowRetriever.loadWorkflows());
    } catch (error) {
      console.warn("The workflows of the themes could not be loaded:", error);
    }
  }

  getWorkflowsForComposition(composition: qem.composition.Composition | null): Steps {
    const [uri] = composition?.getSelectedPackageUris() ?? [];
    return (uri && this.themeWorkflows[uri]) || [];
  }

  applyLockThemeToCartItem(cartItem: Item): Promise<void> {
    return Hooks.lockTheme(cartItem, this.getSteps(cartItem)).catch(warnOfPreparation);
  }

  async applyFirstLayoutAndLockCartItem(cartItem: Item): Promise<void> {
    await Promise.all([
      Hooks.applyFirstLayout(cartItem, this.getSteps(cartItem)).catch(warnOfPreparation),
      this.applyLockThemeToCartItem(cartItem),
    ]);
  }

  /** Gives the pages the chain of layouts that begins with this one, or else the theme's first layout. */
  async applyLayoutToCartItem(
    cartItem: Item,
    packageUri: string,
    layoutUri: string,
  ): Promise<Item> {
    try {
      const first = await this.getRequestedLayoutInfo(cartItem, packageUri, layoutUri);
      this.applyLayoutsToPages(cartItem, await this.collectLayouts(first));
    } catch (error) {
      warnOfPreparation(error);
      await this.applyFirstLayoutAndLockCartItem(cartItem);
    }
    return cartItem;
  }

  /** Selects the package on the way. */
  async getRequestedLayoutInfo(
    cartItem: Item,
    packageUri: string,
    layoutUri: string,
  ): Promise<qem.resources.PageLayoutInfo> {
    const packages = await compositionOf(cartItem)?.loadPackages();
    const theme = packages?.getAllPackages().find((each) => each.getUri() === packageUri);
    if (!packages || !theme) throw new Error(`package not found: ${packageUri}`);
    packages.selectPackage(theme);
    const layouts = packages.getResources(qem.resources.ResourceType.PAGELAYOUT);
    const layout = layouts.find((each) => each.getUri() === layoutUri);
    if (layout instanceof qem.resources.PageLayoutInfo) return layout;
    throw new Error(`pagelayout not found: ${layoutUri}`);
  }

  collectLayouts(first: qem.resources.PageLayoutInfo): Promise<qem.resources.PageLayout[]> {
    const chain = [first];
    for (let next = first.getNext(); next && !chain.includes(next); next = next.getNext()) {
      chain.push(next);
    }
    return Promise.all(chain.map((info) => info.loadResource()));
  }

  applyLayoutsToPages(cartItem: Item, layouts: readonly qem.resources.PageLayout[]): void {
    const pages = compositionOf(cartItem)?.getPages() ?? [];
    if (pages.length !== layouts.length) {
      throw new Error(
        `The number of composition pages (${pages.length}) doesn't fit to the number of pagelayouts ${layouts.length}`,
      );
    }
    for (const [index, page] of pages.entries()) page.applyLayout(layouts[index]);
  }

  private getSteps(cartItem: Item): Steps {
    return this.getWorkflowsForComposition(compositionOf(cartItem));
  }
}

function warnOfPreparation(error: unknown): void {
  console.warn("A design opens without its theme's preparation:", error);
}
