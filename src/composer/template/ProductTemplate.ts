/*
 * Provides the common frame in which a product definition and the project settings become a
 * composition and then view models. Each create method makes a fresh factory, has the subclass
 * fill it through a define hook, and returns what the factory builds. The composition must exist
 * first, because the view models are made from it. The imports without names are there for what
 * their modules do on loading, so they must stay although nothing refers to them.
 */
import type { Composition } from "../composition/Composition";
import { PageLayoutProvider } from "../composition/layout/PageLayoutProvider";
import type { ProductType } from "../composition/ProductType";
import { type Mapped, type Options, resolve } from "../definition/optionMappings";
import type { ProjectSettings } from "../definition/ProjectSettings";
import type { ResolvedDefinition } from "../definition/productDefinition";
import "../layoutProviders/pageLayoutProviders";
import type { ViewModels } from "../model/ViewModels";
import "../rendering/image/designImages";
import { CompositionFactory } from "./factories/CompositionFactory";
import { ViewModelsFactory } from "./factories/ViewModelsFactory";
import { readSize, type Size, type SizeValue } from "./measures";

/** Knows how one kind of product is built: its pages, and the views that show them. It holds no state. */
export abstract class ProductTemplate<Definition extends ResolvedDefinition = ResolvedDefinition> {
  /** Width and height count only without a size. */
  resolveSize(
    size: SizeValue | undefined,
    width: Mapped<number> | undefined,
    height: Mapped<number> | undefined,
    options: Options,
  ): Size {
    // Both null and undefined count as no size; a missing width or height then becomes 100.
    if (size != null) return readSize(size, options);
    return [resolve(width, options, 100), resolve(height, options, 100)];
  }

  createComposition(definition: Definition, settings: ProjectSettings): Composition {
    // The cast checks nothing at run time, so the definition's template must already be a valid
    // product type.
    const factory = new CompositionFactory(definition.template as ProductType);
    // Providers are added before the hook runs, so a subclass finds them in the factory.
    for (const json of definition.pageLayoutProviders ?? [])
      factory.addPageLayoutProvider(PageLayoutProvider.fromJSON(json));
    this.defineComposition(factory, definition, settings);
    return factory.create();
  }

  /** Fits the content to the product, once it is laid out or carried over from other options. */
  convertComposition(
    _composition: Composition,
    _definition: Definition,
    _settings: ProjectSettings,
  ): void {}

  createViewModels(
    definition: Definition,
    settings: ProjectSettings,
    composition: Composition,
  ): ViewModels {
    const factory = new ViewModelsFactory(definition, settings, composition);
    this.defineViewModels(factory, definition, settings);
    return factory.create();
  }

  protected abstract defineComposition(
    factory: CompositionFactory,
    definition: Definition,
    settings: ProjectSettings,
  ): void;

  protected abstract defineViewModels(
    factory: ViewModelsFactory,
    definition: Definition,
    settings: ProjectSettings,
  ): void;
}
