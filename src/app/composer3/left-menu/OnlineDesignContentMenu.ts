import { computed, Directive, effect, inject, input, signal, untracked } from "@angular/core";
import { toSignal } from "@angular/core/rxjs-interop";
import type { Composition } from "@/composer/composition/Composition";
import type { DesignCategory } from "@/composer/content/DesignCategory";
import { GridComponent } from "@/vrx-ui/grid/GridComponent";
import { injectHostElement } from "@/vrx-ui/hostElement";
import { LazyLoadingContainerDirective } from "@/vrx-ui/lazy/LazyLoadingContainerDirective";
import { LazyLoadingImgDirective } from "@/vrx-ui/lazy/LazyLoadingImgDirective";
import { TapDirective } from "@/vrx-ui/pointer/TapDirective";
import { OfflineNotification } from "../../shared/online/OfflineNotification";
import { MessagePipe } from "../../shared/pipes/MessagePipe";
import {
  type DesignContentType,
  OnlineDesignContentService,
} from "../core/OnlineDesignContentService";
import { CategorySelect, type PseudoCategory } from "./CategorySelect";
import type { DesignContentSource } from "./DesignContentSource";
import { DraggableTile } from "./DraggableTile";
import { type ComposerInput, followEditor, injectIsDesktop } from "./editorState";
import { injectGridSize } from "./gridSize";
import { LeftMenuStyles } from "./LeftMenuStyles";
import { StagedList } from "./StagedList";

export const allItemsCategoryId = "-1";
export const currentlyUsedCategoryId = "-2";

/** What the templates of all content panels use. */
export const contentMenuImports = [
  CategorySelect,
  DraggableTile,
  GridComponent,
  LazyLoadingContainerDirective,
  LazyLoadingImgDirective,
  MessagePipe,
  OfflineNotification,
  TapDirective,
] as const;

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
  protected readonly orientation = computed(() => (this.vertical() ? "vertical" : "horizontal"));
  /** In pixels. */
  protected readonly itemPreviewSize = 96;
  protected readonly gridGap = 12;
  protected readonly grid = injectGridSize(this.gridGap);
  protected readonly list = new StagedList<Item>();
  protected readonly categories = signal<readonly DesignCategory[]>([]);
  protected readonly selectedCategoryId = signal(allItemsCategoryId);
  /** The message that tells why there are no tiles. */
  protected readonly noticeKey = signal<string | null>(null);

  constructor(private readonly source: DesignContentSource<DesignContentType>) {
    this.selectedCategoryId.set(source.getLastSelectedCategoryId() ?? allItemsCategoryId);
    effect(() => {
      if (this.deviceOnline()) untracked(() => this.loadContentItems());
    });
  }

  protected abstract getAllItems(): Promise<readonly Item[]>;
  protected abstract getUsedItems(composition: Composition): readonly Item[];
  protected abstract getCategoryItems(categoryId: string): Promise<readonly Item[]>;

  /** Of overlapping loads only the last one shows. */
  async loadContentItems(): Promise<void> {
    const load = ++this.loadCount;
    try {
      const [items, categories] = await Promise.all([this.getItems(), this.source.getCategories()]);
      if (load !== this.loadCount) return;
      this.categories.set(categories);
      this.list.show(items);
      this.noticeKey.set(items.length > 0 ? null : "app.tenzo.designContent.empty");
    } catch (error) {
      console.error("The design content could not be loaded:", error);
      if (load === this.loadCount) this.noticeKey.set("app.tenzo.designContent.failed");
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
