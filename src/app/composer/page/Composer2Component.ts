import { type Injector, NgZone, runInInjectionContext } from "@angular/core";
import { CartItemService } from "../../cart/CartItemService";
import { workflowTag } from "../../cart/cartItemWorkflow/Hooks";
import { ProjectService } from "../../project/ProjectService";
import { ClosablePanelService } from "../../services/ClosablePanelService";
import { QuitAppService } from "../../services/device/QuitAppService";
import { DialogService } from "../../services/dialog/DialogService";
import { ShortcutService } from "../../services/keyboard/ShortcutService";
import { LoaderService } from "../../services/LoaderService";
import { HistoryService } from "../../services/routing/HistoryService";
import { ScreenLockOrientation, WorkflowService } from "../../services/routing/WorkflowService";
import { editorDialog } from "../../shared/dialogs/editorDialog";
import { component, inject, input } from "../../utils/bridge/marks";
import type { VistrelXApp } from "../../vrx/VistrelXApp";
import { ComposerService } from "../ComposerService";
import type { FullscreenService } from "../fullscreen/FullscreenService";
import { getNaviUrl, registerBars } from "../navi/bars";
import { OrderSequence } from "../OrderSequence";
import type { DesignOrigin } from "../openInEditor";
import type { ImageSelectionService } from "../pictures/ImageSelectionService";
import { PAGE_COUNT } from "../shared/editor/pageCount";
import { openViewSorter } from "../views/ViewSorterDialog";
import { EditorOrder } from "./EditorOrder";
import { fixToWindowHeight } from "./fixToWindowHeight";
import { LeaveDecision } from "./LeaveDecision";
import { SaveReminder } from "./SaveReminder";
import { SideTabs } from "./SideTabs";
import { createShortcuts } from "./shortcuts";

type Editor = qem.composer.Editor;
type Item = qem.cart.CompositionCartItem;
type Composition = qem.composition.Composition;

/** Milliseconds in which the loader appears, before the pages are laid out anew. */
const LOADER_TIME = 10;

/** The older editor's screen: it places the editor among its bars and panels, and ties it to the application. */
@component({ controllerAs: "composer", templateUrl: "composer.ng.html" })
@inject(
  "$scope",
  "$element",
  "$templateCache",
  "$$angularInjector",
  "vrxApp",
  "ImageSelectionService",
  "FullscreenService",
)
export class Composer2Component {
  readonly isPhone: boolean;
  readonly isDesktop: boolean;
  readonly tabs: SideTabs;
  readonly order: OrderSequence;
  editor: Editor | null = null;
  /** Stays set once a design of several pages was shown. */
  multiPageProduct = false;
  isProductCalendar = false;
  viewCaption = "";
  /** The button that the picture list makes its own. */
  addSelected?: HTMLElement;

  private readonly zone: NgZone;
  private readonly composer: ComposerService;
  private readonly dialogs: DialogService;
  private readonly workflow: WorkflowService;
  private readonly leaving: LeaveDecision;
  private readonly reminder: SaveReminder;
  private item?: Item;
  private composition: Composition | null = null;

  constructor(
    private readonly scope: angular.IScope,
    private readonly element: JQuery,
    templates: angular.ITemplateCacheService,
    private readonly injector: Injector,
    private readonly vrxApp: VistrelXApp,
    private readonly imageSelection: ImageSelectionService,
    private readonly fullscreen: FullscreenService,
  ) {
    this.isPhone = vrxApp.device === "phone";
    this.isDesktop = vrxApp.device === "desktop";
    this.zone = injector.get(NgZone);
    this.composer = injector.get(ComposerService);
    this.dialogs = injector.get(DialogService);
    this.workflow = injector.get(WorkflowService);
    this.tabs = new SideTabs(this.isPhone, imageSelection, injector.get(ClosablePanelService), () =>
      this.refresh(),
    );
    this.order = this.create(
      () => new OrderSequence(new EditorOrder((item) => this.showItem(item))),
    );
    this.leaving = this.create(() => new LeaveDecision());
    this.reminder = this.create(() => new SaveReminder());
    registerBars(templates);
    this.composer.editorListeners.add(this.setEditor, this, scope);
    this.composer.showAllProblemsListeners.add(this.turnToProblem, this, scope);
  }

