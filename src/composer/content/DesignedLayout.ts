import { cacheResult } from "@/zirca/cache";
import { Locale } from "@/zirca/Locale";
import type { DesignElements } from "../composition/design/DesignElements";
import { PageLayout, type PageLayoutJSON } from "../composition/layout/PageLayout";
import { PageLayoutGroup } from "../composition/layout/PageLayoutGroup";

/** The pages that a designed layout is made for. */
interface Suitability {
  readonly productIds: readonly number[];
  /** Width by height. */
  readonly aspectRatio: number;
  /** It also serves pages whose ratio deviates by no more than the limit, a fraction. */
  readonly allowDistortion: boolean;
  readonly distortionLimit: number;
  readonly cover: boolean;
}

export interface DesignedLayoutJSON extends Suitability {
  readonly id: string;
  /** None means everywhere. */
  readonly locales: readonly string[];
  readonly layoutDefinition: PageLayoutJSON;
}

/** A page layout that a designer has made, as the operator's design content offers it. */
export class DesignedLayout {
  constructor(
    private readonly id: string,
    private readonly locales: readonly Locale[],
    private readonly suitability: Suitability,
    private readonly layoutDefinition: PageLayout,
  ) {}

  static fromJSON(
    json: DesignedLayoutJSON,
    designElements?: DesignElements | null,
  ): DesignedLayout {
    const { productIds = [], aspectRatio, allowDistortion, distortionLimit, cover } = json;
    return new DesignedLayout(
      json.id,
      json.locales.map(Locale.fromJSON),
      { productIds, aspectRatio, allowDistortion, distortionLimit, cover },
      PageLayout.fromJSON(json.layoutDefinition, designElements),
    );
  }

  toJSON(): DesignedLayoutJSON {
    return {
      id: this.id,
      locales: this.locales.map((locale) => locale.toJSON()),
      ...this.suitability,
      layoutDefinition: this.layoutDefinition.toJSON(),
    };
  }

  getId(): string {
    return this.id;
  }

  getLocales(): Locale[] {
    return [...this.locales];
  }

  hasLocale(range: Locale | string): boolean {
    return this.locales.length === 0 || this.locales.some((locale) => locale.matches(range));
  }

  getProductIds(): readonly number[] {
    return this.suitability.productIds;
  }

  getAspectRatio(): number {
    return this.suitability.aspectRatio;
  }

  isAllowDistortion(): boolean {
    return this.suitability.allowDistortion;
  }

  getDistortionLimit(): number {
    return this.suitability.distortionLimit;
  }

  isCover(): boolean {
    return this.suitability.cover;
  }

  /** A group of this one layout, since pages take their layouts from groups. */
  @cacheResult
  getLayoutGroup(): PageLayoutGroup {
    return new PageLayoutGroup(this.id, [this.layoutDefinition]);
  }
}
