import type { OptionChoice } from "../../records/values";
import { Composition } from "../model/composition";
import { PAGE_COUNT } from "../model/page-count";
import { LOST_TAGS, type Page } from "../page/page";
import { PageTemplate, type PageTemplateRecord } from "./page-template";
import { type Formula, TemplateVariables } from "./template-variables";
import { ViewTemplate, type ViewTemplateRecord } from "./view-template";

interface PackageSettingRecord {
  readonly uri: string;
  readonly alwaysIncluded?: boolean;
}

export interface CompositionTemplateRecord {
  readonly pageCount: Formula;
  readonly viewCount: Formula;
  readonly spineSize?: Formula | null;
  readonly views: readonly ViewTemplateRecord[];
  readonly pages: readonly PageTemplateRecord[];
  readonly usedOptions?: readonly string[];
  readonly packages?: readonly PackageSettingRecord[];
  /** The former name of the packages. */
  readonly themes?: readonly PackageSettingRecord[];
}

export class PackageSetting {
  constructor(private readonly record: PackageSettingRecord) {}

  getUri(): string {
    return this.record.uri;
  }

  isAlwaysIncluded(): boolean {
    return Boolean(this.record.alwaysIncluded);
  }
}

/** The definition of an older product: it builds the composition for a choice of options. */
export class CompositionTemplate {
  private readonly views: readonly ViewTemplate[];
  private readonly pages: readonly PageTemplate[];

  constructor(private readonly record: CompositionTemplateRecord) {
    this.views = record.views.map(ViewTemplate.fromObject);
    this.pages = record.pages.map(PageTemplate.fromObject);
  }

  static fromObject(record: CompositionTemplateRecord): CompositionTemplate {
    return new CompositionTemplate(record);
  }

  getUsedOptions(): readonly string[] {
    return this.record.usedOptions ?? [];
  }

  usesOption(optionId: string): boolean {
    return this.getUsedOptions().includes(optionId);
  }

  getPackageSettings(): PackageSetting[] {
    const settings = this.record.packages ?? this.record.themes ?? [];
    return settings.map((setting) => new PackageSetting(setting));
  }

  getPageCount(variables: TemplateVariables): number {
    return variables.getNumber(this.record.pageCount);
  }

  getViewCount(variables: TemplateVariables): number {
    return variables.getNumber(this.record.viewCount);
  }

  getSpineSize(variables: TemplateVariables): number {
    return variables.getNumber(this.record.spineSize ?? 0);
  }

  findViewTemplate(variables: TemplateVariables): ViewTemplate {
    return findTemplate(this.views, variables, "viewIndex");
  }

  createPage(variables: TemplateVariables): Page {
    return findTemplate(this.pages, variables, "pageIndex").createPage(variables);
  }

  /** The given pages are used at their indexes; the others are made. */
  createComposition(
    id: string,
    options: OptionChoice,
    minimumPageCountValue: string | null = null,
    givenPages: readonly Page[] = [],
  ): Composition {
    const variables = this.createVariables(options);
    const smallest = minimumPageCountValue
      ? this.createVariables({ ...options, [PAGE_COUNT]: minimumPageCountValue })
      : variables;
    variables.set("minPageCount", this.getPageCount(smallest));
    variables.set("minSpineSize", this.getSpineSize(smallest));
    const spineSize = this.getSpineSize(variables);
    const viewCount = this.getViewCount(variables.set("spineSize", spineSize));
    variables.set("viewCount", viewCount);

    const pages: Page[] = [];
    const views = Array.from({ length: viewCount }, (_, viewIndex) => {
      const template = this.findViewTemplate(variables.set("viewIndex", viewIndex));
      const viewPages = Array.from({ length: template.getViewPageCount() }, (_, i) => {
        const place = template.getViewPageTemplate(i);
        const index = place.getPageIndex(variables);
        variables.set("pageIndex", index);
        pages[index] ??= givenPages[index] ?? this.createPage(variables);
        if (pages[index].hasTag(LOST_TAGS)) pages[index].recoverTags(this.createPage(variables));
        return place.createViewPage(variables, pages[index].getId());
      });
      return template.createView(variables, viewPages);
    });
    return new Composition(id, views, pages.filter(Boolean), spineSize || null);
  }

  private createVariables(options: OptionChoice): TemplateVariables {
    const variables = new TemplateVariables(options);
    return variables.set("pageCount", this.getPageCount(variables));
  }
}

function findTemplate<Template extends ViewTemplate | PageTemplate>(
  templates: readonly Template[],
  variables: TemplateVariables,
  indexName: string,
): Template {
  const template = templates.find((candidate) => candidate.matches(variables));
  if (template) return template;
  const index = variables.getNumber(indexName);
  throw new nuvel.ConfigurationError(`The definition has no template for ${indexName} ${index}`);
}
