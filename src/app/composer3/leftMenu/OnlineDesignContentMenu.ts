import { computed, Directive, effect, inject, input, signal, untracked } from "@angular/core";
import { toSignal } from "@angular/core/rxjs-interop";
import type { Composition } from "@/composer/composition/Composition";
import type { DesignCategory } from "@/composer/content/DesignCategory";
import { injectHostElement } from "@/vrx-ui/hostElement";
import {
  type DesignContentType,
  OnlineDesignContentService,
} from "../core/OnlineDesignContentService";
import { CategorySelect, type PseudoCategory } from "./CategorySelect";
import { type ContentListing, type ContentTile, ContentTiles, TILE_GAP } from "./ContentTiles";
import type { DesignContentSource } from "./DesignContentSource";
import { type ComposerInput, followEditor, injectIsDesktop } from "./editorState";
import { injectGridSize } from "./gridSize";
import { LeftMenuStyles } from "./LeftMenuStyles";
import { StagedList } from "./StagedList";

export const allItemsCategoryId = "-1";
export const currentlyUsedCategoryId = "-2";

/** What the templates of all content panels use. */
export const contentMenuImports = [CategorySelect, ContentTiles] as const;

export function createPseudoCategories(allKey: string, usedKey: string): PseudoCategory[] {
  return [
    { id: allItemsCategoryId, messageKey: allKey },
    { id: currentlyUsedCategoryId, messageKey: usedKey },
  ];
}

/** A panel of the retailer's content by category, loaded whenever the device is online again. */
@Directive({ hostDirectives: [LeftMenuStyles] })
export abstract class OnlineDesignContentMenu<Item> {
  private readonly host = injectHostElement();
  private loadCount = 0;

  /** Columns that scroll down, in place of one row. */
  readonly vertical = input<boolean | null | undefined>(false);
  readonly composer = input<ComposerInput>();

  private readonly state = followEditor(this.composer);
  protected readonly editor = this.state.editor;
  protected readonly composition = this.state.composition;
  protected readonly isDesktop = injectIsDesktop();
  protected readonly deviceOnline = toSignal(
    inject(OnlineDesignContentService).deviceOnlineStatus$,
  );
  /** In pixels. */
  protected readonly itemPreviewSize = 96;
  /** What takes the place of an empty grid after a failed load. Tiles that are shown already stay. */
  protected readonly failureKey: string | null = "app.tenzo.designContent.failed";
  protected readonly list = new StagedList<ContentTile<Item>>();
  protected readonly categories = signal<readonly DesignCategory[]>([]);
  protected readonly selectedCategoryId = signal(allItemsCategoryId);
  private readonly grid = injectGridSize(TILE_GAP);
  private readonly noticeKey = signal<string | null>(null);
  protected readonly listing = computed<ContentListing<Item>>(() => ({
    isOnline: !!this.deviceOnline(),
    noticeKey: this.noticeKey(),
    tiles: this.list.items(),
    grid: this.grid(),
    orientation: this.vertical() ? "vertical" : "horizontal",
  }));

  constructor(private readonly source: DesignContentSource<DesignContentType>) {
    this.selectedCategoryId.set(source.getLastSelectedCategoryId() ?? allItemsCategoryId);
    effect(() => {
      if (this.deviceOnline()) untracked(() => this.loadContentItems());
    });
  }

  protected abstract getAllItems(): Promise<readonly Item[]>;
  protected abstract getUsedItems(composition: Composition): readonly Item[];
  protected abstract getCategoryItems(categoryId: string): Promise<readonly Item[]>;
  protected abstract createTile(item: Item): ContentTile<Item>;

  /** Of overlapping loads only the last one shows. */
  async loadContentItems(): Promise<void> {
    const load = ++this.loadCount;
    try {
      const [items, categories] = await Promise.all([this.getItems(), this.source.getCategories()]);
      if (load !== this.loadCount) return;
      this.categories.set(categories);
      this.list.show(items.map((item) => this.createTile(item)));
      this.noticeKey.set(items.length > 0 ? null : "app.tenzo.designContent.empty");
    } catch (error) {
      console.error("The design content could not be loaded:", error);
      const isBlank = load === this.loadCount && this.list.items().length === 0;
      if (isBlank) this.noticeKey.set(this.failureKey);
    }
  }

  async onCategoryChange(categoryId: string): Promise<void> {
    this.selectedCategoryId.set(categoryId);
    this.source.setLastSelectedCategoryId(categoryId);
    await this.loadContentItems();
    this.host.querySelector(".contentGrid")?.scrollTo(0, 0);
  }

  private async getItems(): Promise<readonly Item[]> {
    const id = this.selectedCategoryId();
    if (id === allItemsCategoryId) return this.getAllItems();
    if (id !== currentlyUsedCategoryId) return this.getCategoryItems(id);
    const composition = this.composition();
    return composition ? this.getUsedItems(composition) : [];
  }
}
