import {
  type AfterViewInit,
  Directive,
  inject,
  isDevMode,
  NgZone,
  type OnDestroy,
  type OnInit,
  type QueryList,
  ViewChild,
  ViewChildren,
} from "@angular/core";
import { toSignal } from "@angular/core/rxjs-interop";
import type { ActivatedRoute } from "@angular/router";
import {
  BehaviorSubject,
  combineLatest,
  debounceTime,
  distinctUntilChanged,
  map,
  merge,
  type Observable,
  Subject,
  skip,
  switchMap,
  take,
  takeUntil,
} from "rxjs";
import type { Composition } from "@/composer/composition/Composition";
import { StickerElement } from "@/composer/composition/design/StickerElement";
import { type Page, PageRestriction } from "@/composer/composition/Page";
import type { PageElement } from "@/composer/composition/PageElement";
import { PictureElement } from "@/composer/composition/PictureElement";
import { TextElement } from "@/composer/composition/TextElement";
import type { ValidationCheck, Validator } from "@/composer/composition/Validator";
import type { Editor } from "@/composer/editor/Editor";
import type { View } from "@/composer/model/View";
import { View2D } from "@/composer/model/View2D";
import type { CompositionCartItem } from "@/composer/project/CompositionCartItem";
import type { Project } from "@/composer/project/Project";
import type { ComposerConfig } from "@/composer/rendering/ComposerConfig";
import type { WarningIconNode } from "@/composer/rendering/page/WarningIconNode";
import { ComposerComponent } from "@/composer/screen/ComposerComponent";
import type { ScenePointerEvent } from "@/duvane/scene/events";
import type { EditablePicture } from "@/picture/EditablePicture";
import type { Picture } from "@/picture/Picture";
import type { PopoverComponent } from "@/vrx-ui/overlay/PopoverComponent";
import { BottomSheetComponent } from "@/vrx-ui/sheet/BottomSheetComponent";
import { sleep } from "@/zirca/async";
import { TransformType } from "@/zirca/math/AffineTransform";
import type { Signal, Subscription } from "@/zirca/Signal";
import type { TransactionManager } from "@/zirca/undo/TransactionManager";
import { waitForFrame } from "@/zirca-ui/waitForFrame";
import { isNewerProduct } from "../../catalogue/isNewerProduct";
import { deviceFontSize } from "../../services/branding/style";
import type { KeyHandler } from "../../services/keyboard/KeyInterceptorService";
import { ScreenLockOrientation } from "../../services/routing/WorkflowService";
import { isPriceInfoShown } from "../../shared/price/listPrice";
import { BaseServices } from "../services/BaseServices";
import { Composer3EditorUI } from "../ui/Composer3EditorUI";
import type { PanelComponentDescriptor, PanelComponentIdentifier } from "../ui/panelComponents";
import { DesignOrder } from "./DesignOrder";
import {
  createBleedButtonClass,
  getElementWarningMessage,
  getQualityIndicatorMessage,
  openAtWarningIcon,
} from "./elementWarnings";
import { acceptsAll, type OrderQuestion, SINGLE_PAGE_CHECKS } from "./orderQuestions";
import { PanelSession } from "./PanelSession";
import { SnapStruggleHint } from "./SnapStruggleHint";
import { tellCanvasNews } from "./tellCanvasNews";

const PICTURE_PANELS: readonly PanelComponentIdentifier[] = [
  "imageFilters",
  "croppingEditor",
  "adjustmentFilters",
  "pictureOperations",
  "pictureEditorsDesktop",
];
const TEXT_PANELS: readonly PanelComponentIdentifier[] = [
  "textEditorDesktop",
  "textEditorEditText",
  "textEditorTextStyle",
  "textEditorTextColor",
];

/** Milliseconds that a save gets to finish before the application quits. */
const QUIT_DELAY = 1000;

const onlyOne = <T>(items: readonly T[]): T | null => (items.length === 1 ? items[0] : null);

/**
 * What every newer editor's screen is made from. It binds the cart item to the canvas in the screen's template,
 * turns the canvas's signals into streams, and knows what to ask before an order and how to leave.
 */
@Directive()
export abstract class BaseComposer3Editor implements KeyHandler, OnInit, AfterViewInit, OnDestroy {
  /** Another design's URL opens another editor. */
  static readonly rebuildOnNavigation = true;

  readonly services = inject(BaseServices);

  /** The browser's warning when the web edition's page is left. */
  abstract readonly confirmLeaveMessage: string;
  /** Without it only the active cart item is edited. */
  protected readonly activatedRoute?: ActivatedRoute;

