import { Injectable } from "@angular/core";
import type { Background } from "@/composer/composition/background/Background";
import { BackgroundImage } from "@/composer/composition/background/BackgroundImage";
import { ImageBackground } from "@/composer/composition/background/ImageBackground";
import type { Composition } from "@/composer/composition/Composition";
import { Page } from "@/composer/composition/Page";
import type { PageGroup } from "@/composer/composition/PageGroup";
import { keepTextsReadable } from "@/composer/composition/readableTexts";
import type { Editor } from "@/composer/editor/Editor";
import type { ReorderInfo } from "@/vrx-ui/reorder/reorderInfo";
import { unique } from "@/zirca/array";
import { DesignContentType } from "../core/OnlineDesignContentService";
import { DesignContentSource } from "../leftMenu/DesignContentSource";

export type BackgroundTab = "color" | "designed";

/**
 * Decides which pages or spreads get a background. A page's own background is drawn over its spread's; the
 * pages of a cover always share their spread's. Callers commit.
 */
@Injectable({ providedIn: "root" })
export class BackgroundsService extends DesignContentSource<DesignContentType.background> {
  protected readonly contentType = DesignContentType.background;

  lastSelectedBackgroundTab: BackgroundTab | null = null;

  getBackgroundImages(): Promise<BackgroundImage[]> {
    return this.getContent();
  }

  getAffectedPages(editor: Editor | null, applyToDoublePage: boolean): Page[] {
    if (!editor?.getView()) return editor?.getComposition()?.getPages() ?? [];
    const selected = editor.getSelectedPages();
    const target = editor.getTargetPage() ?? editor.getViewPages()[0];
    const pages = selected.length > 0 || !target ? selected : [target];
    return unique(
      applyToDoublePage ? pages.flatMap((page) => page.getPageGroup().getPages()) : pages,
    );
  }

  getBackground(page: Page, applyToDoublePage: boolean): Background | null {
    return (applyToDoublePage || page.isCover() ? page.getPageGroup() : page).getBackground();
  }

  getBackgroundImage(page: Page, applyToDoublePage: boolean): BackgroundImage | null {
    return getImage(this.getBackground(page, applyToDoublePage));
  }

  /** Images are compared by id, other backgrounds by identity. */
  isSelectedBackground(
    editor: Editor | null,
    background: Background | BackgroundImage,
    applyToDoublePage: boolean,
    pages: readonly Page[] = this.getAffectedPages(editor, applyToDoublePage),
  ): boolean {
    if (pages.length === 0 || (editor?.getView() && !editor.getTargetPage())) return false;
    const image = background instanceof BackgroundImage ? background : getImage(background);
    return pages.every((page) =>
      image
        ? this.getBackgroundImage(page, applyToDoublePage)?.getId() === image.getId()
        : this.getBackground(page, applyToDoublePage) === background,
    );
  }

  /** Returns whether anything has changed, as do the two below. */
  setBackground(
    editor: Editor | null,
    background: Background,
    applyToDoublePage: boolean,
    pages?: readonly Page[],
  ): boolean {
    return keepTextsReadable(editor?.getComposition(), () => {
      if (!pages && !editor?.getView()) {
        return this.setBackgroundOnCompositionPages(editor, background, applyToDoublePage);
      }
      const targets = pages ?? this.getAffectedPages(editor, applyToDoublePage);
      return this.setBackgroundOnPages(editor, background, targets, applyToDoublePage);
    });
  }

  setBackgroundOnPages(
    editor: Editor | null,
    background: Background,
    pages: readonly Page[],
    applyToDoublePage: boolean,
  ): boolean {
    const changes = pages.map((page) => {
      if (applyToDoublePage) return setOnSpread(page, background);
      if (this.isSelectedBackground(editor, background, false, [page])) return false;
      if (page.isCover()) return assign(page.getPageGroup(), background);
      handDown(page.getPageGroup());
      return assign(page, background);
    });
    return changes.includes(true);
  }

  setBackgroundOnCompositionPages(
    editor: Editor | null,
    background: Background,
    applyToDoublePage: boolean,
  ): boolean {
    const changes = this.getAffectedPages(editor, applyToDoublePage).map((page) => {
      if (applyToDoublePage || page.isCover()) return setOnSpread(page, background);
      page.getPageGroup().setBackground(null);
      return assign(page, background);
    });
    return changes.includes(true);
  }

  /** Lets pages that leave their spread take its background along. Call it before any of them has left. */
  handlePageRearrange(reorderInfo: ReorderInfo<Page>): void {
    for (const { from, to, item } of reorderInfo) {
      if (from === to) continue;
      const replaced = reorderInfo.find((entry) => entry.from === to)?.item;
      if (replaced?.getPageGroup() !== item.getPageGroup()) handDown(item.getPageGroup());
    }
  }

  pagesHaveSameBackground(pages: readonly Page[], usePageGroup = false): boolean {
    const holders = usePageGroup ? pages.map((page) => page.getPageGroup()) : pages;
    return holders.every((holder) => this.areSameBackgrounds(holder, holders[0]));
  }

  areSameBackgrounds(a: Page | PageGroup, b: Page | PageGroup): boolean {
    const [first, second] = [a, b].map((holder) =>
      holder instanceof Page ? this.getBackground(holder, false) : holder.getBackground(),
    );
    return first ? first.equals(second) : !second;
  }

  getCurrentlyUsedBackgroundImages(composition: Composition): BackgroundImage[] {
    const holders = composition.getPageGroups().flatMap((group) => [group, ...group.getPages()]);
    return unique(holders.flatMap((holder) => getImage(holder.getBackground()) ?? []));
  }
}

function getImage(background: Background | null): BackgroundImage | null {
  return background instanceof ImageBackground ? background.getImage() : null;
}

function assign(holder: Page | PageGroup, background: Background): boolean {
  if (holder.getBackground() === background) return false;
  holder.setBackground(background);
  return true;
}

function setOnSpread(page: Page, background: Background): boolean {
  page.setBackground(null);
  return assign(page.getPageGroup(), background);
}

/** Moves a spread's background to its pages, which go on looking as they did. */
function handDown(group: PageGroup): void {
  const background = group.getBackground();
  if (!background) return;
  for (const page of group.getPages()) {
    if (!page.getBackground()) page.setBackground(background);
  }
  group.setBackground(null);
}