  /** The screen before, where it has begun the design. */
  @input() origin?: DesignOrigin;

  get cartItem(): Item | undefined {
    return this.item;
  }

  @input()
  set cartItem(item: Item | undefined) {
    if (!item || item === this.item) return;
    if (!this.item && this.origin === "themeWizard") this.welcomeFromThemeWizard(item);
    this.releaseItem();
    this.item = item;
    item.onChanged().add(this.refresh, this);
    // An option such as the paper leaves the composition as it is.
    item.on("optionsChanged", this.markChanged, this);
    this.injector.get(ProjectService).setCurrentProject(item.getStorageProject());
  }

  $onInit(): void {
    const { composer, injector, scope } = this;
    if (this.isPhone) this.takeOverPhone();
    composer.setProductChanged(
      this.origin === "photobookWizard" || this.origin === "gridPageLayoutEditor",
    );
    if (this.vrxApp.BrowserName === "Mobile Safari") scope.$on("$destroy", fixToWindowHeight());

    const shortcuts = injector.get(ShortcutService);
    for (const each of this.create(() => createShortcuts(this))) shortcuts.addShortcut(each);

    injector.get(QuitAppService).setQuitAppListener(this.leaving.quitApp, this.leaving, scope);
  }

  $postLink(): void {
    this.addSelected = this.element.find(".add-selected")[0];
  }

  $onDestroy(): void {
    const { injector, workflow } = this;
    this.tabs.close();
    this.editor?.onSetComposition().remove(this.handleSetComposition, this);
    this.watch(null);
    this.releaseItem();
    this.reminder.destroy();
    // Also ends the browser's warning, and keeps the next screen from asking about changes that are gone.
    this.composer.setProductChanged(false);
    injector.get(CartItemService).removeCartItem();
    injector.get(ShortcutService).removeShortcuts(this);
    if (this.imageSelection.getCurrentPictureConsumer() === this.editor) {
      this.imageSelection.setCurrentPictureConsumer(null);
    }
    workflow.setupDefaultScreenLock();
    this.fullscreen.exitFullscreen();
    workflow.setNaviData({ templateUrl: "", scope: {} });
  }

  back(): void {
    this.injector.get(HistoryService).back();
  }

  openBleedInfoDialog(): void {
    this.dialogs.open(editorDialog("bleed-info-dialog"));
  }

  readonly openViewSorter = (): void => {
    openViewSorter(this.dialogs);
  };

  readonly openPageCountPopup = async (): Promise<void> => {
    const { item, editor } = this;
    const count = await this.dialogs.openWithPromiseEx<string | undefined>({
      template: `<page-count-popup [cart-item]="cartItem" (on-close)="closeThisDialog($event)"></page-count-popup>`,
      plain: true,
      center: true,
      ariaLabelledById: "page-count-popup-title",
      showClose: false,
      closeByDocument: false,
      scope: { cartItem: item },
    });
    if (!count || !item || !editor) return;
    const loader = this.injector.get(LoaderService);
    loader.showLoader();
    try {
      await new Promise((resolve) => setTimeout(resolve, LOADER_TIME));
      const copy = item.clone();
      copy.setOptionValue(PAGE_COUNT, count);
      editor.changeOptions(copy.getOptions());
      await editor.whenIdle();
    } finally {
      loader.hideLoader();
    }
  };

  private create<T>(construct: () => T): T {
    return runInInjectionContext(this.injector, construct);
  }

  /** Also from outside the zone, where the editor lives. */
  private refresh(): void {
    this.zone.run(() => this.scope.$applyAsync());
  }

  private releaseItem(): void {
    this.item?.onChanged().remove(this.refresh, this);
    this.item?.off("optionsChanged", this.markChanged, this);
  }

  private takeOverPhone(): void {
    if (this.vrxApp.platform === "lumora") {
      this.fullscreen.openRequestFullscreenDialog().catch(() => this.back());
    }
    this.workflow.lockScreen(ScreenLockOrientation.Landscape);
  }