  @ViewChild(Composer3EditorUI, { static: true }) composer3Ui!: Composer3EditorUI;
  @ViewChild(ComposerComponent, { static: true }) composer!: ComposerComponent;
  @ViewChild("pageElementWarningPopover") pageElementWarningPopover?: PopoverComponent;
  @ViewChild("pictureControlsSheet") pictureControlsSheet?: BottomSheetComponent;
  @ViewChild("textControlsSheet") textControlsSheet?: BottomSheetComponent;
  @ViewChild("stickerControlsSheet") stickerControlsSheet?: BottomSheetComponent;
  @ViewChildren(BottomSheetComponent) bottomSheets?: QueryList<BottomSheetComponent>;

  composerEditor: Editor | null = null;
  composerConfig: ComposerConfig | null = null;
  transactionManager: TransactionManager | null = null;

  readonly cartItem$ = new BehaviorSubject<CompositionCartItem | null>(null);
  readonly project$ = new BehaviorSubject<Project | null>(null);
  /** Pixels per millimetre. */
  readonly printResolution$ = new BehaviorSubject(0);
  readonly isMobilePanelOpen$ = new BehaviorSubject(false);
  /**
   * For templates. The screen makes room for a panel, and takes it back, a frame after the panel has begun to
   * slide: fitting the canvas anew takes as long as the rest of the press.
   */
  readonly isMobilePanelOpen = toSignal(
    this.isMobilePanelOpen$.pipe(
      distinctUntilChanged(),
      switchMap((isOpen) => waitForFrame().then(() => isOpen)),
    ),
    { initialValue: false },
  );

  readonly onStartOrder$ = new Subject<void>();
  readonly onCompositionChange$ = new Subject<Composition>();
  readonly onComposerConfigInitialize$ = new Subject<void>();
  readonly onCartItemOptionChange$ = new Subject<CompositionCartItem>();
  /** After the item's project is loaded. */
  readonly onCartItemSet$ = new Subject<CompositionCartItem>();
  readonly onElementSelectionChange$ = new Subject<Editor>();
  readonly onPageSelectionChange$ = new Subject<Editor>();
  readonly onPictureElementTap$ = new Subject<PictureElement>();
  readonly onPicturesChange$ = new Subject<Editor>();
  readonly onSelectedPagesChange$ = new Subject<readonly Page[]>();
  readonly onElementWarningTap$ = new Subject<ScenePointerEvent>();
  readonly onSetView$ = new Subject<View | null>();
  readonly onTextElementTap$ = new Subject<TextElement>();
  readonly onStickerElementTap$ = new Subject<StickerElement>();
  readonly onSelectedPictureChange$ = new Subject<EditablePicture | null>();
  readonly onProductOptionChange$ = new Subject<unknown>();
  readonly onCoverContentRemoved$ = new Subject<CompositionCartItem>();
  readonly onTransactionManagerChange$ = new Subject<TransactionManager>();
  readonly onDestroy$ = new Subject<void>();

  // What the templates offer
  commitOnProductOptionChange = true;
  framesEnabled = this.services.onlineDesignContentService.framesEnabled;
  stickersEnabled = this.services.onlineDesignContentService.stickersEnabled;
  designedBackgroundsEnabled = this.services.onlineDesignContentService.designedBackgroundsEnabled;
  /** A picture editor that is shown outside the panels. */
  pictureOperations = "";
  textEditorFocus = false;

  // What the canvas shows
  /** Until then nothing is ordered: on a slow phone, a second press on the wizard's button lands on the editor's. */
  isSeen = false;
  viewHasPictureElements = false;
  hasPages = false;
  /** What the first page is offered stands for all. */
  pageHasLayouts = false;
  canAddStickers = false;
  hasBleed = false;
  bleedInfoButtonClass: string | null = null;
  composerPreviewMode = false;
  singleSelectedPictureElement: PictureElement | null = null;
  singleSelectedEditablePicture: EditablePicture | null = null;
  singleSelectedTextElement: TextElement | null = null;
  pageElementWarningMessages: readonly string[] = [];
  readonly pageElementWarningPopoverFontSize = deviceFontSize(
    this.services.brandingService,
    "medium",
  );

  /** The checks that the last order was stopped by. */
  orderWarningChecks: readonly ValidationCheck[] | null = null;
  /** Whether better options are offered before an order. */
  readonly hasOffers: boolean = true;
  /** The design is in the cart as it is, so nothing is lost by leaving. */
  addedToCart = false;
  /** What takes a moment to reach the design. Leaving waits for it. */
  protected pendingEdit: Promise<unknown> = Promise.resolve();

  isDestroyed = false;
  private readonly editorZone = inject(NgZone);
  /** It hides the tools, so that to the user it is a layer. */
  private readonly preview: nuvel.ui.Layer = {
    sparesFields: true,
    end: (by) => (by === "back" || by === "escape" ? this.endPreview() : "passes"),
  };
  private composerEditModeZoomLevel = 1;
  private showsOrderWarnings = false;
  private readonly order = new DesignOrder(this);
  private bleedRequest = 0;
  private session: PanelSession | null = null;
  /** The text that was added last, and its undo step, until its first panel closes. */
  private newText: { readonly element: TextElement; readonly step: unknown } | null = null;
  private cartItemSubscriptions: Subscription[] = [];
  private composerSubscriptions: Subscription[] = [];
  protected readonly isPriceShown = isPriceInfoShown(this.services.vrxApp);
  private readonly snapHint = new SnapStruggleHint(this.services.uiToaster, this.services.vrxApp);

