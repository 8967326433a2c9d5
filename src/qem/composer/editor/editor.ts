import type { UsedResource } from "@/qem/resources/model/recently-used-package";
import {
  type Composition,
  type Element,
  layouter,
  type Page,
  PictureElement,
  TextElement,
  type ViewPage,
  validation,
} from "../../composition";
import type { PictureConsumer } from "../../media";
import type { EditablePicture, EditablePictureViewer, PictureEditor } from "../../picedit";
import { createActions } from "../actions/editor-actions";
import {
  UsePictureAsBackgroundAction,
  UsePictureAsBackgroundOnSinglePageAction,
} from "../actions/picture-actions";
import {
  AddEmptyPictureCommand,
  AddPictureCommand,
  ApplyChainedLayoutCommand,
  ApplyDecoEffectCommand,
  ApplyLayoutCommand,
  ChangeOptionsCommand,
  createPicturesCommand,
  MoveElementsCommand,
  SetPictureCommand,
  takesPictures,
  WithAutoLayoutCommand,
} from "../commands";
import { showFailureToast } from "../dialogs";
import { Hud } from "../hud/hud";
import type { ViewSorter } from "../sorter/view-sorter";
import { HAS_MOVED, Viewer } from "../viewer/viewer";
import { createContextMenu } from "./context-menu";
import { DropTarget } from "./drop-target";
import { settleLayoutExportMode } from "./layout-export-mode";
import { RecentlyUsed } from "./recently-used";

type Picture = nuvel.io.Picture;
type PageLayout = qem.resources.PageLayout;
type PointerEvent = nuvel.ui.events.PointerEvent;
type Problem = nuvel.validation.Problem;

export interface TextProperties {
  readonly font: nuvel.Font;
  readonly color: nuvel.Color;
}

/** Milliseconds after which repeated small changes become an undo step. */
const REUSE_TIME = 2500;
const SECONDARY_BUTTON = 2;

/**
 * The editor of the older designs: a viewer with a selection, an overlay of handles and named actions. Every change
 * of the composition is a command that passes through `doCommand`.
 */
export class Editor extends Viewer implements PictureConsumer {
  static {
    nuvel.register(this, "qem.composer.Editor");
  }

  private readonly commandManager = new nuvel.CommandManager();
  private readonly layoutExportActive = settleLayoutExportMode();
  private readonly hud: Hud;
  private selectedElements: readonly Element[] = [];
  /** Selected as the result of a command, not by the customer. */
  private result: Element | null = null;
  private selectedPage: ViewPage | null = null;
  private clipboard: readonly Element[] = [];
  private recentlyUsed: RecentlyUsed | null = null;
  private reusableCommand: nuvel.Command | null = null;
  private reusableTimer = 0;
  private activeContextMenu: nuvel.ui.PopupMenu | null = null;
  private viewSorter: ViewSorter | null = null;
  private textProperties: TextProperties | null = null;
  private pictureEditor = nuvel.ui.get<PictureEditor>(this.getData("pictureEditor"));
  private picturePreview = nuvel.ui.get<EditablePictureViewer>(this.getData("picturePreview"));

  constructor(element?: HTMLElement | string | null) {
    super(element);
    if (!this.element.hasAttribute("tabindex")) this.element.tabIndex = -1;
    this.getRenderer().setShowWarnings(true);
    for (const [name, action] of Object.entries(createActions(this)))
      this.actions.set(name, action);
    this.hud = new Hud(this);
    this.append(this.hud);
    new DropTarget(this);
    this.commandManager.onChanged().add(this.catchUp, this);
    this.onElementTapped().add((event) =>
      this.selectByPointer(event.getPointerEvent(), event.getElement()),
    );
    this.onPageTapped().add((event) =>
      this.clearSelectedElements().setSelectedPage(event.getViewPage()),
    );
    this.onVoidTapped().add(() => this.clearSelectedElements());
    qem.runtime.Runtime.get().onOnlineStateChange().add(this.revalidate, this);
    this.updateActions();
  }

  onPageSelectionChanged(): nuvel.ListenerList<ViewPage | null> {
    return nuvel.listOf(this, "onPageSelectionChanged");
  }

