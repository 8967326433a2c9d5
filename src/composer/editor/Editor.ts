/*
 * Ties a project to the canvas that draws it, holding the current project, view model and view
 * while Stage draws, Viewport zooms and scrolls, and Selection keeps the selected elements and
 * pages. Control runs downwards: setProject calls init, which fetches the view models and goes on
 * through setViewModel, setViewIndex and setView to updateScene, where the scene is built. Changes
 * in the model come back as signals, through connections grouped by what they last as long as: the
 * editor, the composition or the view. Gestures are ended before the project, the view, the scene
 * or the preview mode changes under them. Switches that merely follow from another change run
 * inside ignoreGlue, while a direct setView records its change of index for the history.
 */
import type { SceneTapEvent, SceneTransformStartEvent } from "@/duvane/scene/events";
import { Layer } from "@/duvane/scene/Layer";
import type { Scene } from "@/duvane/scene/Scene";
import type { SceneNode } from "@/duvane/scene/SceneNode";
import { IllegalArgumentError, IllegalStateError, UnsupportedOperationError } from "@/zirca/errors";
import { i18n } from "@/zirca/i18n";
import { Dimension } from "@/zirca/math/Dimension";
import { Insets } from "@/zirca/math/Insets";
import type { InsetsArgs } from "@/zirca/math/InsetsLike";
import { Point } from "@/zirca/math/Point";
import type { PointLike } from "@/zirca/math/PointLike";
import type { Rectangle } from "@/zirca/math/Rectangle";
import { equals } from "@/zirca/object";
import { Signal } from "@/zirca/Signal";
import { ignoreGlue, isReplaying } from "@/zirca/undo/operation";
import { commit, type TransactionManager } from "@/zirca/undo/TransactionManager";
import { recordAndCommitChangeGluePropertyAction } from "@/zirca/undo/undoActions";
import { Element } from "@/zirca-ui/Element";
import type { PositionReference } from "@/zirca-ui/ElementBox";
import { onDevicePixelRatioChange } from "@/zirca-ui/window";
import type { Composition } from "../composition/Composition";
import type { Page } from "../composition/Page";
import type { PageElement } from "../composition/PageElement";
import type { PageGroup } from "../composition/PageGroup";
import type { PictureElement } from "../composition/PictureElement";
import type { TextElement } from "../composition/TextElement";
import type { BleedArea } from "../model/areas/BleedArea";
import type { View } from "../model/View";
import { View2D } from "../model/View2D";
import { View3D } from "../model/View3D";
import type { ViewModel } from "../model/ViewModel";
import { ViewModels } from "../model/ViewModels";
import type { Project } from "../project/Project";
import { ComposerConfig } from "../rendering/ComposerConfig";
import type { PageElementNode } from "../rendering/page/PageElementNode";
import type { PageNode } from "../rendering/page/PageNode";
import type { PictureAreaNode } from "../rendering/picture/PictureAreaNode";
import {
  type ElementErrorEvent,
  type SceneEditor,
  SceneInteractor,
} from "../rendering/SceneInteractor";
import type { ViewNode } from "../rendering/view/ViewNode";
import { AlignmentTools, type ElementAlignment, type ElementDistribution } from "./AlignmentTools";
import { createBleedImage } from "./bleedImage";
import { Connections } from "./Connections";
import { startCropGesture } from "./cropGesture";
import { type EditorContext, NoticedSignal, PLAIN_CONTEXT } from "./EditorContext";
import { ElementClipboard } from "./ElementClipboard";
import { ElementControls } from "./ElementControls";
import { Gestures } from "./Gestures";
import type { BlindSpot } from "./handles/BlindSpot";
import { handleKey } from "./keys";
import { connectPointerInput } from "./pointerInput";
import { Selection } from "./Selection";
import { Stage } from "./Stage";
import { connectTaps } from "./taps";
import { type RestoreZoom, Viewport } from "./Viewport";

/**
 * A bit mask, so that hideHud and showHud switch these layers in one call. isHudVisible tests the
 * HUD bit alone and relies on the three being switched together.
 */
const HUD_LAYERS = Layer.HUD | Layer.PRIMARY_HUD | Layer.WARNING;
/**
 * What isAllowed refuses for the locked element. Any other operation is still decided by the
 * element's own restrictions.
 */
const LOCKED_OPERATIONS = ["move", "resize", "rotate", "crop"];

type Reference = PositionReference | null;

/**
 * The canvas on which a project is edited. It shows one view at a time, flat or in 3D, and turns
 * pointers and keys into selections, changes of the view and edits of the design.
 *
 * The plain signals may fire in every frame of a gesture, unnoticed by the screen's change detection.
 */