  constructor() {
    if (isDevMode()) Object.assign(window, { workflowEditor: this });
    // Open panels, with priority 2, see a key first.
    this.services.keyInterceptor.register(this, 1);
  }

  /** Subscribes to the base's streams. */
  protected abstract connectEvents(): void;
  /** Shows what needs no canvas, before that is set up. */
  protected async showDesign(): Promise<void> {}
  /** Called once the canvas shows the project. */
  protected abstract onInit(): void;
  protected onDestroy(): void {}

  // Life

  ngOnInit(): void {
    const { composer3Service, loaderService, workflowService, quitAppService } = this.services;
    this.listen(this.onStartOrder$, () => this.startOrder());
    this.connectEvents();
    // An option, an undo step or an edited offer may bring another design, with other layouts.
    this.listen(composer3Service.composition.pipe(distinctUntilChanged()), (composition) =>
      this.updatePageHasLayouts(composition),
    );
    loaderService.showC3Loader();
    workflowService.lockScreen(ScreenLockOrientation.Unlocked);
    quitAppService.setQuitAppListener(this.handleQuitRequest, this);
  }

  ngAfterViewInit(): void {
    this.setUp().catch((error) => {
      console.error("The editor could not be opened:", error);
      if (this.isDestroyed) return;
      this.services.loaderService.hideLoader();
      this.services.composer3Service.leaveFailedEditor(error);
    });
  }

  private async setUp(): Promise<void> {
    const { composer3Service, loaderService, onlineDesignContentService } = this.services;
    await this.initCartItem();
    if (this.isDestroyed) return;
    await this.showDesign();
    if (this.isDestroyed) return;
    this.initComposer();
    this.onComposerConfigInitialize$.next();
    this.watchPanels();
    // The template hands the project to the canvas meanwhile.
    await sleep();
    if (this.isDestroyed) return;
    this.onInit();
    loaderService.hideLoader();

    // The options change first, then the design, and then the panel reports it.
    const conversions$ = this.onCartItemOptionChange$.pipe(
      map(() => this.project$.value?.getComposition()),
      switchMap((before) =>
        this.onProductOptionChange$.pipe(
          take(1),
          map(() => before),
        ),
      ),
    );
    this.listen(conversions$, (before) => this.reportRemovedPages(before));
    this.listen(merge(this.onCompositionChange$, this.onCartItemOptionChange$), () => {
      if (!this.addToCartStarted) this.addedToCart = false;
    });
    this.listen(this.onCompositionChange$.pipe(debounceTime(20)), () =>
      this.editorZone.run(() => composer3Service.setSaveReminder()),
    );
    composer3Service.setSaveReminder();
    this.listen(onlineDesignContentService.deviceOnlineStatus$, () =>
      this.validateExternalResourcesUsage(),
    );
    await waitForFrame();
    this.isSeen = true;
  }

  ngOnDestroy(): void {
    const { services } = this;
    this.isDestroyed = true;
    nuvel.ui.layers.remove(this.preview);
    this.composer3Ui.endPanel();
    services.keyInterceptor.unregister(this);
    services.keyInterceptor.setEnabled(true);
    services.workflowService.setupDefaultScreenLock();
    this.project$.value?.setTransactionManager(null);
    this.setCartItem(null);
    this.printResolution$.next(0);
    services.composer3Service.setActiveCartItem(null);
    this.disconnectComposerSignals();
    services.quitAppService.removeQuitAppListener();
    if (this.isLumoraPlatform()) services.confirmService.removeBeforeUnloadHandler();
    services.composer3Service.clearSaveReminder();
    this.onDestroy();
    services.loaderService.hideLoader();
    services.textElementService.forgetLastUsedValues();
    this.onDestroy$.next();
  }

  /** For as long as the screen lives. */
  protected listen<T>(stream: Observable<T>, handler: (value: T) => unknown): void {
    stream.pipe(takeUntil(this.onDestroy$)).subscribe(handler);
  }

  isLumoraPlatform(): boolean {
    return this.services.brandingService.platform === "lumora";
  }

  // The cart item

  protected async initCartItem(): Promise<void> {
    const item = await this.findCartItem();
    if (!this.isDestroyed) await this.setCartItem(item);
  }

  /** A wizard hands its item over as the active one. */
  private async findCartItem(): Promise<CompositionCartItem | null> {
    const active = this.services.composer3Service.getActiveCartItem();
    if (active || !this.activatedRoute) return active;
    const { snapshot } = this.activatedRoute;
    const item = await this.services.cartItemService.getCartItemForActivatedRoute(snapshot);
    if (!isNewerProduct(item.getProduct())) {
      throw new Error(
        "Cross-editor (Viderazu 2 to Tenzo) back-button navigation is detected. Redirected to start page.",
      );
    }
    this.addedToCart = item.getId() > 0;
    return item;
  }