  private welcomeFromThemeWizard(item: Item): void {
    const isTagged = (name: string) => item.getProduct().hasTag(workflowTag(name));
    // With its first layout a design only lacks photos.
    if (isTagged("applyfirstlayout")) return;
    this.tabs.currentTab = "layouts";
    if (isTagged("locktheme")) return;
    this.dialogs.open(editorDialog("apply-layout-info"));
    // On a phone too: until a layout is chosen, the design shows nothing of its theme.
    this.tabs.tabsVisible = true;
  }

  /** At once, not by the binding: the order goes on with the editor's item. */
  private showItem(item: Item): void {
    this.cartItem = item;
    this.zone.runOutsideAngular(() => this.editor?.setCartItem(item));
  }

  private setEditor(editor: Editor): void {
    this.editor = editor;
    this.imageSelection.setCurrentPictureConsumer(editor);
    editor.onSetComposition().add(this.handleSetComposition, this);
    editor.onViewChanged().add(this.showCaption, this);
    editor
      .onShowOptions()
      .add((item) => this.zone.run(() => this.composer.openProductOptionsDialog(item)));
    this.zone.runOutsideAngular(() => {
      this.tabs.setEditor(editor);
      this.bindBleedInfo(editor);
      this.createWidget("editorZoom", qem.composer.ViewerZoomSlider)?.setViewer(editor);
    });
    this.handleSetComposition(editor.getComposition());
    this.showCaption(editor.getView());
  }

  private turnToProblem(): void {
    const problems = this.editor?.getProblems() ?? [];
    // Only an error keeps the design from being ordered.
    const problem = problems.find((each) => each.isError()) ?? problems[0];
    if (problem) this.editor?.focusProblem(problem);
  }

  private createWidget<Widget extends nuvel.ui.Component>(
    id: string,
    type: new (element: HTMLElement) => Widget,
  ): Widget | null {
    const [element] = this.element.find(`#${id}`);
    if (!element) return null;
    const widget = new type(element);
    this.scope.$on("$destroy", () => widget.isDestroyed() || widget.destroy());
    return widget;
  }

  private bindBleedInfo(editor: Editor): void {
    const info = this.createWidget("bleedInfo", qem.composer.BleedInfo)!;
    const mark = () => editor.toggleClass("has-bleed", info.isVisible());
    info.onShow().add(mark);
    info.onHide().add(mark);
    info.setEditor(editor);
  }

  private showCaption(view: qem.composition.View | null): void {
    if (!view) return;
    this.viewCaption = view.getCaption();
    this.refresh();
  }

  private handleSetComposition(composition: Composition | null): void {
    // Other options or pages make another composition, which itself has nothing to report.
    if (this.composition && composition) this.markChanged();
    this.watch(composition);
    if (!composition) return;
    this.multiPageProduct ||= composition.getPageCount() > 1;
    this.isProductCalendar = composition.isCalendar();
    this.zone.run(() => this.showBar(composition));
    this.refresh();
  }

  private watch(composition: Composition | null): void {
    this.composition?.onChanged().remove(this.markChanged, this);
    this.composition = composition;
    composition?.onChanged().add(this.markChanged, this);
  }

  private markChanged(): void {
    this.zone.run(() => this.composer.setProductChanged(true));
  }

  private showBar(composition: Composition): void {
    const { vrxApp, editor } = this;
    const page = this;
    this.workflow.setNaviData({
      templateUrl: getNaviUrl(composition, vrxApp),
      // The bar stays when the upselling brings another item, so it reads the page's.
      scope: {
        vrxApp,
        actionProvider: editor,
        get cartItem() {
          return page.item;
        },
        get hasPageCount() {
          return (page.item?.getProduct().getOption(PAGE_COUNT)?.getValues().length ?? 0) > 1;
        },
        get isCustomLayoutAllowed() {
          return editor?.isCustomLayoutAllowed();
        },
        isLayoutExportAllowed: editor?.isLayoutExportActive(),
        openViewSorter: this.openViewSorter,
        openPageCountPopup: this.openPageCountPopup,
        helpIconUrl: vrxApp.getBrandingValue(["editor", "helpUri"], ""),
        noRibbonsOnTouch: vrxApp.getBrandingValue(["featureToggles", "noRibbonsOnTouch"], true),
        projectStorageDisabled: this.composer.projectStorageDisabled,
      },
    });
  }
}