export class Editor extends Element implements SceneEditor {
  /**
   * Fires when another ViewModels object is set. The comparison is by identity, so changes inside
   * the same object are not announced here.
   */
  readonly onViewModelsChange = this.createNoticed<Editor>();
  /** Before the model's view is set. */
  readonly onViewModelChange = this.createNoticed<Editor>();
  /** At the end of every switch of views. */
  readonly onSetView = this.createNoticed<View | null>();
  /** A 2D view has become current, or one of its pages has changed. */
  readonly onViewChange = new Signal<View2D>();
  /**
   * Carries the page or the page group whose order changed. connectView links both kinds for the
   * current 2D view.
   */
  readonly onElementsOrderChange = new Signal<Page | PageGroup>();
  readonly onLayoutMirror = this.createNoticed<Page>();
  /**
   * Fires when the bleed is shown or hidden, and also at the end of a switch of views, because the
   * answer of hasBleed may differ from one view to the next.
   */
  readonly onBleedChange = this.createNoticed<Editor>();
  /**
   * Carries null when the composition goes away. For a new composition, onCompositionChange has
   * already fired just before.
   */
  readonly onSetComposition = this.createNoticed<Composition | null>();
  /**
   * Fires once when a composition is set and then for its changes, so a listener that only wants
   * the present state needs no second signal.
   */
  readonly onCompositionChange = new Signal<Composition>();
  /** The target page, after a change of the page selection or of the view. */
  readonly onPageChange = this.createNoticed<Page>();
  /** One of the target pages has changed. */
  readonly onTargetPageChange = new Signal<Page>();
  readonly onPageElementTap = this.createNoticed<PageElement>();
  readonly onPictureElementTap = this.createNoticed<PictureElement>();
  readonly onTextElementTap = this.createNoticed<TextElement>();
  readonly onElementWarningTap = this.createNoticed<SceneTapEvent>();
  readonly onPageElementDoubleTap = this.createNoticed<PageElement>();
  readonly onPictureElementDoubleTap = this.createNoticed<PictureElement>();
  readonly onTextElementDoubleTap = this.createNoticed<TextElement>();
  readonly onZoomChange = new Signal<Editor>();
  readonly onViewOffsetChange = new Signal<Editor>();
  readonly onPrintResolutionChange = new Signal<number>();
  /** The user seems to be fighting the snapping. */
  readonly onSnapStruggleDetected = this.createNoticed<void>();
  /** Another undo manager was set, or the present one has changed. */
  readonly onTransactionManagerChange = new Signal<TransactionManager | null>();
  readonly onSelectPicture = this.createNoticed<PictureElement>();
  readonly onEditText = this.createNoticed<TextElement>();
  /** Once for each operation that changes which elements are selected. */
  readonly onElementSelectionChange = this.createNoticed<Editor>();
  /** Without handlers, the editor shows the error itself and loads the picture again. */
  readonly onElementError = this.createNoticed<ElementErrorEvent>();
  readonly onPageSelectionChange = this.createNoticed<Editor>();
  readonly onPicturesChange = new Signal<Editor>();
  /** An element has joined or left the selection, or a selected one has changed. The list is live. */
  readonly onSelectedElementsChange = new Signal<readonly PageElement[]>();
  /** A page has joined or left the selection, or a selected one has changed. The list is live. */
  readonly onSelectedPagesChange = new Signal<readonly Page[]>();
  readonly onElementControls = new Signal<ElementControls>();
  /** With a position in the document. The selection shows its menu handle only while somebody listens. */
  readonly onElementContextMenu = this.createNoticed<Point>();
  readonly onClipboardChange = this.createNoticed<readonly PageElement[]>();

  // For the files of this folder; screens use the operations below.
  readonly sceneInteractor = new SceneInteractor(this);
  /**
   * Holds the live lists of selected elements and pages. The getters of this class that return
   * arrays of them hand out copies.
   */
  readonly selection = new Selection(this);
  readonly gestures = new Gestures(this);
  readonly viewport: Viewport;

  private readonly config = new ComposerConfig();
  private readonly clipboard = new ElementClipboard(this);
  private readonly stage: Stage;
  private readonly sizeObserver: ResizeObserver;
  private readonly layoutTimer: number;
  /**
   * Last as long as the editor and are cleared in dispose.
   */
  private readonly inputConnections = new Connections();
  /**
   * Replaced in setComposition, so that a composition that is no longer shown cannot trigger
   * anything here.
   */
  private readonly compositionConnections = new Connections();
  /**
   * Replaced in setView; they follow the pages and page groups of the current 2D view and stay
   * empty for a 3D view.
   */
  private readonly viewConnections = new Connections();

  private project: Project | null = null;
  private composition: Composition | null = null;
  private transactionManager: TransactionManager | null = null;
  private viewModels = new ViewModels();
  private viewModel: ViewModel | null = null;
  /**
   * The index is not stored beside it. getViewIndex looks the view up in the current model's list,
   * so a view that this list lacks has the index -1.
   */
  private view: View | null = null;
  private lockedElement: PageElement | null = null;
  private blindSpots: readonly BlindSpot[] = [];
  private transparent = true;
  private preview = false;
  private bleedShown = true;
  /**
   * At the initial 0 no picture can have fewer pixels, so the limit takes effect only once a
   * resolution is set.
   */
  private printResolution = 0;
  /**
   * Checked where a late call could otherwise bring things back to life: setProject, updateScene
   * and updateLayout do nothing once it is set.
   */
  private isDisposed = false;

  /** Create it where `context` runs things unnoticed: its listeners stay where they were added. */
  constructor(
    host?: HTMLElement | null,
    readonly context: EditorContext = PLAIN_CONTEXT,
  ) {
    super(host);
    // The stage comes before the viewport, which needs its scene element.
    this.stage = new Stage(this);
    this.viewport = new Viewport(this, this.stage.sceneElement);

    // A change of the device pixel ratio, as when the window moves to another screen, alters the
    // number of pixels to draw while the element's CSS size may stay the same. It therefore needs
    // a layout of its own.
    this.inputConnections
      .add(this.onResize, () => this.updateLayout())
      .add(onDevicePixelRatioChange, () => this.updateLayout());
    // Sizes are polled, which is too slow to follow a sliding panel.
    this.sizeObserver = new ResizeObserver(() => {
      this.checkResize();
      // Resizing has wiped the canvas after this frame was drawn.
      this.stage.sceneElement.validate();
    });
    this.sizeObserver.observe(this.element);
    // Runs after the current task, by when the caller may have put the element into the document
    // and so given it a size. The timer is kept so that dispose can cancel it.
    this.layoutTimer = window.setTimeout(() => this.updateLayout());

    connectPointerInput(this, this.inputConnections);
    connectTaps(this, this.sceneInteractor);
    // Only a selected picture is cropped this way; on any other picture the gesture starts nothing
    // here. The signal promises a general node, hence the cast to the picture's node.
    this.sceneInteractor.onPictureElementTransformStart.connect((start) => {
      const node = start.getNode() as PictureAreaNode;
      if (this.isElementSelected(node.getPageElement())) this.startTransform(start, node);
    });
    this.config.onChange.connect(this.redraw, this);
    new ElementControls(this).onChange.connect((controls) => this.onElementControls.emit(controls));
  }

