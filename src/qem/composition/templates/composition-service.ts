import { paths } from "../../core/paths";
import { Composition } from "../model/composition";
import { loadPackage } from "../model/packages";
import type { View } from "../model/view";
import type { Page } from "../page/page";
import { CompositionTemplate } from "./composition-template";

/** Where pages are kept apart from their views. */
export interface PageSource {
  loadPage(pageId: string): Promise<Page>;
}

/** Loads the definitions of the older products and keeps them. */
export class CompositionService {
  private readonly definitions = new Map<string, CompositionTemplate>();
  private readonly loadingPackages = new Map<string, Promise<unknown>>();
  private readonly pages = new Map<string, Page>();

  /** Resolves once the definition's packages are loaded too. */
  async loadProductDefinition(definitionId: string): Promise<CompositionTemplate> {
    const known = this.definitions.get(definitionId);
    if (known) {
      // Only the first caller hears of a package that failed: asking again would fail at once, for good.
      await this.loadingPackages.get(definitionId);
      return known;
    }
    const path = paths.design.olderDefinition(definitionId);
    const definition = await qem.get(path, { local: true, map: CompositionTemplate.fromObject });
    this.definitions.set(definitionId, definition);
    const packages = definition.getPackageSettings().map((each) => loadPackage(each.getUri()));
    this.loadingPackages.set(definitionId, Promise.allSettled(packages));
    await Promise.all(packages);
    return definition;
  }

  getProductDefinition(definitionId: string): CompositionTemplate {
    const definition = this.definitions.get(definitionId);
    if (definition) return definition;
    throw new nuvel.IllegalStateError(`The product definition ${definitionId} has not been loaded`);
  }

  clearCompositionTemplateCache(): void {
    this.definitions.clear();
  }

  async loadPage(context: PageSource, pageId: string): Promise<Page> {
    const page = this.pages.get(pageId) ?? (await context.loadPage(pageId));
    this.pages.set(pageId, page);
    return page;
  }

  async buildComposition(context: PageSource, views: readonly View[]): Promise<Composition> {
    const ids = views.flatMap((view) => view.getViewPages()).map((place) => place.getPageId());
    await Promise.all([...new Set([...ids].reverse())].map((id) => this.loadPage(context, id)));
    const pages = ids.map((id) => this.pages.get(id)!);
    return new Composition(nuvel.UUID.randomUUID(), views, pages);
  }
}

export const compositionService = new CompositionService();
