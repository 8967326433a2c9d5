import { LocalizedString } from "@/nuvel/core/localized-string";
import { message } from "@/nuvel/core/messages";
import { register } from "@/nuvel/core/registry";
import { ResourceKind } from "../../records/design";
import { Package, PackageCategory } from "./package";
import { PageLayout, type PageLayoutRecord } from "./page-layout";
import { CustomPageLayoutInfo, type ResourceInfo } from "./resource-info";

const STORAGE_KEY = "qem.resources.customLayouts";

/** The customer's own layouts, which stay on this device. */
export class CustomPackage extends Package {
  static {
    register(this, "qem.resources.CustomPackage");
  }

  private readonly category: PackageCategory;
  private usedLayouts: readonly PageLayout[] = [];

  constructor() {
    const title = (key: string) => new LocalizedString({ c: message(`qem.resources.${key}`) });
    const category = new PackageCategory(title("customCategory"), CustomPackage.load());
    super("local:/resources/customCustomPackage", title("customPackage"), [category]);
    this.category = category;
    for (const info of category.getResources(ResourceKind.PAGELAYOUT)) {
      info.loadResource().done((layout) => {
        this.usedLayouts = [...this.usedLayouts, layout as PageLayout];
      });
    }
  }

  /** The stored layouts. One that can't be read doesn't take the others with it. */
  static load(): ResourceInfo[] {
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
    const isSimilar = (stored: PageLayout) => stored.isSimilarTo(layout, tolerance, compareTexts);
    return this.usedLayouts.find(isSimilar) ?? null;
  }

  isLayoutInUse(layout: PageLayout): boolean {
    return this.usedLayouts.some((stored) => stored.getUri() === layout.getUri());
  }

  /** Answers whether the layout was new and has been stored. */
  addPageLayout(layout: PageLayout, compareTexts = false): boolean {
    if (this.isLayoutInUse(layout) || this.getSimilarLayout(layout, 0, compareTexts)) return false;
    const records = [...readRecords(), layout.toObject()];
    try {
      localStorage.setItem(STORAGE_KEY, JSON.stringify(records));
    } catch (error) {
      console.error("Unable to store the layout:", error);
      return false;
    }
    this.usedLayouts = [...this.usedLayouts, layout];
    this.category.addResource(new CustomPageLayoutInfo(layout));
    this.change();
    return true;
  }

  deletePageLayout(layout: PageLayout): void {
    const uri = layout.getUri();
    const records = readRecords().filter((record) => record.uri !== uri);
    localStorage.setItem(STORAGE_KEY, JSON.stringify(records));
    this.usedLayouts = this.usedLayouts.filter((stored) => stored.getUri() !== uri);
    this.category.removeResource(uri);
    this.change();
  }
}

function readRecords(): readonly PageLayoutRecord[] {
  try {
    return JSON.parse(localStorage.getItem(STORAGE_KEY) ?? "[]") as PageLayoutRecord[];
  } catch (error) {
    console.warn("The stored layouts can't be read:", error);
    return [];
  }
}