  /** Lets go of the project, the canvases and the 3D engine, and announces none of it. */
  dispose(): void {
    if (this.isDisposed) return;
    this.isDisposed = true;
    // Comes first so that the steps below find no listeners to tell. It looks through the
    // instance's own properties, so a new signal declared as a field is covered without further
    // work, but one kept inside a nested object is not.
    for (const member of Object.values(this)) if (member instanceof Signal) member.clear();
    // Gestures end while the view, the selection and the scene still exist, as ending one may need
    // them.
    this.gestures.endAll();
    clearTimeout(this.layoutTimer);
    this.sizeObserver.disconnect();
    for (const connections of [
      this.inputConnections,
      this.compositionConnections,
      this.viewConnections,
    ]) {
      connections.clear();
    }
    this.selection.dispose();
    this.stage.dispose();
    this.releaseProject();
    this.transactionManager?.onChange.disconnect(this.handleHistoryChange, this);
    // Only now may the fields be emptied: releaseProject above reads the project to disconnect
    // from it and to compare its undo manager.
    this.project = this.composition = this.viewModel = this.view = this.lockedElement = null;
    this.viewModels = new ViewModels();
  }

  /**
   * Lets go of everything while the element still exists. When dispose was called before, its
   * guard makes this second call do nothing.
   */
  override destroy(): void {
    this.dispose();
    super.destroy();
  }

  protected override createElement(): HTMLElement {
    return document.createElement("div");
  }

  private createNoticed<Value>(): Signal<Value> {
    return new NoticedSignal<Value>(this.context);
  }

  // The project and its history

  getProject(): Project | null {
    return this.project;
  }

  /** The history starts anew. */
  setProject(project: Project | null): void {
    if (project === this.project || this.isDisposed) return;
    this.gestures.endAll();
    // The recorded steps belong to the project that is leaving and would make no sense for the
    // next one.
    this.transactionManager?.reset();
    // Must come before the field is overwritten, since it works on the project stored there.
    this.releaseProject();
    this.project = project;
    // A change of the project runs the same init as a new project does. Repeating it is cheap,
    // because the setters it calls return early when they are given the object they already hold.
    project?.onChange.connect(this.init, this);
    // Handed over before init, so that the views are set up with the project already attached to
    // the history.
    project?.setTransactionManager(this.transactionManager);
    this.init();
  }

  getComposition(): Composition | null {
    return this.composition;
  }

  getTransactionManager(): TransactionManager | null {
    return this.transactionManager;
  }

  setTransactionManager(manager: TransactionManager | null): void {
    if (manager === this.transactionManager) return;
    this.transactionManager?.onChange.disconnect(this.handleHistoryChange, this);
    this.transactionManager = manager;
    // Project and editor are kept on the same manager. releaseProject relies on this to tell
    // whether the project still belongs to this editor.
    this.project?.setTransactionManager(manager);
    manager?.onChange.connect(this.handleHistoryChange, this);
    this.handleHistoryChange();
  }

  /**
   * The signal is a plain one, so whether the screen notices is decided here. While the viewport
   * is recording, the history may change in every frame and the signal is emitted directly; at
   * other times it goes through the context.
   */
  private handleHistoryChange(): void {
    const emit = () => this.onTransactionManagerChange.emit(this.transactionManager);
    if (this.viewport.isRecording) emit();
    else this.context.runNoticed(emit);
  }

  /**
   * If another editor has given the project its manager B while this one holds A, the comparison
   * fails and B stays in place. Without a project the optional call yields undefined, which equals
   * neither a manager nor null, so nothing is set.
   */
  private releaseProject(): void {
    const { project } = this;
    project?.onChange.disconnect(this.init, this);
    // The next screen's editor may have taken the project over already.
    if (project?.getTransactionManager() === this.transactionManager)
      project.setTransactionManager(null);
  }

  /** Follows the project, and stays on the same view as far as that still exists. */
  private init(): void {
    // Views that change here follow from the project and not from a choice of the user, so they
    // must not become steps to undo.
    ignoreGlue(this, () => {
      const { project } = this;
      this.setComposition(project?.getComposition() ?? null);
      if (project === null) {
        // The model goes before the list it came from. Setting it to null also leads to
        // setView(null), which clears the scene.
        this.setViewModel(null);
        this.setViewModels(new ViewModels());
        this.clearSelectedElements().clearSelectedPages();
      } else {
        // Id and index are read before the new list is announced, because a listener to
        // onViewModelsChange could already switch the model.
        const id = this.getViewModelId();
        const index = this.getViewIndex();
        this.setViewModels(project.getViewModels());
        this.restoreViewModel(id, index);
      }
    });
  }

  private setComposition(composition: Composition | null): void {
    if (composition === this.composition) return;
    this.compositionConnections.clear();
    this.composition = composition;
    if (composition !== null) {
      // After page groups are rearranged the views may be different ones, so init fetches the view
      // models again. The composition is normally still the same then, and setComposition returns
      // before touching these connections.
      this.compositionConnections
        .add(composition.onChange, () => this.onCompositionChange.emit(composition))
        .add(composition.onPicturesChange, () => this.onPicturesChange.emit(this))
        .add(composition.onRearrangePageGroups, () => this.init());
      this.onCompositionChange.emit(composition);
    }
    this.onSetComposition.emit(composition);
  }

  // View models and views

  getViewModels(): ViewModels {
    return this.viewModels;
  }

  setViewModels(viewModels: ViewModels): void {
    if (viewModels === this.viewModels) return;
    this.viewModels = viewModels;
    this.onViewModelsChange.emit(this);
  }

  getViewModel(): ViewModel | null {
    return this.viewModel;
  }

  getViewModelId(): string | null {
    return this.viewModel?.getId() ?? null;
  }

