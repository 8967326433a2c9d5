/*
 * Collects what was used in a design as a package with a single category. Each added resource is
 * first recorded as it is, then turned into an info, and listed if the category doesn't have it
 * yet. Layouts take a path of their own, as custom ones are recognised by content and others by
 * URI.
 */
import { register } from "@/nuvel/core/registry";
import { LocalizedString } from "@/nuvel/core/text/localized-string";
import { message } from "@/nuvel/core/text/messages";
import type { PageBackground } from "../../core/composition-model";
import { DecoEffect } from "./deco-effect";
import { Package, PackageCategory } from "./package";
import { PageLayout } from "./page-layout";
import { Background, Clipart } from "./resource";
import {
  BackgroundInfo,
  ClipartInfo,
  CustomPageLayoutInfo,
  DecoEffectInfo,
  PageLayoutInfo,
  type ResourceInfo,
} from "./resource-info";

export type UsedResource =
  Clipart | DecoEffect | Background | PageLayout | PageBackground | ResourceInfo;

/** What the customer has used in one design. */
export class RecentlyUsedPackage extends Package {
  static {
    register(this, "qem.resources.RecentlyUsedPackage");
  }

  private readonly category: PackageCategory;
  /**
   * Custom layouts enter once for each distinct content, others with every use.
   */
  private readonly usedLayouts: PageLayout[] = [];
  /**
   * Every addition in order, including those that gave no new entry.
   */
  private readonly addedResources: UsedResource[] = [];

  constructor() {
    const title = (key: string) => new LocalizedString({ c: message(`qem.resources.${key}`) });
    // Held in a local variable, since this can't be used before super has run and super needs the
    // category.
    const category = new PackageCategory(title("recentlyUsedCategory"));
    super("local:/resources/recentlyUsedPackage", title("recentlyUsedPackage"), [category]);
    this.category = category;
  }

  getUsedLayouts(): readonly PageLayout[] {
    return this.usedLayouts;
  }

  getAddedResources(): readonly UsedResource[] {
    return this.addedResources;
  }

  /** Returns whether the package has a new entry. */
  addResource(resource: UsedResource): boolean {
    this.addedResources.push(resource);
    const info = this.createInfo(resource);
    if (!info || this.category.hasResource(info)) return false;
    this.category.addResource(info);
    // The category changes silently, so the package announces the change once the entry is in.
    this.change();
    return true;
  }

  private createInfo(resource: UsedResource): ResourceInfo | null {
    if (resource instanceof PageLayout) return this.createLayoutInfo(resource);
    if (resource instanceof Clipart) return new ClipartInfo(resource.getUri(), resource.getTags());
    // The entry has the URI of the single effect, so two effects of one group get an entry each.
    if (resource instanceof DecoEffect) {
      return new DecoEffectInfo(resource.getUri(), resource.getTags(), resource.getGroupId());
    }
    if (resource instanceof Background) {
      return new BackgroundInfo(resource.getUri(), resource.getTags());
    }
    // PageBackground is imported as a type only, so instanceof is no option and a method gives it
    // away. What passes this test is already an info.
    if ("getBackgroundUri" in resource) {
      return new BackgroundInfo(resource.getBackgroundUri(), resource.getTags());
    }
    return resource;
  }

  private createLayoutInfo(layout: PageLayout): ResourceInfo | null {
    if (layout.isCustom()) {
      // Random ids make the URIs of custom layouts useless for finding duplicates. The comparison
      // has no tolerance and disregards texts.
      if (this.usedLayouts.some((used) => used.isSimilarTo(layout))) return null;
      this.usedLayouts.push(layout);
      return new CustomPageLayoutInfo(layout);
    }
    this.usedLayouts.push(layout);
    const tags = layout.getTags();
    // Lists of layouts go by these tags.
    if (!tags.includes("cover") && !tags.includes("inner")) {
      // Goes into the layout's own list, so the layout carries the tag from then on.
      tags.push(layout.isCover() ? "cover" : "inner");
    }
    const count = layout.getPictureElementsCount();
    return new PageLayoutInfo(layout.getUri(), tags, layout.getSize(), count);
  }
}