  /** The item also becomes the active one, which is what gets saved. */
  async setCartItem(item: CompositionCartItem | null): Promise<void> {
    this.disconnectCartItemSignals();
    this.cartItem$.next(item);
    if (!item) {
      this.project$.next(null);
      return;
    }
    this.connectCartItemSignals(item);
    const [project] = await Promise.all([
      item.getProject(),
      this.services.composer3Service.setActiveCartItem(item),
    ]);
    if (item !== this.cartItem$.value) return;
    this.updateProject(project);
    this.printResolution$.next(item.getPrintResolution());
    this.onCartItemSet$.next(item);
  }

  private connectCartItemSignals(item: CompositionCartItem): void {
    this.cartItemSubscriptions = [
      item.onOptionChange.subscribe(this.onCartItemOptionChange$),
      item.onCoverContentRemoved.subscribe(this.onCoverContentRemoved$),
      item.observePrintResolution().subscribe((value) => this.printResolution$.next(value)),
    ];
  }

  private disconnectCartItemSignals(): void {
    for (const subscription of this.cartItemSubscriptions.splice(0)) subscription.unsubscribe();
  }

  private updateProject(project: Project): void {
    // The steps of another project could only be undone out of sight.
    if (project !== this.project$.value) this.resetTransactionStack();
    this.project$.next(project);
    if (this.isLumoraPlatform()) {
      this.services.confirmService.addBeforeUnloadHandler(this.confirmLeaveMessage);
    }
  }

  // The canvas

  protected initComposer(): void {
    if (!this.composer) return;
    this.composer.choosePictures = () => this.services.composer3Service.selectPictures(false);
    const editor = this.composer.getEditor();
    this.composerEditor = editor;
    this.composerConfig = editor.getConfig();
    this.transactionManager = editor.getTransactionManager();
    this.connectComposerSignals(editor);
    this.initBaseComposerConfig(editor.getConfig());
    // The canvas may have got its project already.
    this.handleComposerViewChange(editor.getView());
    this.updateBleedPatternImage();
  }

  private initBaseComposerConfig(config: ComposerConfig): void {
    config.doubleTapZoom = false;
    config.zoom = false;
    config.cropping = true;
    config.croppingTransformType = TransformType.TS;
    config.warningIcon = this.services.urlResolver.resolve(
      "images/exclamation_mark_circle_orange.svg",
    );
    config.warningIconSize = 25;
    config.elementSelectionFrameWidth = 1;
  }

  /** The canvas works outside Angular's zone. What it reports with every pointer move stays there. */
  private connectComposerSignals(editor: Editor): void {
    const inZone = <T>(signal: Signal<T> | undefined, handler: (value: T) => unknown) =>
      signal?.subscribe((value) => this.editorZone.run(() => handler(value)));
    const passOn = <T>(signal: Signal<T> | undefined, stream: Subject<T>) =>
      inZone(signal, (value) => stream.next(value));
    const updateAndPassOn = <T>(signal: Signal<T> | undefined, stream: Subject<T>) =>
      inZone(signal, (value) => {
        this.updateViewHasPictureElements();
        stream.next(value);
      });

    this.composerSubscriptions = [
      editor.onCompositionChange.subscribe(this.onCompositionChange$),
      editor.onSelectedPagesChange.subscribe(this.onSelectedPagesChange$),
      editor.onViewChange.subscribe((view) => this.handleComposerViewChange(view)),
      editor.onPicturesChange.subscribe(() => {
        this.updateViewHasPictureElements();
        this.onPicturesChange$.next(editor);
      }),
      inZone(editor.onElementSelectionChange, () => {
        this.handleElementSelectionChange(editor);
        this.onElementSelectionChange$.next(editor);
      }),
      inZone(editor.onPageElementTap, (element) => {
        if (element instanceof StickerElement) this.onStickerElementTap$.next(element);
      }),
      passOn(editor.onPageSelectionChange, this.onPageSelectionChange$),
      passOn(editor.onPictureElementTap, this.onPictureElementTap$),
      passOn(editor.onTextElementTap, this.onTextElementTap$),
      updateAndPassOn(editor.onSetView, this.onSetView$),
      updateAndPassOn(this.transactionManager?.onChange, this.onTransactionManagerChange$),
      inZone(editor.onElementWarningTap, (tap) => {
        this.handleElementWarningTap(tap);
        this.onElementWarningTap$.next(tap);
      }),
      inZone(editor.onElementError, ({ element }) => {
        const message = nuvel.message("app.tenzo.photoReload");
        // In place of the one that another press has brought.
        this.services.uiToaster.showSimpleMessageToast(message, undefined, true);
        element.reload();
      }),
      inZone(editor.onBleedChange, () => this.updateBleedPatternImage()),
      inZone(editor.onSnapStruggleDetected, () => {
        if (!this.composer3Ui.isTouchDevice$.value) this.snapHint.handleSnapStruggle();
      }),
      tellCanvasNews(editor, () => this.pageName, this.editorZone),
    ].filter((subscription) => subscription !== undefined);
  }

