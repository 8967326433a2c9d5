import { NgTemplateOutlet } from "@angular/common";
import {
  Component,
  computed,
  effect,
  inject,
  input,
  output,
  signal,
  untracked,
} from "@angular/core";
import { takeUntilDestroyed, toSignal } from "@angular/core/rxjs-interop";
import { debounceTime, Subject } from "rxjs";
import type { Page } from "@/composer/composition/Page";
import type { DesignCategory } from "@/composer/content/DesignCategory";
import { View2D } from "@/composer/model/View2D";
import { ButtonComponent } from "@/vrx-ui/button/ButtonComponent";
import { GridComponent } from "@/vrx-ui/grid/GridComponent";
import { SvgIconComponent } from "@/vrx-ui/icon/SvgIconComponent";
import { LazyLoadingContainerDirective } from "@/vrx-ui/lazy/LazyLoadingContainerDirective";
import { TapDirective } from "@/vrx-ui/pointer/TapDirective";
import { TabComponent } from "@/vrx-ui/tabs/TabComponent";
import { TabGroupComponent } from "@/vrx-ui/tabs/TabGroupComponent";
import { waitForFrame } from "@/zirca-ui/waitForFrame";
import { AssetUrlPipe } from "../../shared/pipes/AssetUrlPipe";
import { MessagePipe } from "../../shared/pipes/MessagePipe";
import { OnlineDesignContentService } from "../core/OnlineDesignContentService";
import { ImageLazyLoader } from "../frames/ImageLazyLoader";
import { CategorySelect } from "../leftMenu/CategorySelect";
import { type ComposerInput, followEditor, listen, observe } from "../leftMenu/editorState";
import { injectGridSize } from "../leftMenu/gridSize";
import { LeftMenuStyles } from "../leftMenu/LeftMenuStyles";
import { StagedList } from "../leftMenu/StagedList";
import { scrollToSelected } from "../leftMenu/scrollToSelected";
import { EditorUIService } from "../ui/EditorUIService";
import {
  getFirstPage,
  hasSlots,
  type Layout,
  type LayoutPreview,
  LayoutsService,
  standardCategoryId,
} from "./LayoutsService";
import { ShuffleOrder } from "./ShuffleOrder";

type LayoutMode = "singlePageLayouts" | "doublePageLayouts";

/** In pixels. */
const PREVIEW_RENDER_SIZE = 205;
/** In milliseconds: pictures come and go in bursts. */
const REBUILD_DELAY = 100;

/** What one mode shows. */
class PreviewList {
  readonly previews = new StagedList<LayoutPreview>();
  /** Designed layouts with more slots than the page fills, shown on request. */
  readonly more = signal<readonly LayoutPreview[]>([]);
  readonly aspectRatio = signal(1);
  /** A category is offered for the page's shape, and may still have nothing for its photos and texts. */
  readonly hasNothingFitting = signal(false);
  /** Counts up to outdate the builds that are still waiting for their layouts. */
  revision = 0;

  clear(): void {
    this.revision++;
    this.hasNothingFitting.set(false);
    this.previews.show([]);
    this.more.set([]);
  }
}

/** The layouts that fit the page or spread, each drawn with its pictures. The host commits. */
@Component({
  selector: "layouts-list",
  imports: [
    AssetUrlPipe,
    ButtonComponent,
    CategorySelect,
    GridComponent,
    ImageLazyLoader,
    LazyLoadingContainerDirective,
    MessagePipe,
    NgTemplateOutlet,
    SvgIconComponent,
    TabComponent,
    TabGroupComponent,
    TapDirective,
  ],
  hostDirectives: [LeftMenuStyles],
  templateUrl: "./LayoutsList.html",
  styleUrl: "../leftMenu/leftMenu.css",
  styles: `
    ui-tab-group { flex: auto; min-height: 220px; }
    category-select + ui-tab-group { margin-top: var(--s2); }
    .shuffleBar { flex: none; display: flex; justify-content: center; padding: var(--s2) var(--s3) 0; }
    .shuffleBar button { gap: var(--s2); max-width: 200px; }
    .layout {
      align-self: center;
      padding: 0;
      border: 1px solid var(--ink-soft);
      transition: scale 150ms, box-shadow 150ms;
    }
    .layout:focus-visible { outline-offset: 3px; }
    .uiGridHorizontal .layout { width: var(--layoutPreviewWidth); }
    @media (hover: hover) { .layout:hover { scale: 1.03; } }
    .layout.selected { box-shadow: var(--ring); scale: 1.05; }
    .showMore { flex: none; display: flex; border-top: 2px dashed var(--line); }
    .uiGridHorizontal .showMore { border-top: 0; border-left: 2px dashed var(--line); }
  `,
})
export class LayoutsList {
  protected readonly service = inject(LayoutsService);
  private readonly ui = inject(EditorUIService);
  private readonly deviceOnline = toSignal(inject(OnlineDesignContentService).deviceOnlineStatus$);

