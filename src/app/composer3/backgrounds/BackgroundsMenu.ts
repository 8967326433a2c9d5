import { NgTemplateOutlet } from "@angular/common";
import {
  Component,
  computed,
  inject,
  input,
  type OnInit,
  output,
  signal,
  viewChild,
} from "@angular/core";
import type { BackgroundImage } from "@/composer/composition/background/BackgroundImage";
import { ColorBackground } from "@/composer/composition/background/ColorBackground";
import { ImageBackground } from "@/composer/composition/background/ImageBackground";
import type { Composition } from "@/composer/composition/Composition";
import type { Page } from "@/composer/composition/Page";
import { View2D } from "@/composer/model/View2D";
import { ComposerModule } from "@/composer/screen/ComposerModule";
import { ButtonComponent } from "@/vrx-ui/button/ButtonComponent";
import { ToggleButtonComponent } from "@/vrx-ui/button/ToggleButtonComponent";
import { colorsEqual } from "@/vrx-ui/color/ColorSelector";
import { ShadeColorSelectorComponent } from "@/vrx-ui/color/ShadeColorSelectorComponent";
import { SvgIconComponent } from "@/vrx-ui/icon/SvgIconComponent";
import { TabComponent } from "@/vrx-ui/tabs/TabComponent";
import { TabGroupComponent } from "@/vrx-ui/tabs/TabGroupComponent";
import type { Point } from "@/zirca/math/Point";
import { AssetUrlPipe } from "../../shared/pipes/AssetUrlPipe";
import { MessagePipe } from "../../shared/pipes/MessagePipe";
import type { ContentTile } from "../leftMenu/ContentTiles";
import { findOverviewItemAt, findPageAt } from "../leftMenu/dropTargets";
import { injectIsPortrait, observe } from "../leftMenu/editorState";
import {
  contentMenuImports,
  createPseudoCategories,
  OnlineDesignContentMenu,
} from "../leftMenu/OnlineDesignContentMenu";
import { scrollToSelected } from "../leftMenu/scrollToSelected";
import { BackgroundsService, type BackgroundTab } from "./BackgroundsService";

/** Colours and images for the pages of the view, or without a view for all pages. The host commits. */
@Component({
  selector: "backgrounds-menu",
  imports: [
    contentMenuImports,
    AssetUrlPipe,
    ButtonComponent,
    ComposerModule,
    MessagePipe,
    NgTemplateOutlet,
    ShadeColorSelectorComponent,
    SvgIconComponent,
    TabComponent,
    TabGroupComponent,
    ToggleButtonComponent,
  ],
  templateUrl: "./BackgroundsMenu.html",
  styleUrl: "../leftMenu/leftMenu.css",
  styles: `
    ui-tab-group { flex: auto; min-height: 0; }
    ui-tab-group.vertical { flex-basis: 0; }
    ui-toggle-button { flex: none; margin-inline: var(--s3); font-size: var(--font-small); }
    .colors { display: flex; justify-content: center; align-items: flex-start; padding: 10px var(--s3); overflow-y: auto; }
    .actionBar > * { flex: 1 1 0; margin: 0; }
    .actionBar span { font-size: var(--font-small); }
  `,
})
export class BackgroundsMenu extends OnlineDesignContentMenu<BackgroundImage> implements OnInit {
  private readonly service = inject(BackgroundsService);
  private readonly clearBackgroundBtn = viewChild<{ update(): void }>("clearBackgroundBtn");

  override readonly vertical = input<boolean | null | undefined>(true);
  readonly designedBackgroundsEnabled = input(false);
  /** The colour's text, or the image's id. */
  readonly onBackgroundSelected = output<string>();
  readonly onAllBackgroundsChanged = output();

  protected readonly pseudoCategories = createPseudoCategories(
    "app.tenzo.backgrounds.category.allBackgrounds",
    "app.tenzo.backgrounds.category.currentlyUsed",
  );
  protected override readonly failureKey = null;
  protected readonly isPortrait = injectIsPortrait();
  protected readonly applyToDoublePage = signal(false);
  protected readonly selectedTabKey = signal(this.service.lastSelectedBackgroundTab ?? "color");

  private readonly view = observe(
    () => [this.editor()?.onSetView],
    () => this.editor()?.getView(),
  );
  protected readonly hasView = computed(() => !!this.view());
  protected readonly isDoublePageProduct = computed(
    () =>
      !!this.composition()
        ?.getPageGroups()
        .some((group) => group.getNumPages() === 2),
  );
  protected readonly hasDoublePages = computed(() => {
    const view = this.view();
    return view instanceof View2D ? view.getPages().length === 2 : this.isDoublePageProduct();
  });

