/*
 * Offers stored page layouts as a package with a single category and lets layouts be added and
 * deleted. The same layouts are held in three places: the stored records, the category's infos and
 * `usedLayouts`, the loaded objects that new layouts are compared with. Both changing methods turn
 * to the stored records first, then to the other two, and call `change` last.
 */
import "@/nuvel/core/async/promise-done";
import { register } from "@/nuvel/core/registry";
import { LocalizedString } from "@/nuvel/core/text/localized-string";
import { message } from "@/nuvel/core/text/messages";
import { StoredRecord } from "../../core/stored-record";
import { ResourceKind } from "../../records/design";
import { Package, PackageCategory } from "./package";
import { PageLayout, type PageLayoutRecord } from "./page-layout";
import { CustomPageLayoutInfo, type ResourceInfo } from "./resource-info";

const stored = new StoredRecord<readonly PageLayoutRecord[]>("qem.resources.customLayouts");
/**
 * When nothing is stored, callers get an empty list and can spread or filter it without a check.
 */
const readRecords = () => stored.read() ?? [];

/** The customer's own layouts, which stay on this device. */
export class CustomPackage extends Package {
  static {
    register(this, "qem.resources.CustomPackage");
  }

  private readonly category: PackageCategory;
  private usedLayouts: readonly PageLayout[] = [];

  constructor() {
    const title = (key: string) => new LocalizedString({ c: message(`qem.resources.${key}`) });
    // Kept in a constant first, because `super` needs the category and `this` can't be used before
    // that call. For the same reason `load` is static.
    const category = new PackageCategory(title("customCategory"), CustomPackage.load());
    super("local:/resources/customCustomPackage", title("customPackage"), [category]);
    this.category = category;
    for (const info of category.getResources(ResourceKind.PAGELAYOUT)) {
      // Promises answer later, so `usedLayouts` is still empty when the constructor returns and
      // fills as the layouts arrive.
      info.loadResource().done((layout) => {
        this.usedLayouts = [...this.usedLayouts, layout as PageLayout];
      });
    }
  }

  /** The stored layouts. One that can't be read doesn't take the others with it. */
  static load(): ResourceInfo[] {
    // With `flatMap` a record gives one info or, through the empty array, none. A skipped record
    // isn't removed from storage, and adding a layout writes it back with the rest.
    return readRecords().flatMap((record) => {
      try {
        return new CustomPageLayoutInfo(PageLayout.fromObject(record));
      } catch (error) {
        console.warn("Ignoring a stored layout that can't be read:", error);
        return [];
      }
    });
  }

  getSimilarLayout(layout: PageLayout, tolerance = 0, compareTexts = false): PageLayout | null {
    const isSimilar = (known: PageLayout) => known.isSimilarTo(layout, tolerance, compareTexts);
    // The first match in the order of the list wins, even if a later one is closer.
    return this.usedLayouts.find(isSimilar) ?? null;
  }

  isLayoutInUse(layout: PageLayout): boolean {
    return this.usedLayouts.some((known) => known.getUri() === layout.getUri());
  }

  /** Returns whether the layout was new and has been stored. */
  addPageLayout(layout: PageLayout, compareTexts = false): boolean {
    // Refuses the same URI and also a copy under another URI, if it counts as similar at a
    // tolerance of 0.
    if (this.isLayoutInUse(layout) || this.getSimilarLayout(layout, 0, compareTexts)) return false;
    // A failed write ends the method before the list or the category has changed. False can thus
    // mean "already known" as well as "not stored".
    if (!stored.write([...readRecords(), layout.toObject()])) return false;
    this.usedLayouts = [...this.usedLayouts, layout];
    this.category.addResource(new CustomPageLayoutInfo(layout));
    this.change();
    return true;
  }

  deletePageLayout(layout: PageLayout): void {
    const uri = layout.getUri();
    // Matched by URI, so the layout given needn't be the very object that was added.
    stored.write(readRecords().filter((record) => record.uri !== uri));
    this.usedLayouts = this.usedLayouts.filter((known) => known.getUri() !== uri);
    this.category.removeResource(uri);
    this.change();
  }
}
