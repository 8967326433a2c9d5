import { Injectable } from "@angular/core";
import type { Composition } from "@/composer/composition/Composition";
import type { Sticker } from "@/composer/composition/design/Sticker";
import { unique } from "@/zirca/array";
import { DesignContentType } from "../core/OnlineDesignContentService";
import { DesignContentSource } from "../leftMenu/DesignContentSource";

@Injectable({ providedIn: "root" })
export class StickersService extends DesignContentSource<DesignContentType.sticker> {
  protected readonly contentType = DesignContentType.sticker;

  getStickers(): Promise<Sticker[]> {
    return this.getContent();
  }

  async getStickersFromCategory(categoryId: string): Promise<Sticker[]> {
    return (await this.getCategory(categoryId))?.getStickers() ?? [];
  }

  getCurrentlyUsedStickers(composition: Composition): Sticker[] {
    const elements = composition.getPageGroups().flatMap((group) => group.getStickerElements());
    return unique(elements.map((element) => element.getSticker()));
  }
}