  /** The name of the page that is shown, for a product that has more than one. */
  protected get pageName(): string {
    return "";
  }

  private disconnectComposerSignals(): void {
    for (const subscription of this.composerSubscriptions.splice(0)) subscription.unsubscribe();
    this.singleSelectedPictureElement?.onSetPicture.disconnect(
      this.setSingleSelectedEditablePicture,
      this,
    );
  }

  get targetPage(): Page | null {
    return this.composerEditor?.getTargetPage() ?? null;
  }

  updateViewHasPictureElements(): void {
    const view = this.composerEditor?.getView();
    const pages = (
      view instanceof View2D ? view : this.composerEditor?.getComposition()
    )?.getPages();
    if (!pages) return;
    this.viewHasPictureElements = pages.some((page) => page.getPictureElements().length > 0);
  }

  private updatePageHasLayouts(composition: Composition | null): void {
    const [page] = composition?.getPages() ?? [];
    this.pageHasLayouts = page !== undefined && this.services.layoutsService.hasPageLayouts(page);
  }

  protected handleComposerViewChange(view: View | null): void {
    this.updateViewHasPictureElements();
    if (!(view instanceof View2D)) return;
    const pages = view.getPages();
    this.hasPages = pages.length > 0;
    this.canAddStickers = pages.some((page) => page.isAllowed(PageRestriction.ADD_STICKERS));
  }

  /** To the user, an open page lies above the overview. */
  protected leadBackTo(showOverview$: BehaviorSubject<boolean>): void {
    const { layers } = nuvel.ui;
    const page: nuvel.ui.Layer = {
      isWorkplace: true,
      end(by) {
        if (by !== "back") return "passes";
        showOverview$.next(true);
        return "ended";
      },
    };
    this.listen(showOverview$, (isShown) => (isShown ? layers.remove(page) : layers.add(page)));
    this.onDestroy$.subscribe(() => layers.remove(page));
  }

  unsetView(): void {
    this.composerEditor?.setView(null);
    this.composerEditor?.clearSelectedPages();
    this.hasPages = true;
  }

  onComposerViewModelChanged(viewModelId: string): void {
    const isPreview = viewModelId === "preview" || viewModelId === "preview3D";
    if (isPreview === this.composerPreviewMode) return;
    if (isPreview) {
      this.composerEditModeZoomLevel = this.composerEditor?.getZoom() ?? 1;
      this.composer3Ui.endPanel();
      nuvel.ui.layers.add(this.preview);
    } else {
      nuvel.ui.layers.remove(this.preview);
      this.composerEditor?.setZoom(this.composerEditModeZoomLevel);
    }
    this.composer3Ui.mainContentAsFullscreen = isPreview;
    if (this.composerConfig) {
      this.composerConfig.zoom = isPreview;
      this.composerConfig.cropping = !isPreview;
    }
    this.composerPreviewMode = isPreview;
  }

  private endPreview(): "ended" {
    const editor = this.composerEditor;
    editor?.setPreview(false);
    editor?.restoreViewModel(null, editor.getViewIndex());
    this.onComposerViewModelChanged("edit");
    return "ended";
  }

  disablePageSelection(): void {
    this.setPageSelection(false);
  }

  enablePageSelection(): void {
    this.setPageSelection(true);
  }

  private setPageSelection(enabled: boolean): void {
    if (!this.composerConfig) return;
    this.composerConfig.pageSelection = enabled;
    this.composerConfig.pageSelectionMarker = enabled;
  }

  /** In the operation mode "online" the application has a notice of its own. */
  validateExternalResourcesUsage(): void {
    const { vrxApp, onlineDesignContentService, keyInterceptor } = this.services;
    const isBlocked =
      vrxApp.preferences.operationMode !== "online" &&
      !onlineDesignContentService.isOnline() &&
      this.composerEditor?.getProject()?.isUsingExternalResources() === true;
    this.composer3Ui.blockingOfflineMode = isBlocked;
    keyInterceptor.setEnabled(!isBlocked);
  }

  handleKey(event: KeyboardEvent): boolean {
    // Deleting or moving by key would go around the open panel, or around a dialog.
    if (this.session || this.services.dialogService.hasOpenDialogs(true)) return false;
    return this.composerEditor?.handleKey(event) ?? false;
  }

  // The selection

  get selectedPicture(): EditablePicture | null {
    return this.singleSelectedEditablePicture;
  }

  set selectedPicture(picture: EditablePicture | null) {
    this.singleSelectedEditablePicture = picture;
  }