  /** For the current model nothing happens, whatever the index. */
  setViewModel(model: ViewModel | null, viewIndex = 0): void {
    if (model === this.viewModel) {
      this.retryFailedView();
      return;
    }
    ignoreGlue(this, () => {
      this.viewModel = model;
      // Listeners meet an in-between state: getViewModel returns the new model while getView still
      // returns the old view.
      this.onViewModelChange.emit(this);
      // The index is clamped, because it may come from a model with more views: in a model of
      // three, 7 becomes 2 and -1 becomes 0. Without a model, -1 stands for no view.
      this.setViewIndex(model ? Math.max(0, Math.min(viewIndex, model.getViews().length - 1)) : -1);
    });
  }

  selectViewModel(id: string): void {
    if (id === this.getViewModelId()) this.retryFailedView();
    else this.setViewModel(this.viewModels.get(id));
  }

  /** Shows the editable model with this id, or else the first editable one. */
  restoreViewModel(previousId: string | null, previousViewIndex = 0): void {
    const models = this.viewModels.getAll("edit");
    // If several editable models share the id, the last of them is taken.
    const model = models.findLast((candidate) => candidate.getId() === previousId);
    // The earlier index is passed on even when the id is gone and the first model steps in;
    // setViewModel clamps it to what that model has. Without an editable model the editor shows no
    // view.
    this.setViewModel(model ?? models[0] ?? null, previousViewIndex);
  }

  getViews(): readonly View[] {
    return this.viewModel?.getViews() ?? [];
  }

  getViewCount(): number {
    return this.getViews().length;
  }

  /** -1 without a view. */
  getViewIndex(): number {
    return this.view === null ? -1 : this.getViews().indexOf(this.view);
  }

  /**
   * Also the setter that the history calls, since setView records the old and the new index with
   * it. -1 means no view; any other index without a view throws, except during a replay, where the
   * last view stands in.
   */
  setViewIndex(index: number): void {
    const view = this.getViews()[index];
    if (view !== undefined || index === -1) this.setView(view ?? null);
    // The history may name a view of a model that had more of them.
    else if (isReplaying(this)) this.setView(this.getViews().at(-1) ?? null);
    else if (this.viewModel === null) throw new IllegalStateError("No view model set");
    else throw new IllegalArgumentError(`View index out of bounds: ${index}`);
  }

  getView(): View | null {
    return this.view;
  }

  getView2D(): View2D | null {
    return this.view instanceof View2D ? this.view : null;
  }

  /** The selection comes back with the next 2D view, as far as that shows it. */
  setView(view: View | null): void {
    if (view === this.view) {
      this.retryFailedView();
      return;
    }
    // Comes before anything is changed, so that a gesture can finish on the view it began on.
    this.gestures.endAll();
    // Has to happen before the next line empties the selection, or there would be nothing to bring
    // back. Leaving a 3D view skips this, so what was remembered from the last 2D view survives a
    // detour through 3D.
    if (this.view instanceof View2D) this.selection.remember();
    this.clearSelectedElements().clearSelectedPages();
    this.viewConnections.clear();

    // Read before the field is overwritten. After a change of model the old view is usually
    // missing from the new list, which gives -1; setViewModel makes that switch inside ignoreGlue.
    const previousIndex = this.getViewIndex();
    this.view = view;
    // Records indexes and not views, so undoing looks the view up anew in whatever model is
    // current by then.
    recordAndCommitChangeGluePropertyAction(
      this,
      this.setViewIndex,
      previousIndex,
      this.getViewIndex(),
    );
    if (view instanceof View2D) {
      this.connectView(view);
      this.onViewChange.emit(view);
      this.selection.announcePages();
    }
    // The nodes of the new view have to exist before the selection is restored, since
    // getElementNode would otherwise find none for the elements.
    this.updateScene();
    if (view instanceof View2D && this.composition !== null) this.selection.restore(view);
    this.onSetView.emit(view);
    this.onBleedChange.emit(this);
  }

  private connectView(view: View2D): void {
    const connections = this.viewConnections;
    for (const page of view.getPages()) {
      connections
        .add(page.onChange, () => {
          this.onViewChange.emit(view);
          // The same rule as in getTargetPages: without a selection every page of the view is a
          // target, otherwise only the selected ones. With the left page of a spread selected, a
          // change on the right one fires onViewChange alone.
          if (this.getSelectedPage() === null || this.isPageSelected(page))
            this.onTargetPageChange.emit(page);
        })
        .add(page.onElementsOrderChange, () => this.onElementsOrderChange.emit(page))
        .add(page.onLayoutMirror, () => this.onLayoutMirror.emit(page));
    }
    for (const group of view.getPageGroups()) {
      connections.add(group.onElementsOrderChange, () => this.onElementsOrderChange.emit(group));
    }
  }

  /**
   * Setting the current view or model again serves as a way to retry. Unless the stage reports a
   * failure, it costs nothing.
   */
  private retryFailedView(): void {
    if (this.stage.hasFailed) this.updateScene();
  }

  /**
   * Empty for a 3D view as well as without a view, so callers can loop over it unchecked.
   */
  getViewPages(): Page[] {
    return this.getView2D()?.getPages() ?? [];
  }

  getViewPageGroups(): readonly PageGroup[] {
    return this.getView2D()?.getPageGroups() ?? [];
  }

  // The scene

  getScene(): Scene {
    return this.stage.scene;
  }

  getConfig(): ComposerConfig {
    return this.config;
  }

  getViewNode(): ViewNode | null {
    return this.stage.viewNode;
  }

  getElementNode(element: PageElement): PageElementNode | null {
    return this.getViewNode()?.getElementNode(element) ?? null;
  }

  getPageNode(page: Page): PageNode | null {
    return this.getViewNode()?.getPageNode(page) ?? null;
  }