  onElementSelectionChanged(): nuvel.ListenerList<readonly Element[]> {
    return nuvel.listOf(this, "onElementSelectionChanged");
  }

  /** Also at every step of a gesture, when the elements themselves announce nothing. */
  onSelectedElementChanged(): nuvel.ListenerList<null> {
    return nuvel.listOf(this, "onSelectedElementChanged");
  }

  onEditablePictureSelected(): nuvel.ListenerList<EditablePicture | null> {
    return nuvel.listOf(this, "onEditablePictureSelected");
  }

  onPicturesChanged(): nuvel.ListenerList<null> {
    return nuvel.listOf(this, "onPicturesChanged");
  }

  /** What the editor can take from a picture list has changed. */
  onApplyPicturesChanged(): nuvel.ListenerList<null> {
    return nuvel.listOf(this, "onApplyPicturesChanged");
  }

  onProblemsChanged(): nuvel.ListenerList<null> {
    return nuvel.listOf(this, "onProblemsChanged");
  }

  onCustomLayoutSaved(): nuvel.ListenerList<PageLayout> {
    return nuvel.listOf(this, "onCustomLayoutSaved");
  }

  onViewSortOrderChanged(): nuvel.ListenerList<readonly number[]> {
    return nuvel.listOf(this, "onViewSortOrderChanged");
  }

  /** Triggered with a copy of the cart item, whose options the host lets the user choose. */
  onShowOptions(): nuvel.ListenerList<qem.cart.CompositionCartItem> {
    return nuvel.listOf(this, "onShowOptions");
  }

  getHud(): Hud {
    return this.hud;
  }

  override setCartItem(cartItem: qem.cart.CompositionCartItem | null, viewIndex = 0): this {
    if (cartItem !== this.getCartItem()) {
      this.finishPendingCommands();
      // The steps belong to the former item, where nobody would see them undone.
      this.commandManager.clear();
    }
    return super.setCartItem(cartItem, viewIndex);
  }

  override setComposition(composition: Composition | null, viewIndex = 0): this {
    if (composition === this.getComposition()) return this;
    this.finishPendingCommands();
    this.recentlyUsed = composition && new RecentlyUsed(composition);
    super.setComposition(composition, viewIndex);
    nuvel.queue(this.announcePictures, this);
    this.onApplyPicturesChanged().trigger(null);
    this.onProblemsChanged().trigger(null);
    this.markAllResourcesAsRecentlyUsed();
    return this;
  }

  protected override follow(composition: Composition): void {
    super.follow(composition);
    composition.onPicturesChanged().add(this.announcePictures, this);
    composition.on("validationChanged", this.handleValidation, this);
  }

  protected override unfollow(composition: Composition): void {
    super.unfollow(composition);
    composition.onPicturesChanged().remove(this.announcePictures, this);
    composition.off("validationChanged", this.handleValidation, this);
  }

  private announcePictures(): void {
    this.onPicturesChanged().trigger(null);
  }

  private handleValidation(): void {
    this.hud.setup();
    this.redraw();
    if (!this.hud.getCommand()) this.onProblemsChanged().trigger(null);
    else nuvel.queueFor(100, this.handleValidation, this);
  }

  /** Pictures of online stores are a problem only while offline. */
  private revalidate(): void {
    this.getComposition()?.getValidator().validate(true);
  }

  protected override handleChange(): void {
    super.handleChange();
    // Later, since an element that changes pages is on none for a moment.
    nuvel.queue(this.catchUp, this);
  }

  /** Brings selection, overlay and actions in line with the composition. */
  private catchUp(): void {
    const remaining = this.selectedElements.filter((element) => this.findViewPageOf(element));
    if (remaining.length < this.selectedElements.length) this.setSelectedElements(remaining);
    if (this.hud.getCommand()) return;
    this.followSelectedElement();
    this.hud.setup();
    this.updateActions();
    this.onSelectedElementChanged().trigger(null);
  }