  /** Those on the canvas, unless the user is busy with something else. */
  private getPagesAtRest(): readonly Page[] {
    const view = this.composerEditor?.getView();
    if (!(view instanceof View2D) || this.composerPreviewMode || this.activeUIPanel) return [];
    return view.getPages();
  }

  get invitesPictureEdit(): boolean {
    return (
      this.composerEditor?.getSelectedElements().length === 0 &&
      this.getPagesAtRest().some((page) => page.getPictures().length > 0)
    );
  }

  /** The canvas shows nothing yet but places for photos. */
  get invitesFirstPicture(): boolean {
    const pages = this.getPagesAtRest();
    return (
      pages.some((page) => page.getEmptyPictureElements().length > 0) &&
      pages.every((page) => page.getPictures().length === 0)
    );
  }

  get selectedTextElement(): TextElement | null {
    return this.singleSelectedTextElement;
  }

  set selectedTextElement(element: TextElement | null) {
    this.singleSelectedTextElement = element;
  }

  handleElementSelectionChange(editor: Editor): void {
    const selected = editor.getSelectedElements();
    const picture = onlyOne(selected.filter((element) => element instanceof PictureElement));
    const follow = this.setSingleSelectedEditablePicture;
    this.singleSelectedPictureElement?.onSetPicture.disconnect(follow, this);
    this.singleSelectedPictureElement = picture;
    picture?.onSetPicture.connect(follow, this);
    this.setSingleSelectedEditablePicture(picture?.getEditablePicture() ?? null);

    const text = onlyOne(selected.filter((element) => element instanceof TextElement));
    this.singleSelectedTextElement = text;
    if (!text) this.closeTextEditorPanels();
  }

  private setSingleSelectedEditablePicture(picture: EditablePicture | null): void {
    this.singleSelectedEditablePicture = picture;
    if (!picture) this.closePictureEditorPanels();
    this.onSelectedPictureChange$.next(picture);
  }

  /** The reaction to a tap on an element. It waits a turn, in which the tap selects the element. */
  async handleSelectionChange(element?: PageElement | null): Promise<void> {
    if (this.isMobilePanelOpen$.value) return;
    await sleep();
    if (this.isDestroyed) return;
    const tapped = element ?? this.composerEditor?.getSelectedElement();
    if (tapped instanceof PictureElement) this.openPictureControls();
    else if (tapped instanceof TextElement) this.openTextControls();
  }

  /** Outside the desktop layout a tap only selects: the element's edit handle leads on. */
  openPictureControls(): void {
    if (this.selectedPicture) this.openElementPanel("pictureEditorsDesktop");
  }

  openTextControls(): void {
    const text = this.selectedTextElement;
    if (!text) return;
    if (this.composer3Ui.isDesktop$.value) this.openElementPanel("textEditorDesktop");
    else if (text.isEmpty()) this.openElementPanel("textEditorEditText");
  }

  /** The panel of the element that was selected before may still be sliding out. */
  private openElementPanel(identifier: PanelComponentIdentifier): void {
    this.openUiPanel(identifier, !this.composer3Ui.panelOpen);
  }

  /** The new text is selected already. */
  editNewText(): void {
    const isDesktop = this.composer3Ui.isDesktop();
    this.openUiPanel(isDesktop ? "textEditorDesktop" : "textEditorEditText", true);
    const element = this.selectedTextElement;
    this.newText = element && { element, step: this.transactionManager?.getLastStep() };
  }

  /** The selection frame shows its edit handle only while somebody listens to it. */
  manageElementEditHandle(): void {
    const menu = this.composerEditor?.onElementContextMenu;
    const states = combineLatest([this.composer3Ui.isDesktop$, this.isMobilePanelOpen$]);
    this.listen(states, ([isDesktop, isPanelOpen]) => {
      if (isDesktop || isPanelOpen) menu?.disconnect(this.openControlsSheet, this);
      else menu?.connectOnce(this.openControlsSheet, this);
    });
  }

  openControlsSheet(): void {
    const element = this.composerEditor?.getSelectedElement();
    let sheet: BottomSheetComponent | undefined;
    if (element instanceof TextElement) sheet = this.textControlsSheet;
    else if (element instanceof PictureElement) sheet = this.pictureControlsSheet;
    else if (element instanceof StickerElement) sheet = this.stickerControlsSheet;
    this.editorZone.run(() => {
      if (sheet) sheet.open = true;
    });
  }

  // Edits, each one undo step

  async addPictureElementsToTargetPage(addMultiple = true): Promise<void> {
    const { composer3Service, loaderService } = this.services;
    if (!this.targetPage) return;
    try {
      const pictures = await composer3Service.selectPictures(addMultiple, () =>
        loaderService.showC3Loader(),
      );
      const page = this.targetPage;
      if (!page || pictures.length === 0) return;
      const element = onlyOne(this.placePictures(page, pictures));
      if (element) this.composerEditor?.setSelectedElement(element);
      this.commit();
    } finally {
      loaderService.hideLoader();
    }
  }