  /** Builds anew what the current view shows. */
  updateScene(): void {
    if (this.isDisposed) return;
    const { stage, view } = this;
    // A gesture may hold nodes of the scene that the next line clears. setView has ended them
    // already, but this method is also called on its own.
    this.gestures.endAll();
    stage.clear();
    if (view === null || this.viewModel === null || this.project === null) stage.hide3D();
    else if (view instanceof View2D) stage.show2D(view);
    else if (view instanceof View3D) stage.show3D(view, this.viewModels.getFirst("print"));
    else {
      const name = i18n(i18n.correctLocalizedMessage(view.getName()));
      throw new UnsupportedOperationError(`Unknown view implementation${name}`);
    }
    // The new nodes know nothing of the selection, so its marks have to be put on them again after
    // stage.clear.
    this.selection.attachMarks();
    this.redraw();
  }

  updateLayout(): void {
    if (this.isDisposed) return;
    // The size comes first, because the transform that refit computes depends on it.
    this.stage.setSize(this.getSize());
    this.refit();
  }

  /** Scrolling that follows from the room for the view is not the user's, and commits nothing. */
  private refit(): void {
    ignoreGlue(this, () => this.updateViewTransform());
  }

  private redraw(): void {
    void this.getScene().invalidate();
  }

  hideHud(): void {
    this.getScene().hideLayers(HUD_LAYERS);
  }

  showHud(): void {
    this.getScene().showLayers(HUD_LAYERS);
  }

  isHudVisible(): boolean {
    return (this.getScene().getVisibleLayers() & Layer.HUD) !== 0;
  }

  isHudHidden(): boolean {
    return !this.isHudVisible();
  }

  isElementControlsVisible(): boolean {
    const hasSelection = this.view instanceof View2D && this.getSelectedElement() !== null;
    return hasSelection && !this.preview && this.isHudVisible();
  }

  isPreview(): boolean {
    return this.preview;
  }

  isPreview2D(): boolean {
    return this.preview && this.view instanceof View2D;
  }

  isPreview3D(): boolean {
    return this.preview && this.view instanceof View3D;
  }

  /** A preview shows no editing aids, and takes no keys and no gestures on elements. */
  setPreview(preview: boolean): void {
    if (preview === this.preview) return;
    this.gestures.endAll();
    // Set before the check for a node, so the mode is kept even when no view is shown.
    this.preview = preview;
    const node = this.getViewNode();
    if (node === null) return;
    if (preview) this.hideHud();
    else this.showHud();
    node.setInteractive(!preview);
    // Selecting everything anew lets whatever hangs on the selection follow the new mode. The
    // flag, the layers and the node must have been switched by then.
    this.reselect();
    this.reselectPages();
  }

  isTransparent(): boolean {
    return this.transparent;
  }

  setTransparent(transparent: boolean): void {
    this.transparent = transparent;
    this.getViewNode()?.setTransparent(transparent);
  }

  isBleedShown(): boolean {
    return this.bleedShown;
  }

  setBleedShown(shown: boolean): void {
    if (shown === this.bleedShown) return;
    this.bleedShown = shown;
    this.redraw();
    this.onBleedChange.emit(this);
  }

  showBleed(): void {
    this.setBleedShown(true);
  }

  hideBleed(): void {
    this.setBleedShown(false);
  }

  hasBleed(): boolean {
    return (this.getViewNode()?.getBleedAreaNodes().length ?? 0) > 0;
  }

  /** A sample of the view's bleed pattern. Sizes are pixels. */
  async createBleedImage(
    width: number,
    height: number,
    elliptic = false,
    scaleFactor = 1,
  ): Promise<HTMLImageElement> {
    // Being async, this turns the error of a view without bleed into a rejected promise, whereas
    // getBleedOverlayIconColor throws it directly.
    return createBleedImage(this.getBleedArea(), width, height, elliptic, scaleFactor);
  }

  getBleedOverlayIconColor(): string {
    return this.getBleedArea().getBleedOverlayIconColor();
  }

  /**
   * The first bleed area speaks for the whole view. Callers should ask hasBleed first, since a
   * view without one throws.
   */
  private getBleedArea(): BleedArea {
    const node = this.getViewNode()?.getBleedAreaNodes()[0];
    if (node === undefined) throw new IllegalStateError("Current view has no bleed");
    return node.getArea();
  }

  /** In pixels a millimetre; pictures that have fewer get a warning. */
  getPrintResolution(): number {
    return this.printResolution;
  }

  setPrintResolution(resolution: number): void {
    if (resolution === this.printResolution) return;
    this.printResolution = resolution;
    this.onPrintResolutionChange.emit(resolution);
  }

  getBlindSpots(): readonly BlindSpot[] {
    return this.blindSpots;
  }

  setBlindSpots(blindSpots: readonly BlindSpot[]): this {
    // Compared by content, so a caller may pass a fresh but equal array each time without causing
    // a layout.
    if (equals(blindSpots, this.blindSpots)) return this;
    // A copy, so that later changes to the caller's array cannot bypass the comparison above and
    // the layout below.
    this.blindSpots = [...blindSpots];
    this.updateLayout();
    return this;
  }

  // The page that commands act on

  getTargetPages(): Page[] {
    return this.selection.pages.length > 0 ? this.getSelectedPages() : this.getViewPages();
  }

  getTargetPage(): Page | null {
    // Tried in order: the only selected page, the only page of the view, the page nearest the
    // focus, the last page if this view has it, then the first. With a spread centred exactly,
    // both halves are equally near and getFocusedPage gives null, so the last page decides. With
    // several pages selected, the focus may pick one that is not among them.
    const { pages: selected, lastPage } = this.selection;
    if (selected.length === 1) return selected[0];
    const pages = this.getViewPages();
    if (pages.length === 1) return pages[0];
    return this.getFocusedPage() ?? pages.find((page) => page === lastPage) ?? pages[0] ?? null;
  }

  getPage(): Page | null {
    return this.getTargetPage();
  }

  /** The point of the view at the centre of the area within the padding. */
  getFocusedPoint(): Point {
    const view = this.getView2D();
    const { offsetX, offsetY } = this.viewport;
    // The offset counts from the centre of the view. In a view of 200 by 100 with the offsets 30
    // and 0, the focused point is (130, 50).
    return view
      ? new Point(view.getWidth() / 2 + offsetX, view.getHeight() / 2 + offsetY)
      : Point.ORIGIN;
  }

