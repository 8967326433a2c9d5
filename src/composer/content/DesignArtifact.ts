import { fetch } from "@/zirca/fetch";
import { URI } from "@/zirca/URI";
import { DesignElements, type DesignElementsJSON } from "../composition/design/DesignElements";
import { DesignCategory, type DesignCategoryJSON } from "./DesignCategory";
import type { DesignedLayoutJSON } from "./DesignedLayout";
import { DesignedLayouts } from "./DesignedLayouts";

export interface DesignArtifactJSON {
  readonly accountId: string;
  readonly version: string | number;
  readonly designElements: DesignElementsJSON;
  readonly layouts?: readonly DesignedLayoutJSON[] | null;
  readonly categories: readonly DesignCategoryJSON[];
}

/** The one file in which an operator publishes stickers, backgrounds, frames and layouts. */
export class DesignArtifact {
  private readonly accountId: string;
  private readonly version: string | number;
  private readonly designElements: DesignElements;
  private readonly layouts: DesignedLayouts;
  private readonly categories: readonly DesignCategory[];

  private constructor(json: DesignArtifactJSON, baseURI?: URI | null) {
    this.accountId = json.accountId;
    this.version = json.version;
    this.designElements = DesignElements.fromJSON(json.designElements, baseURI);
    this.layouts = DesignedLayouts.fromJSON(json.layouts, this.designElements);
    this.categories = json.categories.map((category) => DesignCategory.fromJSON(category, this));
  }

  /** Each revision has a URL of its own, so a cached answer is good at any age, unless it is a proxy's error page. */
  static async fromURL(url: string): Promise<DesignArtifact> {
    const load = (cache: RequestCache) => fetch(url, { acceptType: "json", mode: "cors", cache });
    const json = await load("force-cache").catch(() => load("reload"));
    return DesignArtifact.fromJSON(json as DesignArtifactJSON, URI.fromString(url));
  }

  static fromJSON(json: DesignArtifactJSON, baseURI?: URI | null): DesignArtifact {
    return new DesignArtifact(json, baseURI);
  }

  getAccountId(): string {
    return this.accountId;
  }

  getVersion(): string | number {
    return this.version;
  }

  getCategories(): readonly DesignCategory[] {
    return this.categories;
  }

  getElements(): DesignElements {
    return this.designElements;
  }

  getLayouts(): DesignedLayouts {
    return this.layouts;
  }
}