  /** Columns that scroll down, in place of one row. */
  readonly vertical = input<boolean | null | undefined>(false);
  readonly composer = input<ComposerInput>();
  /** The id of the layout before the change. */
  readonly onLayoutChange = output<string | null>();

  private readonly state = followEditor(this.composer);
  private readonly editor = this.state.editor;
  private readonly lists = {
    singlePageLayouts: new PreviewList(),
    doublePageLayouts: new PreviewList(),
  };
  private readonly shuffleOrder = new ShuffleOrder<LayoutPreview>();
  private isApplyingLayouts = false;
  private viewRevision = 0;

  protected readonly tabs = [
    { mode: "singlePageLayouts", labelKey: "app.tenzo.layouts.menu.tab.singlePage" },
    { mode: "doublePageLayouts", labelKey: "app.tenzo.layouts.menu.tab.doublePage" },
  ] as const;
  protected readonly pseudoCategories = [
    { id: standardCategoryId, messageKey: "app.tenzo.layouts.category.standard" },
  ];
  protected readonly gridGap = 12;
  protected readonly grid = injectGridSize(this.gridGap);
  protected readonly doublePageNumberOfColumns = computed(() => Math.ceil(this.grid().columns / 2));
  protected readonly categories = signal<readonly DesignCategory[]>([]);
  protected readonly layoutMode = signal<LayoutMode>("singlePageLayouts");
  protected readonly showBothTabs = signal(false);
  protected readonly currentList = computed(() => this.lists[this.layoutMode()]);
  protected readonly isShuffleAvailable = computed(
    () => this.currentList().previews.items().length > 1,
  );
  protected readonly selectedLayoutId = observe(
    () => [
      this.state.composition()?.onSelectedLayoutChange,
      this.editor()?.onPageSelectionChange,
      this.editor()?.onSetView,
    ],
    () => this.service.getSharedLayoutId(this.getTargetPages()),
  );

  constructor() {
    const { editor, composition } = this.state;
    const { singlePageLayouts } = this.lists;
    const pictureChanges = new Subject<void>();
    pictureChanges
      .pipe(debounceTime(REBUILD_DELAY), takeUntilDestroyed())
      .subscribe(() => this.resetAndUpdateList());

    effect(() => {
      void [composition(), this.deviceOnline()];
      untracked(() => this.handleSetView());
    });
    listen(
      () => [editor()?.onSetView],
      () => this.handleSetView(),
    );
    listen(
      () => [editor()?.onLayoutMirror],
      () => this.updatePreviewForCurrentLayout(),
    );
    listen(
      () => [composition()?.onPicturesChange],
      () => pictureChanges.next(),
    );
    listen(
      () => [composition()?.onSelectedLayoutChange],
      () => this.isDoublePageLayoutMode() && singlePageLayouts.clear(),
    );
    listen(
      () => [editor()?.onPageSelectionChange],
      () => {
        if (this.isApplyingLayouts) return;
        singlePageLayouts.clear();
        if (!this.isDoublePageLayoutMode()) this.createLayoutPreviews();
      },
    );
    scrollToSelected(() => [this.selectedLayoutId(), this.currentList().previews.items()]);
  }

  isDoublePageLayoutMode(): boolean {
    return this.layoutMode() === "doublePageLayouts";
  }

  getTargetPages(): Page[] {
    const editor = this.editor();
    if (!editor?.getView()) {
      return this.service.putTypicalFirst(this.state.composition()?.getPages() ?? []);
    }
    if (this.isDoublePageLayoutMode()) return [...editor.getTargetPages()];
    const page = editor.getTargetPage();
    return page ? [page] : [];
  }

  applyLayout(preview: LayoutPreview, wasShuffled = false): void {
    const previousId = this.selectedLayoutId();
    const targets = this.getTargetPages();
    const pages = this.editor()?.getView()
      ? targets
      : this.service.getFittingPages(targets, preview);
    let hasChanged: boolean;
    this.isApplyingLayouts = true;
    try {
      hasChanged = this.service.applyLayout(pages, preview);
    } finally {
      this.isApplyingLayouts = false;
    }
    if (hasChanged) this.onLayoutChange.emit(previousId);
    if (!wasShuffled) this.refreshShuffledLayouts(preview.layoutId);
  }

  applyShuffledLayout(): void {
    const previews = this.currentList().previews.items();
    if (!this.shuffleOrder.isEmpty) {
      const selectedId = this.selectedLayoutId();
      const preview = this.shuffleOrder.take(previews, selectedId);
      if (preview && preview.layoutId !== selectedId) this.applyLayout(preview, true);
    } else if (previews.length > 0) {
      this.applyLayout(previews[Math.floor(Math.random() * previews.length)]);
    }
  }

  onCategoryChange(categoryId: string): void {
    this.service.setSelectedCategoryId(categoryId);
    this.updateCurrentLayoutMode();
  }

  showMorePreviews(): void {
    const { previews, more } = this.currentList();
    previews.append(more(), () => this.refreshShuffledLayouts());
    // At once: a second tap would add them again.
    more.set([]);
  }

