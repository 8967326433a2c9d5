import { i18n, type MessageRecord } from "@/zirca/i18n";
import type { Locale } from "@/zirca/Locale";
import { map } from "@/zirca/object";
import type { BackgroundImage } from "../composition/background/BackgroundImage";
import type { Sticker } from "../composition/design/Sticker";
import type { Frame } from "../composition/frame/Frame";
import type { DesignArtifact } from "./DesignArtifact";
import { DesignedLayouts } from "./DesignedLayouts";

export interface DesignCategoryJSON {
  readonly id: string;
  readonly status: string;
  /** The name by language tag. */
  readonly translations?: Readonly<Record<string, string>>;
  /** Ids of the artifact's elements and layouts. */
  readonly content: Readonly<
    Partial<Record<"stickers" | "backgrounds" | "frames" | "layouts", readonly string[] | null>>
  >;
}

export function forLocale<T extends { hasLocale(range: Locale | string): boolean }>(
  items: readonly T[],
  locale: Locale | string,
): T[] {
  return items.filter((item) => item.hasLocale(locale));
}

/** A named selection of the design content, such as "Wedding". */
export class DesignCategory {
  constructor(
    private readonly id: string,
    private readonly name: MessageRecord | null,
    private readonly status: string,
    private readonly stickers: readonly Sticker[],
    private readonly backgrounds: readonly BackgroundImage[],
    private readonly frames: readonly Frame[],
    private readonly layouts: DesignedLayouts,
  ) {}

  /** Ids that the artifact doesn't know are left out. */
  static fromJSON(
    json: DesignCategoryJSON,
    artifact: Pick<DesignArtifact, "getElements" | "getLayouts">,
  ): DesignCategory {
    const { stickers, backgrounds, frames, layouts } = json.content;
    const elements = artifact.getElements();
    const designed = artifact.getLayouts();
    return new DesignCategory(
      json.id,
      i18n.correctLocalizedMessage(map(json.translations ?? {}, (message) => ({ message }))),
      json.status,
      (stickers ?? []).filter((id) => elements.hasSticker(id)).map((id) => elements.getSticker(id)),
      (backgrounds ?? [])
        .filter((id) => elements.hasBackground(id))
        .map((id) => elements.getBackground(id)),
      (frames ?? []).filter((id) => elements.hasFrame(id)).map((id) => elements.getFrame(id)),
      new DesignedLayouts(
        (layouts ?? []).filter((id) => designed.hasLayout(id)).map((id) => designed.getLayout(id)),
      ),
    );
  }

  filterByLocale(locale: Locale | string): DesignCategory {
    return new DesignCategory(
      this.id,
      this.name,
      this.status,
      forLocale(this.stickers, locale),
      forLocale(this.backgrounds, locale),
      forLocale(this.frames, locale),
      new DesignedLayouts(forLocale(this.layouts.getAll(), locale)),
    );
  }

  getId(): string {
    return this.id;
  }

  getName(): MessageRecord | null {
    return this.name;
  }

  getLocalizedName(): string {
    return i18n.getTextMessage(this.name);
  }

  getStatus(): string {
    return this.status;
  }

  getStickers(): Sticker[] {
    return [...this.stickers];
  }

  getBackgrounds(): BackgroundImage[] {
    return [...this.backgrounds];
  }

  getFrames(): Frame[] {
    return [...this.frames];
  }

  getLayouts(): DesignedLayouts {
    return this.layouts;
  }
}