  protected override handleNewView(): void {
    this.finishPendingCommands();
    const viewPages = this.getView()?.getViewPages() ?? [];
    this.clearSelectedElements();
    this.setSelectedPage(
      viewPages.find((each) => each.getPage().isAddElementAllowed()) ?? viewPages[0] ?? null,
    );
    this.hud.createTooltips();
    this.hud.setup();
    super.handleNewView();
  }

  protected override draw(): void {
    super.draw();
    // The viewer draws while it is being made.
    this.hud?.redraw();
  }

  /** Null for an element that isn't in the shown view. */
  findViewPageOf(element: Element): ViewPage | null {
    const page = element.getPage();
    return (
      this.getView()
        ?.getViewPages()
        .find((viewPage) => viewPage.getPage() === page) ?? null
    );
  }

  getSelectedElements(): readonly Element[] {
    return this.selectedElements;
  }

  /** The one that was selected last. */
  getSelectedElement(): Element | null {
    return this.selectedElements.at(-1) ?? null;
  }

  isSelectedElement(element: Element): boolean {
    return this.selectedElements.includes(element);
  }

  /** A caller that defers has to call `finishSelection` after the last element. */
  selectElement(element: Element, defer = false): this {
    if (!element.isSelectable() || this.isSelectedElement(element) || !this.findViewPageOf(element))
      return this;
    this.selectedElements = [...this.selectedElements, element];
    return defer ? this : this.finishSelection();
  }

  setSelectedElements(elements: readonly Element[]): this {
    const former = this.selectedElements;
    this.selectedElements = [];
    for (const element of elements) this.selectElement(element, true);
    if (!haveSameMembers(former, this.selectedElements)) return this.finishSelection();
    this.selectedElements = former;
    return this;
  }

  /** For what a command has added: a list's next photo fills an empty frame rather than take its place. */
  selectResult(elements: readonly Element[]): this {
    this.setSelectedElements(elements);
    this.result = this.getSelectedElement();
    return this;
  }

  clearSelectedElements(): this {
    return this.setSelectedElements([]);
  }

  finishSelection(): this {
    this.result = null;
    this.followSelectedElement();
    this.hud.setup();
    this.updateActions();
    this.onElementSelectionChanged().trigger(this.selectedElements);
    this.onEditablePictureSelected().trigger(this.getEditablePicture());
    this.onApplyPicturesChanged().trigger(null);
    return this;
  }

  private followSelectedElement(): void {
    const element = this.getSelectedElement();
    if (element) this.setSelectedPage(this.findViewPageOf(element) ?? this.selectedPage);
  }

  getSelectedPage(): ViewPage | null {
    return this.selectedPage;
  }

  setSelectedPage(viewPage: ViewPage | null): this {
    if (viewPage === this.selectedPage) return this;
    this.selectedPage = viewPage;
    this.updateActions();
    this.onPageSelectionChanged().trigger(viewPage);
    this.onApplyPicturesChanged().trigger(null);
    return this.redraw();
  }

  getClipboard(): readonly Element[] {
    return this.clipboard;
  }

  setClipboard(elements: readonly Element[]): void {
    this.clipboard = elements.map((element) => element.clone());
    this.updateActions();
  }

  /** Whether a command is still loading. Those that are handed over meanwhile are dropped. */
  isBusy(): boolean {
    return this.commandManager.isBusy();
  }

  whenIdle(): Promise<void> {
    return this.commandManager.whenIdle();
  }

  doCommand(command: nuvel.Command): this {
    if (command !== this.reusableCommand && command !== this.hud.getCommand())
      this.finishPendingCommands();
    this.commandManager.doCommand(command);
    if (!command.isFinalized()) this.onSelectedElementChanged().trigger(null);
    return this.redraw();
  }

  /** For what must not be lost: a command that is still loading would have others dropped. */
  doWhenIdle(change: () => unknown): void {
    if (!this.isBusy()) change();
    else this.whenIdle().then(() => this.isDestroyed() || this.doWhenIdle(change));
  }

  doCommandWithAutoLayout(command: nuvel.Command): this {
    return this.doCommand(new WithAutoLayoutCommand(this, command));
  }

  /** A command that is still open would later run again from its own start, and throw back what came between. */
  finishPendingCommands(): void {
    this.hud.finishCommand();
    this.finalizeReusableCommand();
  }