  protected placePictures(page: Page, pictures: readonly Picture[]): PictureElement[] {
    return page.addPictures(pictures);
  }

  async changePicture(pictureElement?: PictureElement | null): Promise<void> {
    const element = pictureElement ?? this.composerEditor?.getSelectedElement();
    if (!(element instanceof PictureElement)) return;
    const [picture] = await this.services.composer3Service.selectPictures(false);
    if (!picture) return;
    element.setPicture(picture);
    this.commit();
  }

  removeSelectedTextElement(): void {
    if (!this.selectedTextElement) return;
    this.selectedTextElement.remove();
    this.commit();
  }

  removeSelectedStickers(): void {
    const selected = this.composerEditor?.getSelectedElements() ?? [];
    const stickers = selected.filter((element) => element instanceof StickerElement);
    for (const sticker of stickers) sticker.remove();
    if (stickers.length > 0) this.commit();
  }

  // Undo

  getTransactionManager(): TransactionManager | null {
    return this.transactionManager;
  }

  commit(): void {
    this.transactionManager?.commit();
  }

  /** Elsewhere the open panel gathers its changes until it is confirmed. */
  commitOnDesktop(): void {
    if (this.composer3Ui.isDesktop$.value) this.commit();
  }

  undo(): void {
    this.transactionManager?.undo();
  }

  redo(): void {
    this.transactionManager?.redo();
  }

  canUndo(): boolean {
    return this.transactionManager?.canUndo() ?? false;
  }

  canRedo(): boolean {
    return this.transactionManager?.canRedo() ?? false;
  }

  resetTransactionStack(): void {
    this.transactionManager?.reset();
  }

  /** The next edit closes the toast, whose button would then undo that one. */
  showUndoToast(messageKey: string): void {
    if (messageKey) this.offerUndo(nuvel.message(messageKey), () => this.canUndo() && this.undo());
  }

  protected offerUndo(message: string, undo: () => void): void {
    const toast = this.services.uiToaster.showSimpleUndoToast(
      message,
      undo,
      nuvel.message("app.multiPageSimple.overview.undoToast.message"),
    );
    const nextEdit = this.transactionManager?.onChange.first().subscribe(() => toast.close());
    // It would cover the bar of a phone's panel, and undo what lies behind it.
    const nextPanel = this.composer3Ui.onMobilePanelOpen$.subscribe(() => toast.close());
    toast.onClosed().subscribe(() => {
      nextEdit?.unsubscribe();
      nextPanel.unsubscribe();
    });
  }

  /** A design with fewer pages has lost its last ones. */
  private reportRemovedPages(before?: Composition): void {
    const after = this.project$.value?.getComposition();
    const countFilled = (design: Composition) =>
      design.getPages().filter((page) => !page.isCover() && !page.isEmpty()).length;
    if (before && after && countFilled(after) < countFilled(before))
      this.showUndoToast("app.tenzo.pagesRemoved.toast");
  }

  // Panels

  get activeUIPanel(): PanelComponentDescriptor | null {
    return this.services.editorUIService.activePanelDescriptor;
  }

  get panelComponentDescriptors(): readonly PanelComponentDescriptor[] {
    return this.services.editorUIService.panelComponentDescriptors;
  }

  /** Not a panel that the present layout can't show: nothing could close it. */
  openUiPanel(identifier: PanelComponentIdentifier, force = false): void {
    const { editorUIService } = this.services;
    const descriptor = editorUIService.getPanelDescriptor(identifier);
    if (descriptor && !this.composer3Ui.canShow(descriptor)) return;
    editorUIService.openUiPanel(identifier, force);
  }

  closeOpenPanels(): void {
    this.services.editorUIService.closePanel();
  }

  isPictureEditorPanelOpen(): boolean {
    return PICTURE_PANELS.some((identifier) => identifier === this.activeUIPanel?.identifier);
  }

  isTextEditorPanelOpen(): boolean {
    return TEXT_PANELS.some((identifier) => identifier === this.activeUIPanel?.identifier);
  }

  closePictureEditorPanels(): void {
    if (this.isPictureEditorPanelOpen()) this.closeOpenPanels();
  }

  closeTextEditorPanels(): void {
    if (this.isTextEditorPanelOpen()) this.closeOpenPanels();
  }

  closeBottomSheets(): void {
    for (const sheet of this.bottomSheets ?? []) sheet.open = false;
  }

