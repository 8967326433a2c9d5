import { Component, inject, output } from "@angular/core";
import type { Composition } from "@/composer/composition/Composition";
import type { Sticker } from "@/composer/composition/design/Sticker";
import type { StickerElement } from "@/composer/composition/design/StickerElement";
import type { Point } from "@/zirca/math/Point";
import type { ContentTile } from "../leftMenu/ContentTiles";
import { findPageAt } from "../leftMenu/dropTargets";
import {
  contentMenuImports,
  createPseudoCategories,
  OnlineDesignContentMenu,
} from "../leftMenu/OnlineDesignContentMenu";
import { StickersService } from "./StickersService";

@Component({
  selector: "stickers-menu",
  imports: [contentMenuImports],
  templateUrl: "./StickersMenu.html",
  styleUrl: "../leftMenu/leftMenu.css",
})
export class StickersMenu extends OnlineDesignContentMenu<Sticker> {
  private readonly service = inject(StickersService);

  readonly onStickerAdded = output<StickerElement>();

  protected readonly pseudoCategories = createPseudoCategories(
    "app.tenzo.stickers.category.allStickers",
    "app.tenzo.stickers.category.currentlyUsed",
  );

  constructor() {
    super(inject(StickersService));
  }

  /** Centred under a position in the window; without one, at a free place of the target page. */
  addSticker(sticker: Sticker, position?: Point): void {
    const editor = this.editor();
    const page = editor && (position ? findPageAt(editor, position) : editor.getTargetPage());
    if (!editor || !page) return;
    const element = page.addStickerElement(sticker);
    if (position) {
      const bounds = editor.getPageBounds(page, "window");
      element.setPosition(
        position.sub(bounds.getPosition()).scale(page.getWidth() / bounds.getWidth()),
      );
    }
    editor.setSelectedElement(element);
    this.onStickerAdded.emit(element);
  }

  protected createTile(item: Sticker): ContentTile<Sticker> {
    return {
      item,
      id: item.getId(),
      image: `${item.getImageUrl(this.itemPreviewSize)}?nocors`,
      imageClass: item.getAspectRatio() < 1 ? "fillHeight" : "fillWidth",
    };
  }

  protected getAllItems(): Promise<Sticker[]> {
    return this.service.getStickers();
  }

  protected getUsedItems(composition: Composition): Sticker[] {
    return this.service.getCurrentlyUsedStickers(composition);
  }

  protected getCategoryItems(categoryId: string): Promise<Sticker[]> {
    return this.service.getStickersFromCategory(categoryId);
  }
}