  /** The one that all affected pages have. */
  private readonly sharedBackground = observe(
    () => [
      this.editor()?.onPageSelectionChange,
      this.editor()?.onSetView,
      this.composition()?.onChange,
    ],
    () => {
      const onSpread = this.applyToDoublePage();
      const pages = this.service.getAffectedPages(this.editor(), onSpread);
      const isShared = pages.length > 0 && this.service.pagesHaveSameBackground(pages, onSpread);
      return isShared ? this.service.getBackground(pages[0], onSpread) : null;
    },
  );
  protected readonly selectedColor = computed(() => {
    const background = this.sharedBackground();
    return background instanceof ColorBackground ? background.getColor().toCSS() : "";
  });
  protected readonly selectedImageId = computed(() => {
    const background = this.sharedBackground();
    return background instanceof ImageBackground ? background.getImage().getId() : null;
  });

  constructor() {
    super(inject(BackgroundsService));
    scrollToSelected(() => [this.selectedImageId(), this.list.items()]);
  }

  /** Opens on what the pages have. */
  ngOnInit(): void {
    const ofSpreads = this.service
      .getAffectedPages(this.editor(), false)
      .map((page) => page.getPageGroup().getBackground());
    const hasImage =
      this.selectedImageId() !== null || ofSpreads.every((each) => each instanceof ImageBackground);
    if (hasImage) this.selectTab("designed");
    this.applyToDoublePage.set(ofSpreads.every(Boolean));
  }

  selectBackgroundColor(color: string): void {
    if (colorsEqual(this.selectedColor(), color)) return;
    const background = new ColorBackground(color);
    if (this.service.setBackground(this.editor(), background, this.applyToDoublePage())) {
      this.report(color, !this.hasView());
    }
  }

  /** Words get a colour that shows on the image. Its tile can't be measured, since that is loaded without CORS. */
  protected measure(image: BackgroundImage): void {
    image.loadImage(1).catch(() => {});
  }

  setBackgroundImageOnTap(image: BackgroundImage): void {
    this.setBackgroundImage(
      image,
      this.service.getAffectedPages(this.editor(), this.applyToDoublePage()),
    );
  }

  setBackgroundImage(image: BackgroundImage, pages: Page[]): void {
    const editor = this.editor();
    const onSpread = this.applyToDoublePage();
    if (pages.length === 0 || this.service.isSelectedBackground(editor, image, onSpread, pages))
      return;
    if (this.hasView()) editor?.setSelectedPages(pages);
    if (this.service.setBackground(editor, new ImageBackground(image), onSpread, pages)) {
      this.report(
        image.getId(),
        !this.hasView() && pages.length === this.composition()?.getNumPages(),
      );
    }
  }

  protected dropBackgroundImage(image: BackgroundImage, position: Point): void {
    this.setBackgroundImage(image, this.findPagesAt(position));
  }

  protected selectTab(key: BackgroundTab): void {
    this.selectedTabKey.set(key);
    this.service.lastSelectedBackgroundTab = key;
  }

  protected createTile(item: BackgroundImage): ContentTile<BackgroundImage> {
    return { item, id: item.getId(), image: `${item.getImageUrl(this.itemPreviewSize)}?nocors` };
  }

  protected getAllItems(): Promise<BackgroundImage[]> {
    return this.service.getBackgroundImages();
  }

  protected getUsedItems(composition: Composition): BackgroundImage[] {
    return this.service.getCurrentlyUsedBackgroundImages(composition);
  }

  protected async getCategoryItems(categoryId: string): Promise<BackgroundImage[]> {
    return (await this.service.getCategory(categoryId))?.getBackgrounds() ?? this.getAllItems();
  }

  private findPagesAt(position: Point): Page[] {
    const editor = this.editor();
    if (editor?.getView()) {
      const page = findPageAt(editor, position);
      if (!page) return [];
      return this.applyToDoublePage() ? editor.getViewPages() : [page];
    }
    const item = findOverviewItemAt(this.composition(), position);
    if (!item) return [];
    const pages = item.pageGroup.getPages();
    if (this.applyToDoublePage() || !this.hasDoublePages() || pages.length < 2) return pages;
    return [item.isLeftHalf || pages[0].isCover() ? pages[0] : pages[1]];
  }

  private report(choice: string, coversAllPages: boolean): void {
    this.onBackgroundSelected.emit(choice);
    if (coversAllPages) this.onAllBackgroundsChanged.emit();
    this.clearBackgroundBtn()?.update();
  }
}