  canUndo(): boolean {
    return this.commandManager.canUndo() || this.reusableCommand !== null;
  }

  canRedo(): boolean {
    return this.commandManager.canRedo() && this.reusableCommand === null;
  }

  /** The one that would be undone next. */
  getLastCommand(): nuvel.Command | null {
    return this.reusableCommand ?? this.commandManager.getLastCommand();
  }

  undo(): void {
    this.finishPendingCommands();
    this.commandManager.undo();
  }

  redo(): void {
    this.finishPendingCommands();
    this.commandManager.redo();
  }

  /** Lets small changes that follow each other closely share one command, and so one undo step. */
  doReusableCommand<C extends nuvel.Command>(
    fits: (command: nuvel.Command) => command is C,
    create: () => C,
    update: (command: C) => void,
  ): void {
    if (this.isBusy()) return;
    const open = this.reusableCommand;
    const reused = open && fits(open) ? open : null;
    if (!reused) this.finishPendingCommands();
    const command = reused ?? create();
    this.reusableCommand = command;
    update(command);
    this.doCommand(command);
    this.updateActions();
    window.clearTimeout(this.reusableTimer);
    this.reusableTimer = window.setTimeout(() => this.finalizeReusableCommand(), REUSE_TIME);
  }

  finalizeReusableCommand(): void {
    const command = this.reusableCommand;
    if (!command) return;
    window.clearTimeout(this.reusableTimer);
    this.reusableCommand = null;
    command.finalize();
    this.commandManager.doCommand(command);
  }

  moveElementsByPixels(dx: number, dy: number): void {
    const { selectedElements: elements, selectedPage } = this;
    if (
      !selectedPage ||
      elements.length === 0 ||
      !elements.every((element) => element.isMoveAllowed())
    )
      return;
    this.doReusableCommand(
      (command): command is MoveElementsCommand =>
        command instanceof MoveElementsCommand && haveSameMembers(command.getElements(), elements),
      () => new MoveElementsCommand(this, elements),
      (command) =>
        command.setTranslation(
          command.getTranslationX() + dx / this.getZoom(),
          command.getTranslationY() + dy / this.getZoom(),
          selectedPage.getPage(),
        ),
    );
  }

  /**
   * Goes on with the page as it is by then: the composition may have been replaced while loading. An open dialog is
   * waited for, since a new layout would take away the text or photo that it is about. While a command loads by
   * itself, the editor drops all others.
   */
  afterLoading<T>(
    loading: Promise<T>,
    page: Page,
    proceed: (loaded: T, page: Page) => void,
  ): Promise<void> {
    const item = this.getCartItem();
    return loading.then(
      async (loaded) => {
        await nuvel.ui.Popup.whenNoneIsModal();
        if (!this.isDestroyed()) await this.whenIdle();
        if (this.isDestroyed() || this.getCartItem() !== item) return;
        const current = this.getComposition()
          ?.getPages()
          .find((each) => each.getId() === page.getId());
        if (current) proceed(loaded, current);
      },
      (error) => {
        console.warn("Unable to load what was to be put on the page:", error);
        if (!this.isDestroyed()) showFailureToast("qem.composer.loadingFailed");
      },
    );
  }

  getPictures(): Picture[] {
    return [...new Set(this.getComposition()?.getPictures())];
  }

  private findSelectedFrame(pictures: readonly Picture[]): PictureElement | null {
    const element = this.getSelectedElement();
    const isFrame =
      pictures.length === 1 &&
      element instanceof PictureElement &&
      element.isSetPictureAllowed() &&
      !element.isBackground();
    return isFrame ? element : null;
  }

  /** Whether the editor has selected it for the last of some photos, and the next has a place elsewhere. */
  private isDone(frame: PictureElement): boolean {
    const frames = this.getComposition()?.getPictureElements() ?? [];
    const hasRoom = frame.getPage()?.isAddPictureAllowed() || frames.some((each) => each.isEmpty());
    return frame === this.result && !frame.isEmpty() && hasRoom;
  }