  protected setLayoutMode(mode: LayoutMode): void {
    this.layoutMode.set(mode);
    this.shuffleOrder.clear();
    if (this.currentList().previews.items().length === 0) this.createLayoutPreviews();
  }

  protected listOf(mode: LayoutMode): PreviewList {
    return this.lists[mode];
  }

  /** In the row of a phone's panel. */
  protected getPreviewWidth(mode: LayoutMode): number {
    return this.ui.expandedSidebarLastWidth / (mode === "doublePageLayouts" ? 1 : 2);
  }

  private async handleSetView(): Promise<void> {
    const revision = ++this.viewRevision;
    this.reset();
    const categories = await this.loadCategories();
    if (revision !== this.viewRevision) return;
    this.categories.set(categories);
    const selectedId = this.service.getSelectedCategoryId();
    if (!categories.some((category) => category.getId() === selectedId)) {
      this.service.setSelectedCategoryId(standardCategoryId);
    }
    this.updateCurrentLayoutMode();
  }

  /** The standard layouts serve also when the designed ones can't be had. */
  private async loadCategories(): Promise<DesignCategory[]> {
    const [page] = this.getTargetPages();
    try {
      return page ? await this.service.getDesignedLayoutCategories(page) : [];
    } catch (error) {
      console.error("The designed layouts could not be loaded:", error);
      return [];
    }
  }

  private updateCurrentLayoutMode(): void {
    const isStandard = this.service.getSelectedCategoryId() === standardCategoryId;
    this.showBothTabs.set(
      isStandard ? this.hasDoublePageLayouts() : this.hasDoublePageDesignedLayouts(),
    );
    const pages = this.editor()?.getViewPages() ?? [];
    const isApplied =
      pages.length > 0 && pages.every((page) => page.getLayoutGroup()?.isMultipage());
    this.reset();
    this.setLayoutMode(
      this.showBothTabs() && isApplied ? "doublePageLayouts" : "singlePageLayouts",
    );
  }

  private hasDoublePageLayouts(): boolean {
    const offersOne = (page: Page) => page.getLayoutGroups().some((group) => group.isMultipage());
    const spreads = this.editor()?.getViewPageGroups() ?? [];
    return (
      !!this.state.composition()?.isMerged() &&
      spreads.some((spread) => spread.getNumPages() === 2 && spread.getPages().every(offersOne))
    );
  }

  private hasDoublePageDesignedLayouts(): boolean {
    const [page] = this.getTargetPages();
    return this.categories()
      .flatMap((category) => (page ? this.service.getMatchingGroups(category, page) : []))
      .flatMap((group) => group.getLayouts())
      .some((layout) => hasSlots(layout) && layout.isMultipage());
  }

  private refreshShuffledLayouts(selectedId = this.selectedLayoutId()): void {
    this.shuffleOrder.refresh(this.currentList().previews.items(), selectedId);
  }

  private reset(): void {
    for (const list of Object.values(this.lists)) list.clear();
  }

  private resetAndUpdateList(): void {
    this.reset();
    this.createLayoutPreviews();
  }

  private getPreviewSource(): Page | View2D | undefined {
    if (!this.isDoublePageLayoutMode()) return this.getTargetPages()[0];
    const view = this.editor()?.getView();
    return view instanceof View2D ? view : undefined;
  }

  private async createLayoutPreviews(): Promise<void> {
    const list = this.currentList();
    const revision = ++list.revision;
    // One change of the design may ask several times, and a phone's panel must show before the layouts are rated.
    await waitForFrame();
    const source = this.getPreviewSource();
    const page = source && getFirstPage(source);
    if (!source || !page || revision !== list.revision || list !== this.currentList()) return;

    const multipage = this.isDoublePageLayoutMode();
    const keepContents = !!this.editor()?.getView();
    const toPreviews = (layouts: readonly Layout[]) =>
      this.service.getLayoutPreviews(
        layouts.filter((layout) => layout.isMultipage() === multipage),
        source,
        PREVIEW_RENDER_SIZE,
        keepContents,
      );
    const isStandard = this.service.getSelectedCategoryId() === standardCategoryId;
    const suitable = toPreviews(await this.service.getSuitableLayouts(page));
    const more = isStandard
      ? []
      : toPreviews(await this.service.getDesignedLayoutsWithMoreElements(page));
    if (revision !== list.revision) return;

    this.shuffleOrder.clear();
    list.aspectRatio.set(source.getWidth() / source.getHeight());
    list.hasNothingFitting.set(!isStandard && suitable.length === 0 && more.length === 0);
    list.previews.show(suitable.length > 0 ? suitable : more, () => {
      if (suitable.length > 0) list.more.set(more);
      this.refreshShuffledLayouts();
    });
  }

  private updatePreviewForCurrentLayout(): void {
    const source = this.getPreviewSource();
    const preview =
      source && this.service.getLayoutPreviewForCurrentLayout(source, PREVIEW_RENDER_SIZE);
    const { previews } = this.currentList();
    const old = previews.items().find(({ layoutId }) => layoutId === preview?.layoutId);
    if (preview && old) previews.replace(old, preview);
  }
}
