/*
 * Holds lists of resource infos, sorted into categories that make up a package. A package keeps no
 * list of its own but gathers the infos from its categories whenever it is asked. Reading a record
 * builds the infos of a category first and then links the layouts that follow one another.
 * Categories can change after that, but they tell nobody, so whoever changes one has to announce
 * it through the package.
 */
import { NuvelObject } from "@/nuvel/core/object";
import { register } from "@/nuvel/core/registry";
import { LocalizedString, type LocalizedTexts } from "@/nuvel/core/text/localized-string";
import {
  PageLayoutInfo,
  ResourceInfo,
  type ResourceInfoRecord,
  type ResourceType,
} from "./resource-info";

export interface PackageCategoryRecord {
  readonly title: LocalizedTexts;
  readonly resources: readonly ResourceInfoRecord[];
}

export interface PackageRecord {
  readonly uri: string;
  readonly title: LocalizedTexts;
  readonly categories: readonly PackageCategoryRecord[];
}

export class PackageCategory {
  static {
    register(this, "qem.resources.PackageCategory");
  }

  /**
   * Changes put a new array here and leave the old one alone, so a list that getResources returned
   * earlier stays as it was.
   */
  private resources: readonly ResourceInfo[];

  constructor(
    private readonly title: LocalizedString,
    resources: readonly ResourceInfo[] = [],
  ) {
    this.resources = resources;
  }

  getTitle(): LocalizedString {
    return this.title;
  }

  getName(): string {
    return this.title.get();
  }

  /** All without a type. */
  getResources(type?: ResourceType): readonly ResourceInfo[] {
    return type ? this.resources.filter((info) => info.getType() === type) : this.resources;
  }

  /**
   * Goes by the URI alone; type and tags play no part.
   */
  hasResource(info: ResourceInfo): boolean {
    return this.resources.some((known) => known.getUri() === info.getUri());
  }

  /**
   * Adds without looking for duplicates, so callers that want none ask hasResource first.
   */
  addResource(info: ResourceInfo): void {
    this.resources = [...this.resources, info];
  }

  /**
   * Drops every entry with this URI; an unknown URI changes nothing in the content.
   */
  removeResource(uri: string): void {
    this.resources = this.resources.filter((info) => info.getUri() !== uri);
  }

  static fromObject({ title, resources }: PackageCategoryRecord): PackageCategory {
    const infos = ResourceInfo.fromObjects(resources);
    // Linking waits until all infos exist, because a layout may stand before the one it names as
    // next. Only this category is searched, so chains don't reach across categories.
    for (const info of infos) if (info instanceof PageLayoutInfo) info.linkTo(infos);
    return new PackageCategory(LocalizedString.fromObject(title), infos);
  }
}

/** Resources that are offered together, such as those of a theme. Announces its changes. */
export class Package extends NuvelObject {
  static {
    register(this, "qem.resources.Package");
  }

  /** Addresses the package that holds the resources of all others. */
  static readonly ALL_URI = "qem:/resources/ALL/packages/all";

  constructor(
    private readonly uri: string,
    private readonly title: LocalizedString,
    private readonly categories: readonly PackageCategory[],
  ) {
    super();
  }

  getUri(): string {
    return this.uri;
  }

  getTitle(): LocalizedString {
    return this.title;
  }

  getName(): string {
    return this.title.get();
  }

  getCategories(): readonly PackageCategory[] {
    return this.categories;
  }

  getResources(type?: ResourceType): readonly ResourceInfo[] {
    // Keeps the order of the categories; a resource listed in two of them appears twice.
    return this.categories.flatMap((category) => category.getResources(type));
  }

  static fromObject({ uri, title, categories }: PackageRecord): Package {
    return new Package(
      uri,
      LocalizedString.fromObject(title),
      categories.map(PackageCategory.fromObject),
    );
  }
}