  canApplyPictures(pictures: readonly Picture[]): boolean {
    const page = this.selectedPage?.getPage();
    return (
      this.findSelectedFrame(pictures) !== null ||
      (pictures.length > 0 && page !== undefined && takesPictures(page))
    );
  }

  applyPictures(pictures: readonly Picture[]): void {
    this.doWhenIdle(() => {
      const frame = this.findSelectedFrame(pictures);
      const page = this.selectedPage?.getPage();
      if (frame && !this.isDone(frame)) {
        const isNew = frame.isEmpty();
        this.doCommand(new SetPictureCommand(this, frame, pictures[0]));
        if (isNew) this.selectResult([frame]);
      } else if (page) {
        this.putPicturesOn(page, pictures, frame !== null || pictures.length > 1);
      }
    });
  }

  private putPicturesOn(page: Page, pictures: readonly Picture[], isSeries = false): void {
    this.finishPendingCommands();
    this.doCommand(createPicturesCommand(this, page, pictures, isSeries));
  }

  /** Offset and size are those of the dragged image, in screen pixels. */
  dropPicturesOnPage(
    pictures: readonly Picture[],
    page: Page,
    position: nuvel.Point,
    offset?: nuvel.Point | null,
    size?: nuvel.Dimension | null,
  ): void {
    if (pictures.length !== 1 || !page.isAddPictureAllowed() || layouter.getPageLayouter(page)) {
      this.putPicturesOn(page, pictures);
      return;
    }
    const scale = 1 / this.getZoom();
    const centre = size && offset ? position.add(offset.scale(scale)) : position;
    this.doCommand(new AddPictureCommand(this, pictures[0], page, centre, size?.scale(scale)));
  }

  /** What picture lists offer in their context menus. */
  getPictureActions(): UsePictureAsBackgroundAction[] {
    const hasOnePage = this.getComposition()?.getPageCount() === 1;
    return [...this.actions.values()]
      .filter((action) => action instanceof UsePictureAsBackgroundAction)
      .filter(
        (action) => !hasOnePage || action instanceof UsePictureAsBackgroundOnSinglePageAction,
      );
  }

  /** Returns a promise when the layout has to be loaded first. */
  applyLayout(
    layout: PageLayout | qem.resources.PageLayoutInfo | string,
    page = this.selectedPage?.getPage(),
  ): Promise<void> | undefined {
    if (!page) throw new nuvel.IllegalStateError("No page selected");
    if (!page.isApplyLayoutAllowed() && !this.layoutExportActive) {
      throw new nuvel.IllegalStateError("Applying page layout is not allowed on this page");
    }
    const apply = (loaded: PageLayout, target: Page) =>
      this.doCommand(new ApplyLayoutCommand(this, target, loaded));
    if (typeof layout === "string")
      return this.afterLoading(qem.resources.resources.loadPageLayout(layout), page, apply);
    if (layout instanceof qem.resources.PageLayout) {
      apply(layout, page);
      return undefined;
    }
    if (!layout.isChained()) return this.afterLoading(layout.loadResource(), page, apply);
    const create = () => new ApplyChainedLayoutCommand(this, layout);
    return this.afterLoading(create().load(), page, () => this.doCommand(create()));
  }

  /** Null removes the selection's effects. Without a selection a new empty frame gets the effect. */
  applyDecoEffect(group: qem.resources.DecoEffectGroup | null): void {
    const elements = this.selectedElements;
    if (elements.length > 0) {
      if (!this.isApplyDecoEffectAllowed(elements))
        throw new nuvel.IllegalStateError("Applying deco effect is not allowed on this selection");
      const commands = elements.map(
        (element) => new ApplyDecoEffectCommand(this, element as PictureElement, group),
      );
      this.doCommand(new nuvel.CommandGroup(commands, true));
      return;
    }
    const page = this.selectedPage?.getPage();
    if (!page?.isAddPictureAllowed())
      throw new nuvel.IllegalStateError("Adding pictures is not allowed on this selection");
    this.doCommandWithAutoLayout(new AddEmptyPictureCommand(this, page, null, null, group));
  }