  /** The page nearest to the focused point; null when two are equally near. */
  getFocusedPage(): Page | null {
    const view = this.getView2D();
    if (view === null) return null;
    const focus = this.getFocusedPoint();
    let nearest: Page | null = null;
    let shortest = Number.POSITIVE_INFINITY;
    for (const page of view.getPages()) {
      const center = page
        .getViewPosition(view)
        ?.translate(page.getWidth() / 2, page.getHeight() / 2);
      // A page without a position in this view cannot be the nearest.
      if (center === undefined) continue;
      // Rounded, or the halves of a spread would differ in their last digits.
      const distance = Math.round(center.getDistance(focus) * 1e6);
      // A tie clears the result, but a closer page that comes later still wins: distances of 50,
      // 50 and 30 give the first page, then null, then the third. With 30, 50 and 50 the first
      // page stays, since the later ones do not pass this test.
      if (distance <= shortest) nearest = distance < shortest ? page : null;
      shortest = Math.min(shortest, distance);
    }
    return nearest;
  }

  // Zooming and scrolling

  getZoom(): number {
    return this.viewport.zoom;
  }

  /** From 1 for the whole view to 10, about a point of the view or else about the focused one. */
  setZoom(zoom: number, centerOrAnimated: PointLike | boolean = false): void {
    this.viewport.setZoom(zoom, centerOrAnimated);
  }

  getZoomPercent(): number {
    return this.viewport.getZoomPercent();
  }

  setZoomPercent(percent: number, center?: PointLike | boolean): void {
    this.setZoom(this.viewport.toZoom(percent), center);
  }

  override getMaxScrollX(): number {
    return this.viewport.getMaxScroll().x;
  }

  override getMaxScrollY(): number {
    return this.viewport.getMaxScroll().y;
  }

  override getScrollX(): number {
    return this.viewport.getScroll().x;
  }

  override getScrollY(): number {
    return this.viewport.getScroll().y;
  }

  /**
   * Scroll positions are turned into offsets from the view's centre, which is what the viewport
   * keeps. The conversion depends on the largest scroll position at the time of the call, and so
   * on the present zoom.
   */
  override setScrollX(x: number, animated = false): this {
    this.setOffsetX(this.viewport.toOffset(x, this.getMaxScrollX()), animated);
    return this;
  }

  override setScrollY(y: number, animated = false): this {
    this.setOffsetY(this.viewport.toOffset(y, this.getMaxScrollY()), animated);
    return this;
  }

  setOffsetX(x: number, animated = false): void {
    this.viewport.setOffset("offsetX", x, animated);
  }

  setOffsetY(y: number, animated = false): void {
    this.viewport.setOffset("offsetY", y, animated);
  }

  /** In millimetres from the centre of the view. */
  setOffset(x: number, y: number, animated = false): void {
    this.setOffsetX(x, animated);
    this.setOffsetY(y, animated);
  }

  correctOffset(animated = false): void {
    this.viewport.correctOffset(animated);
  }

  /**
   * Called directly, this does not run inside ignoreGlue; refit adds that for changes of size and
   * padding.
   */
  updateViewTransform(animated = false): void {
    this.viewport.update(animated);
  }

  getViewPadding(): Insets {
    return this.viewport.padding;
  }

  /** In CSS pixels; numbers are completed as in CSS. */
  setViewPadding(...args: InsetsArgs): void {
    const padding = new Insets(...args);
    // Without this check, setting equal values again would refit the view for nothing.
    if (padding.equals(this.viewport.padding)) return;
    this.viewport.padding = padding;
    this.refit();
  }

  /** @deprecated Use `setViewPadding`. */
  setPadding(...args: InsetsArgs): void {
    console.warn("setPadding() is deprecated, use setViewPadding() instead!");
    this.setViewPadding(...args);
  }

  getViewSize(): Dimension {
    // No view at all is an error here, while a 3D view has no flat size and gives the empty one.
    if (this.view === null) throw new IllegalStateError("No view set");
    return this.getView2D()?.getSize() ?? Dimension.EMPTY;
  }

  getPreviewSize(): Dimension {
    return this.viewport.getPreviewSize();
  }

  getPreviewSizeInMM(): Dimension {
    return this.viewport.getPreviewSizeInMM();
  }

  /** To device pixels from the editor's top left corner. */
  mapFromView(point: PointLike): Point {
    return new Point(point).transform(this.viewport.getScreenTransform());
  }

  /**
   * The inverse of mapFromView, so it expects device pixels. At a device pixel ratio of 2, a
   * pointer 100 CSS pixels from the corner has to be passed as 200.
   */
  mapToView(point: PointLike): Point {
    return new Point(point).inverseTransform(this.viewport.getScreenTransform());
  }

  /** In whole CSS pixels, as of the latest frame. Empty without a node. */
  getNodeBounds(node: SceneNode | null, reference?: Reference): Rectangle {
    return this.viewport.getNodeBounds(node, reference);
  }

  getElementNodeBounds(node: PageElementNode | null, reference?: Reference): Rectangle {
    return this.getNodeBounds(node, reference);
  }

  getViewBounds(reference?: Reference): Rectangle {
    return this.getNodeBounds(this.getViewNode(), reference);
  }

  getPageBounds(page: Page, reference?: Reference): Rectangle {
    return this.getNodeBounds(this.getPageNode(page), reference);
  }

  getSelectedPageBounds(reference?: Reference): Rectangle {
    return this.getNodeBounds(this.getSelectedPageNode(), reference);
  }

  getElementBounds(element: PageElement, reference?: Reference): Rectangle {
    return this.getNodeBounds(this.getElementNode(element), reference);
  }

  zoomToRectangle(bounds: Rectangle, animated = false): RestoreZoom {
    return this.viewport.zoomTo(bounds, animated);
  }

