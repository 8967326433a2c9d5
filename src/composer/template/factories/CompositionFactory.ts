/*
 * Gathers settings, layout providers and page groups, and turns them into a Composition in one go.
 * Page groups stay factories until create(), which builds them in the order they were added. The
 * adding methods return the factory, so calls can be chained.
 */
import { Composition } from "../../composition/Composition";
import type { PageLayoutProvider } from "../../composition/layout/PageLayoutProvider";
import type { ProductType } from "../../composition/ProductType";
import { CoverType, type SpineOrientation } from "../../composition/simpleBookDefinition";
import { PageGroupFactory } from "./PageGroupFactory";
import { add, type Init } from "./SizedFactory";

/** Collects what a template says about a product's pages. Lengths are millimetres. */
export class CompositionFactory {
  /**
   * Passed on with the other public fields, so renaming one would detach it from its option.
   */
  readonly pageLayoutProviders: PageLayoutProvider[] = [];
  coverType: CoverType = CoverType.DESIGNABLE;
  merged = false;
  spineSize?: number;
  spineOrientation?: SpineOrientation;
  innerSpineBleedSize = 0;
  outerSpineBleedSize = 0;
  /**
   * Not an option: the groups are created and added separately, once the composition exists.
   */
  private readonly pageGroups: PageGroupFactory[] = [];

  constructor(private readonly productType: ProductType) {}

  addPageGroup(init?: Init<PageGroupFactory>): this {
    add(this.pageGroups, new PageGroupFactory(), init);
    return this;
  }

  addPageLayoutProvider(provider: PageLayoutProvider): this {
    return this.addPageLayoutProviders([provider]);
  }

  /**
   * Appends in the given order and keeps duplicates.
   */
  addPageLayoutProviders(providers: readonly PageLayoutProvider[]): this {
    this.pageLayoutProviders.push(...providers);
    return this;
  }

  create(): Composition {
    // The public fields are named like the composition's options.
    const composition = new Composition(this.productType, this);
    composition.addPageGroups(this.pageGroups.map((group) => group.create()));
    return composition;
  }
}