  changeOptions(options: Readonly<Record<string, string>>): void {
    this.doWhenIdle(() => {
      const item = this.getCartItem();
      if (!item) return;
      this.finishPendingCommands();
      const last = this.commandManager.getLastCommand();
      this.doCommand(new ChangeOptionsCommand(item, options, last));
    });
  }

  private hasPage(test: (page: Page) => boolean): boolean {
    return this.getComposition()?.getPages().some(test) ?? false;
  }

  isSetBackgroundAllowed(): boolean {
    return this.hasPage((page) => page.isSetBackgroundAllowed());
  }

  isAddClipartAllowed(): boolean {
    return this.hasPage((page) => page.isAddClipartAllowed());
  }

  isApplyLayoutAllowed(): boolean {
    return this.hasPage((page) => this.layoutExportActive || page.isApplyLayoutAllowed());
  }

  isApplyDecoEffectsAllowed(): boolean {
    return this.hasPage((page) => page.isAddPictureAllowed());
  }

  isApplyDecoEffectAllowed(elements: readonly Element[]): boolean {
    return (
      elements.length > 0 &&
      elements.every(
        (each) =>
          each instanceof PictureElement &&
          !each.isBackground() &&
          each.getPage()?.isAddPictureAllowed(),
      )
    );
  }

  isCustomLayoutAllowed(): boolean {
    return this.hasPage(
      (page) =>
        this.layoutExportActive || (page.isApplyLayoutAllowed() && page.isAddPictureAllowed()),
    );
  }

  isLayoutExportActive(): boolean {
    return this.layoutExportActive;
  }

  /** Without the kinds that the shop ignores. */
  getProblems(): Problem[] {
    return (
      this.getComposition()
        ?.getValidator()
        .getProblems(true)
        .filter((problem) => !validation.isIgnored(problem)) ?? []
    );
  }

  hasProblems(): boolean {
    return this.getProblems().length > 0;
  }

  hasErrors(): boolean {
    return this.getProblems().some((problem) => problem.isError());
  }

  /** Turns to the problem's page and selects its element. */
  focusProblem(problem: Problem): void {
    const isOfElement = problem instanceof validation.ElementProblem;
    const page =
      isOfElement || problem instanceof validation.PageProblem ? problem.getPage() : null;
    if (!page || page.getComposition() !== this.getComposition()) return;
    const viewPage = page.getViewPage(this.getView()) ?? page.getViewPage();
    if (!viewPage) return;
    this.setView(viewPage.getView())
      .setSelectedElements(isOfElement ? [problem.getElement()] : [])
      .setSelectedPage(viewPage);
  }

  /** Those of the shown view that are drawn with a warning icon. */
  getWarningElements(): Element[] {
    const elements =
      this.getView()
        ?.getPages()
        .flatMap((page) => page.getElements()) ?? [];
    return elements.filter((element) => element.getValidator().hasProblems());
  }

  markResourceAsRecentlyUsed(resource: UsedResource): void {
    this.recentlyUsed?.mark(resource);
  }

  markPictureElementAsRecentlyUsed(element: PictureElement): void {
    this.recentlyUsed?.markPictureElement(element);
  }

  markLayoutContentAsRecentlyUsed(source: Page | PageLayout): void {
    this.recentlyUsed?.markContent(source);
  }

  markAllResourcesAsRecentlyUsed(): void {
    this.recentlyUsed?.markAll();
  }

  /** For the next new text. */
  storeTextProperties(font: nuvel.Font, color: nuvel.Color): void {
    this.textProperties = { font, color };
  }

  getStoredTextProperties(): TextProperties | null {
    return this.textProperties;
  }

  /** The selected photo. */
  getEditablePicture(): PictureElement | null {
    const element = this.getSelectedElement();
    return element instanceof PictureElement && !element.isEmpty() ? element : null;
  }

  getPictureEditor(): PictureEditor | null {
    return nuvel.isDestroyed(this.pictureEditor) ? null : this.pictureEditor;
  }

  setPictureEditor(pictureEditor: PictureEditor | null): void {
    this.pictureEditor = pictureEditor;
    this.updateActions();
  }

  getPicturePreview(): EditablePictureViewer | null {
    return nuvel.isDestroyed(this.picturePreview) ? null : this.picturePreview;
  }