  zoomToElement(element: PageElement, animated = false): RestoreZoom {
    const view = this.getView2D();
    const bounds = view && element.isOnPage() ? element.getViewRectangle(view) : null;
    // An element may be turned, so its upright bounding box is what gets fitted. Without a 2D view
    // or a place on it nothing moves, and the function returned does nothing, so callers may call
    // it in either case.
    return bounds ? this.zoomToRectangle(bounds.getBoundingBox(), animated) : () => {};
  }

  zoomToPage(page: Page, animated = false): RestoreZoom {
    const view = this.getView2D();
    const bounds = view && page.getViewRectangle(view);
    return bounds ? this.zoomToRectangle(bounds, animated) : () => {};
  }

  /** At which the smallest page of the view just fits. */
  getIdealPageZoom(): number {
    const view = this.getView2D();
    // Pages without a rectangle in this view are dropped, as flatMap removes the empty arrays.
    const pages = view?.getPages().flatMap((page) => page.getViewRectangle(view) ?? []) ?? [];
    // The smaller a page, the further it can be zoomed until it fills the space, so the largest
    // value belongs to the smallest page: 1.8 and 2.4 give 2.4. The leading 1 is the lower limit
    // and also the answer when there are no pages.
    return Math.max(1, ...pages.map((page) => this.viewport.getZoomFor(page)));
  }

  panToPosition(position: PointLike, animated = false): void {
    const view = this.getView2D();
    if (view === null) return;
    // The reverse of getFocusedPoint: in a view of 200 by 100, the position (130, 50) becomes the
    // offsets 30 and 0.
    this.setOffset(
      position.getX() - view.getWidth() / 2,
      position.getY() - view.getHeight() / 2,
      animated,
    );
  }

  // Leafing

  isFirstView(): boolean {
    return this.getViewIndex() === 0;
  }

  isLastView(): boolean {
    return this.getViewIndex() === this.getViewCount() - 1;
  }

  isFirstPage(): boolean {
    return this.isFirstView() && this.isTargetPageAt(0);
  }

  isLastPage(): boolean {
    return this.isLastView() && this.isTargetPageAt(-1);
  }

  gotoPreviousView(): void {
    this.turnView(-1);
  }

  gotoNextView(): void {
    this.turnView(1);
  }

  gotoPreviousPage(animated = false): void {
    this.turnPage(-1, animated);
  }

  gotoNextPage(animated = false): void {
    this.turnPage(1, animated);
  }

  /**
   * Takes -1 for the last page. Without a target page, as in a 3D view, it answers true, so that
   * isFirstPage and isLastPage then depend on the view alone.
   */
  private isTargetPageAt(index: number): boolean {
    const page = this.getTargetPage();
    return page === null || page === this.getViewPages().at(index);
  }

  /** Returns whether there was such a view. */
  private turnView(step: 1 | -1): boolean {
    const index = this.getViewIndex() + step;
    // setViewIndex throws outside the range, so the ends are checked here and reported to turnPage
    // as false.
    if (index < 0 || index >= this.getViewCount()) return false;
    this.setViewIndex(index);
    // The zoom belonged to a spot on the view just left; the new one starts out shown as a whole.
    this.setZoom(1, true);
    return true;
  }

  private turnPage(step: 1 | -1, animated: boolean): void {
    const target = this.getTargetPage();
    // A view without pages, such as one in 3D, is left as a whole.
    if (target === null) {
      this.turnView(step);
      return;
    }
    const pages = this.getViewPages();
    // Plain indexing is deliberate: pages[-1] is undefined, where at(-1) would wrap round to the
    // last page and hide that the view is at its start.
    let page: Page | undefined = pages[pages.indexOf(target) + step];
    // Going on from the last page leads to the first page of the next view, and going back from
    // the first page leads to the last page of the previous one.
    if (page === undefined && this.turnView(step)) page = this.getViewPages().at(step > 0 ? 0 : -1);
    // Either there was no further view, or the new one has no pages to select.
    if (page === undefined) return;
    // A page alone in its view needs no zoom of its own, because turnView has just shown the whole
    // view.
    if (this.getViewPages().length > 1) this.zoomToPage(page, animated);
    // The selection is what makes repeated leafing work: getTargetPage prefers a single selected
    // page, so the next turn starts from here.
    this.setSelectedPage(page);
  }

  // Selected elements

  isElementSelected(element: PageElement): boolean {
    return this.selection.elements.includes(element);
  }

  /** The one selected last, which has the handles. */
  getSelectedElement(): PageElement | null {
    return this.selection.elements.at(-1) ?? null;
  }

  getSelectedElements(): PageElement[] {
    // A copy, because the selection's own list changes while callers that edit or deselect work
    // through it.
    return [...this.selection.elements];
  }

  getSelectedElementNode(): PageElementNode | null {
    const element = this.getSelectedElement();
    return element && this.getElementNode(element);
  }

  getSelectedElementNodes(): PageElementNode[] {
    // Elements without a node are left out, so positions in this list need not match those in
    // getSelectedElements.
    return this.selection.elements.flatMap((element) => this.getElementNode(element) ?? []);
  }

  setSelectedElements(elements: readonly PageElement[]): this {
    // The other methods that change the element selection end up here with the complete new list,
    // which lets one operation be announced once.
    this.selection.setElements(elements);
    return this;
  }

  setSelectedElement(element: PageElement | null): this {
    return this.setSelectedElements(element ? [element] : []);
  }

  selectElement(element: PageElement): this {
    return this.setSelectedElements([...this.selection.elements, element]);
  }

  deselectElement(element: PageElement): this {
    // Besides the given element, this drops others that have left their page in the meantime.
    return this.setSelectedElements(
      this.selection.elements.filter((other) => other !== element && other.isOnPage()),
    );
  }

  clearSelectedElements(): this {
    return this.setSelectedElements([]);
  }

  selectAllElements(): this {
    return this.setSelectedElements(this.getViewPageGroups().flatMap((group) => group.getStack()));
  }

