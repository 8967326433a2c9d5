import { Config } from "@/zirca/Config";
import { i18n } from "@/zirca/i18n";
import { KeptResult } from "@/zirca/KeptResult";
import type { BackgroundImage } from "../composition/background/BackgroundImage";
import type { Sticker } from "../composition/design/Sticker";
import type { Frame } from "../composition/frame/Frame";
import type { DesignArtifact } from "./DesignArtifact";
import { type DesignCategory, forLocale } from "./DesignCategory";
import { DesignedLayouts } from "./DesignedLayouts";
import { OperatorConfig } from "./OperatorConfig";

const DEFAULT_OPERATOR_ID = "99600055";

const config = new Config("designContent");

/** The operator's design content for the current locale. It is loaded once; after a failure, again. */
export class DesignContentService {
  private static instance: DesignContentService | null = null;

  private readonly operatorConfig = new KeptResult(loadOperatorConfig);
  private readonly artifact = new KeptResult(async () =>
    (await this.getOperatorConfig()).getDesignContent().loadArtifact(),
  );
  private readonly lists = {
    stickers: this.keep((artifact, locale) =>
      forLocale(artifact.getElements().getStickers(), locale),
    ),
    backgrounds: this.keep((artifact, locale) =>
      forLocale(artifact.getElements().getBackgrounds(), locale),
    ),
    frames: this.keep((artifact, locale) => forLocale(artifact.getElements().getFrames(), locale)),
    layouts: this.keep(
      (artifact, locale) => new DesignedLayouts(forLocale(artifact.getLayouts().getAll(), locale)),
    ),
    categories: this.keep((artifact, locale) =>
      artifact.getCategories().map((category) => category.filterByLocale(locale)),
    ),
  };

  static getInstance(): DesignContentService {
    DesignContentService.instance ??= new DesignContentService();
    return DesignContentService.instance;
  }

  getStickers(): Promise<Sticker[]> {
    return this.lists.stickers.get();
  }

  getBackgrounds(): Promise<BackgroundImage[]> {
    return this.lists.backgrounds.get();
  }

  getFrames(): Promise<Frame[]> {
    return this.lists.frames.get();
  }

  getLayouts(): Promise<DesignedLayouts> {
    return this.lists.layouts.get();
  }

  /** Those that hold nothing for the locale are among them. */
  getCategories(): Promise<DesignCategory[]> {
    return this.lists.categories.get();
  }

  getOperatorConfig(): Promise<OperatorConfig> {
    return this.operatorConfig.get();
  }

  getDesignArtifact(): Promise<DesignArtifact> {
    return this.artifact.get();
  }

  resetCaches(): void {
    for (const list of Object.values(this.lists)) list.reset();
  }

  reset(): void {
    this.resetCaches();
    this.operatorConfig.reset();
    this.artifact.reset();
  }

  /** Returns whether new content was published. When the request fails, the known content stays. */
  async update(): Promise<boolean> {
    const known = await this.getOperatorConfig();
    const current = await loadOperatorConfig();
    const hasChanged =
      current.getDesignContent().getArtifactUrl() !== known.getDesignContent().getArtifactUrl();
    if (hasChanged) this.reset();
    this.operatorConfig.set(current);
    return hasChanged;
  }

  private keep<T>(select: (artifact: DesignArtifact, locale: string) => T): KeptResult<T> {
    return new KeptResult(async () => select(await this.getDesignArtifact(), i18n.getLocale()));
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