  setPicturePreview(preview: EditablePictureViewer | null): void {
    this.picturePreview = preview;
  }

  getViewSorter(): ViewSorter | null {
    return this.viewSorter;
  }

  setViewSorter(viewSorter: ViewSorter | null): void {
    this.viewSorter = viewSorter;
  }

  openContextMenu(event: PointerEvent, target: unknown): void {
    this.hud.finishCommand();
    this.activeContextMenu?.close();
    const menu = createContextMenu(this, target);
    this.activeContextMenu = menu;
    menu.onClose().add(() => {
      if (!this.isDestroyed()) this.activeContextMenu = null;
      // The chosen entry is still at work.
      nuvel.queue(menu.destroy, menu);
    });
    menu.open(event.getX(), event.getY());
  }

  private openMenuAtPointer(event: PointerEvent): void {
    const [element, viewPage] = [this.findElement(event), this.findViewPage(event)];
    if (!element) this.clearSelectedElements().setSelectedPage(viewPage ?? this.selectedPage);
    else if (!this.isSelectedElement(element)) this.setSelectedElements([element]);
    if (this.getView()) this.openContextMenu(event, element ?? viewPage);
  }

  /** A modifier key adds to the selection, or takes from it. */
  private selectByPointer(event: PointerEvent, element: Element): void {
    this.result = null;
    if (event.getModifiers() === 0) this.setSelectedElements([element]);
    else if (!this.isSelectedElement(element)) this.selectElement(element);
    else this.setSelectedElements(this.selectedElements.filter((other) => other !== element));
  }

  override isScrollLock(): boolean {
    return super.isScrollLock() || this.hud.isBusy();
  }

  /** The overlay has seen the pointer before, and started a gesture if it is on a handle. */
  protected override handlePointerDown(down: nuvel.ui.events.PointerDownEvent): void {
    // Keys are for the design now, no longer for the field that was used last.
    this.element.focus({ preventScroll: true });
    if (down.getButton() === SECONDARY_BUTTON) {
      nuvel.ui.events.Event.PREVENT_AND_STOP(down);
      this.openMenuAtPointer(down);
      return;
    }
    // A mouse takes hold of an element at once. A finger taps it first, and so stays free to scroll.
    const element =
      down.isMouse() && down.getModifiers() === 0 && !this.hud.isBusy()
        ? this.findElement(down)
        : null;
    if (element?.isMoveAllowed() && down.getButton() === 0) {
      this.setSelectedElements([element]);
      this.hud.handlePointerDown(down);
    }
    super.handlePointerDown(down);
  }

  protected override handleTap(tap: PointerEvent): void {
    if (tap.getButton() === 0 && !this.hud.isOnGrip(tap)) super.handleTap(tap);
  }

  protected override handleDoubleTap(tap: PointerEvent): void {
    const element = tap.getButton() === 0 ? this.findElement(tap) : null;
    if (!(element instanceof TextElement || element instanceof PictureElement)) {
      super.handleDoubleTap(tap);
      return;
    }
    this.setSelectedElements([element]);
    this.getAction(element instanceof TextElement ? "editText" : "editPicture").execute();
    nuvel.ui.events.Event.PREVENT_AND_STOP(tap);
  }

  protected override handleHold(down: PointerEvent): void {
    super.handleHold(down);
    const isResting = down.getPointerCount() === 1 && !down.getContext()?.getAttribute(HAS_MOVED);
    if (!down.isMouse() && isResting && !this.hud.isOnGrip(down)) this.openMenuAtPointer(down);
  }

  protected override handlePinch(...args: Parameters<Viewer["handlePinch"]>): void {
    this.hud.finishCommand();
    super.handlePinch(...args);
  }

  override destroy(): void {
    this.finishPendingCommands();
    this.activeContextMenu?.close();
    qem.runtime.Runtime.get().onOnlineStateChange().remove(this.revalidate, this);
    super.destroy();
  }
}

function haveSameMembers(a: readonly Element[], b: readonly Element[]): boolean {
  return a.length === b.length && a.every((element, i) => element === b[i]);
}