  reselect(): void {
    // Both lists are copied before clearing, which would empty the live ones. The pages are set
    // last, so that they end up as before whatever selecting the elements does to them.
    const elements = this.getSelectedElements();
    const pages = this.getSelectedPages();
    this.clearSelectedElements().setSelectedElements(elements).setSelectedPages(pages);
  }

  /**
   * Treats the element as if moving, resizing, turning and cropping were restricted. Unlike a
   * restriction, this is no part of the design or its history.
   */
  setLockedElement(element: PageElement | null): void {
    this.lockedElement = element;
    this.redraw();
  }

  /**
   * Code that edits through this editor has to ask here and not the element itself, or the lock
   * goes unseen. The lock can only forbid: an unlocked element may still refuse by its own
   * restrictions.
   */
  isAllowed(element: PageElement, operation: string): boolean {
    const isLocked = element === this.lockedElement && LOCKED_OPERATIONS.includes(operation);
    return !isLocked && element.isAllowed(operation);
  }

  /** Whether no selected element forbids the operation. */
  isSelectionAllowed(operation: string): boolean {
    // True for an empty selection, so callers that need an element must check for one as well.
    return this.selection.elements.every((element) => this.isAllowed(element, operation));
  }

  // Selected pages

  isPageSelected(page: Page): boolean {
    return this.selection.pages.includes(page);
  }

  getSelectedPage(): Page | null {
    return this.selection.pages.at(-1) ?? null;
  }

  getSelectedPages(): Page[] {
    return [...this.selection.pages];
  }

  getSelectedPageNode(): PageNode | null {
    return this.getSelectedPageNodes().at(-1) ?? null;
  }

  getSelectedPageNodes(): (PageNode | null)[] {
    // Keeps a null for a page without a node, so that the positions match those of
    // getSelectedPages.
    return this.selection.pages.map((page) => this.getPageNode(page));
  }

  setSelectedPages(pages: readonly Page[]): this {
    this.selection.setPages(pages);
    return this;
  }

  setSelectedPage(page: Page | null): this {
    return this.setSelectedPages(page ? [page] : []);
  }

  selectPage(page: Page): this {
    return this.setSelectedPages([...this.selection.pages, page]);
  }

  deselectPage(page: Page): this {
    return this.setSelectedPages(this.selection.pages.filter((other) => other !== page));
  }

  clearSelectedPages(): this {
    return this.setSelectedPages([]);
  }

  reselectPages(): void {
    const pages = this.getSelectedPages();
    this.clearSelectedPages().setSelectedPages(pages);
  }

  // Editing

  /** Crops the node's picture by the gesture. */
  startTransform(start: SceneTransformStartEvent, node: PictureAreaNode): void {
    startCropGesture(this, start, node);
  }

  emitSnapStruggleEvent(): void {
    this.onSnapStruggleDetected.emit();
  }

  /** Returns whether the event should go no further. */
  handleKey(event: KeyboardEvent): boolean {
    // The bare name means the function imported from the keys module; the method itself is reached
    // only through an instance, so this does not call itself.
    return handleKey(this, event);
  }

  /** Each of them by hand, and all in one undo step. */
  changeSelectedElements(change: (element: PageElement) => unknown): void {
    // The loop runs over a copy, so a change that removes its element from the selection does not
    // make it skip the next one. The change receives what manuallyEdited returns.
    for (const element of this.getSelectedElements()) change(element.manuallyEdited());
    commit(this);
  }

  /** By device pixels. Commits nothing. */
  moveElementsByPixels(x: number, y: number): this {
    for (const element of this.getSelectedElements()) {
      if (this.getViewNode() === null) throw new IllegalStateError("No view set");
      element.manuallyEdited();
      // Dividing by the scale turns device pixels into units of the view: at 4 pixels a unit, 10
      // pixels move the element by 2.5. The position is corrected after the move, and the caller
      // decides when to commit, so several small moves can share one undo step.
      element.moveBy(x / this.viewport.scale, y / this.viewport.scale).correctPosition();
    }
    return this;
  }

  getCopyablePageElements(): PageElement[] {
    return this.clipboard.getCopyable();
  }

  canCopyElements(): boolean {
    return this.clipboard.getCopyable().length > 0;
  }

  canCutElements(): boolean {
    return this.clipboard.getCuttable().length > 0;
  }

  canPasteElements(): boolean {
    return this.clipboard.canPaste();
  }

  copySelectedElements(): boolean {
    return this.clipboard.copy();
  }

  cutSelectedElements(): boolean {
    return this.clipboard.cut();
  }

  pasteElements(): boolean {
    return this.clipboard.paste();
  }

  /** Among themselves, or as a block within a rectangle of the page group; true stands for the page. */
  alignSelectedElements(
    alignment: ElementAlignment,
    reference: Rectangle | boolean | null = null,
  ): void {
    // Three cases meet here: true takes the bounds of the page that holds the element selected
    // last, a rectangle is used as it is, and null or false means no reference.
    const bounds =
      reference === true ? this.getSelectedElement()?.getPage().getBounds() : reference;
    // Both false and the undefined of a missing selection become null, so the tools see either a
    // rectangle or null.
    this.arrange((tools, elements) => tools.align(alignment, elements, bounds || null));
  }

  distributeSelectedElements(distribution: ElementDistribution): void {
    this.arrange((tools, elements) => tools.distribute(distribution, elements));
  }

  private arrange(operation: (tools: AlignmentTools, elements: PageElement[]) => void): void {
    // Elements that may not be moved, including the locked one, are left out altogether; they stay
    // selected but take no part in the arrangement.
    const elements = this.getSelectedElements().filter((element) =>
      this.isAllowed(element, "move"),
    );
    // A function because the positions are needed twice, before and after the operation.
    const getPositions = () => elements.map((element) => element.getAbsolutePosition());
    const before = getPositions();
    this.selection.keepDuring(() => operation(new AlignmentTools(this, true), elements));
    // Arranging what is already in place moves nothing, and committing then could leave an undo
    // step without visible effect.
    if (!equals(before, getPositions())) commit(this);
  }
}