  private watchPanels(): void {
    const frame = this.composer3Ui;
    this.listen(frame.onMobilePanelOpen$, (descriptor) => {
      this.isMobilePanelOpen$.next(true);
      if (descriptor.noUserConfirmation || !this.composerEditor) return;
      const picture = this.singleSelectedPictureElement;
      this.session = new PanelSession(this.composerEditor, descriptor, picture);
    });
    this.listen(frame.onMobilePanelClose$, (confirmed) => this.endSession(confirmed));
    this.listen(frame.onDesktopPanelClose$, () => this.endNewText());
    this.listen(frame.isDesktop$.pipe(distinctUntilChanged(), skip(1)), () => {
      this.closeBottomSheets();
      frame.endPanel();
    });
  }

  private endSession(confirmed: boolean): void {
    const { session } = this;
    this.session = null;
    try {
      session?.end(confirmed);
      this.endNewText();
    } finally {
      this.isMobilePanelOpen$.next(false);
    }
  }

  /** Without words it goes, and the page's photos, which have made room for it, go back to their places. */
  private endNewText(): void {
    const { newText, transactionManager } = this;
    this.newText = null;
    if (!newText?.element.isInPage() || !newText.element.isEmpty()) return;
    this.commit();
    if (transactionManager?.getLastStep() === newText.step) transactionManager?.undo(true);
    else newText.element.remove();
    this.commit();
  }

  // Warnings

  get hasOrderWarnings(): boolean {
    return this.showsOrderWarnings;
  }

  /** Marks every element that fails a check, not only pictures that are too small. */
  set hasOrderWarnings(show: boolean) {
    this.showsOrderWarnings = show;
    if (this.composerConfig) this.composerConfig.showOrderWarnings = show;
  }

  handleElementWarningTap(tap: ScenePointerEvent): void {
    const popover = this.pageElementWarningPopover;
    if (!popover || this.composer3Ui.mainContentAsFullscreen) return;
    const element = (tap.getNode() as WarningIconNode).getPageElement();
    const view = this.composerEditor?.getView() ?? null;
    const resolution = this.printResolution$.value;
    this.pageElementWarningMessages = this.hasOrderWarnings
      ? getElementWarningMessage(element, view, resolution)
      : [getQualityIndicatorMessage(element, view, resolution)];
    openAtWarningIcon(popover, tap, this.composerConfig?.warningIconSize || 2.5);
  }

  async updateBleedPatternImage(): Promise<void> {
    const request = ++this.bleedRequest;
    const editor = this.composerEditor;
    this.hasBleed = editor?.hasBleed() ?? false;
    // The pattern costs as much as a frame, and the view that has brought it must show first.
    await waitForFrame();
    if (request !== this.bleedRequest || this.isDestroyed) return;
    const styleClass = editor && this.hasBleed ? await createBleedButtonClass(editor) : null;
    if (request === this.bleedRequest) this.bleedInfoButtonClass = styleClass;
  }

  async showBleedInfoDialog(): Promise<void> {
    await this.services.composer3Service.askInDialog("bleed-info-dialog");
  }

  // Ordering and leaving

  get addToCartStarted(): boolean {
    return this.order.step === "cart";
  }

  startOrder(): Promise<void> {
    return this.order.start();
  }

  addToCart(): Promise<void> {
    return this.order.addToCart();
  }

  /** Returns whether the design may be ordered as it is. */
  askOrderQuestions(item: CompositionCartItem): Promise<boolean> {
    return acceptsAll(this.getOrderQuestions(), (checks) =>
      this.services.composer3Service.validate(item, checks),
    );
  }

  /** In the order in which they are asked. These are the questions for a product of one page. */
  protected getOrderQuestions(): readonly OrderQuestion[] {
    return [{ checks: SINGLE_PAGE_CHECKS, ask: (validator) => this.openTroubleshooter(validator) }];
  }

  /** Lists what fails. When the user goes back to it, the failing elements are marked from now on. */
  protected async openTroubleshooter(
    validator: Validator,
    multiplePages = false,
  ): Promise<boolean> {
    const { composer3Service } = this.services;
    if (await composer3Service.openTroubleshooter(validator, multiplePages)) return true;
    this.orderWarningChecks = validator.getConfig().filterChecks ?? null;
    this.hasOrderWarnings = true;
    return false;
  }

  /** Back is first for a phone's panel, which a changed address has ended before. The router restores the URL when it stays. */
  async canDeactivate(): Promise<boolean> {
    const isBack = this.services.router.currentNavigation()?.trigger === "popstate";
    if (isBack && this.isMobilePanelOpen$.value && nuvel.ui.layers.end("back")) return false;
    await this.finishEdits();
    return this.addedToCart || this.services.composer3Service.checkProjectCanBeDeactivated();
  }

  /** The question whether to leave is about all that was done. */
  private finishEdits(): Promise<unknown> {
    this.endNewText();
    return this.pendingEdit;
  }

  private async handleQuitRequest(): Promise<void> {
    const { composer3Service, quitAppService } = this.services;
    await this.finishEdits();
    if (await composer3Service.checkProjectCanBeDeactivated()) {
      setTimeout(() => quitAppService.quitApp(), QUIT_DELAY);
    }
  }
}
