import { Config } from "@/zirca/Config";
import { cacheResult, resetResultCache } from "@/zirca/cache";
import { i18n } from "@/zirca/i18n";
import type { BackgroundImage } from "../composition/background/BackgroundImage";
import type { Sticker } from "../composition/design/Sticker";
import type { Frame } from "../composition/frame/Frame";
import type { DesignArtifact } from "./DesignArtifact";
import { type DesignCategory, forLocale } from "./DesignCategory";
import { DesignedLayouts } from "./DesignedLayouts";
import { OperatorConfig } from "./OperatorConfig";

const DEFAULT_OPERATOR_ID = "99600055";

const config = new Config("designContent");

/**
 * The operator's design content for the current locale. It is loaded once. A failure is kept like a result, so whoever
 * wants to try again calls `reset` first.
 */
export class DesignContentService {
  private static instance: DesignContentService | null = null;

  static getInstance(): DesignContentService {
    DesignContentService.instance ??= new DesignContentService();
    return DesignContentService.instance;
  }

  @cacheResult
  async getStickers(): Promise<Sticker[]> {
    const elements = (await this.getDesignArtifact()).getElements();
    return forLocale(elements.getStickers(), i18n.getLocale());
  }

  @cacheResult
  async getBackgrounds(): Promise<BackgroundImage[]> {
    const elements = (await this.getDesignArtifact()).getElements();
    return forLocale(elements.getBackgrounds(), i18n.getLocale());
  }

  @cacheResult
  async getFrames(): Promise<Frame[]> {
    const elements = (await this.getDesignArtifact()).getElements();
    return forLocale(elements.getFrames(), i18n.getLocale());
  }

  @cacheResult
  async getLayouts(): Promise<DesignedLayouts> {
    const layouts = (await this.getDesignArtifact()).getLayouts().getAll();
    return new DesignedLayouts(forLocale(layouts, i18n.getLocale()));
  }

  /** Those that hold nothing for the locale are among them. */
  @cacheResult
  async getCategories(): Promise<DesignCategory[]> {
    const categories = (await this.getDesignArtifact()).getCategories();
    return categories.map((category) => category.filterByLocale(i18n.getLocale()));
  }

  @cacheResult
  getOperatorConfig(): Promise<OperatorConfig> {
    return loadOperatorConfig();
  }

  @cacheResult
  async getDesignArtifact(): Promise<DesignArtifact> {
    return (await this.getOperatorConfig()).getDesignContent().loadArtifact();
  }

  resetCaches(): void {
    const { getStickers, getBackgrounds, getFrames, getLayouts, getCategories } = this;
    for (const list of [getStickers, getBackgrounds, getFrames, getLayouts, getCategories])
      resetResultCache(list, this);
  }

  reset(): void {
    this.resetCaches();
    resetResultCache(this.getOperatorConfig, this);
    resetResultCache(this.getDesignArtifact, this);
  }

  /** Returns whether new content was published. When the request fails, the known content stays. */
  async update(): Promise<boolean> {
    const known = (await this.getOperatorConfig()).getDesignContent();
    resetResultCache(this.getOperatorConfig, this);
    const current = (await this.getOperatorConfig()).getDesignContent();
    if (current.getArtifactUrl() === known.getArtifactUrl()) return false;
    this.resetCaches();
    resetResultCache(this.getDesignArtifact, this);
    return true;
  }
}

/** The page's query lets a designer look at another revision, or at the draft. */
function loadOperatorConfig(): Promise<OperatorConfig> {
  const query = new URLSearchParams(location.search);
  return OperatorConfig.fromOperator(
    config.getString("operatorId", DEFAULT_OPERATOR_ID),
    query.get("designContentRevision"),
    query.has("draftDesignContent"),
  );
}
