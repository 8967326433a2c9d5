import type { DragContext } from "@/nuvel/ui/drag/drag-context";
import { PictureList } from "../../media";
import type { EditablePictureViewer, PictureEditor } from "../../picedit";
import type { OptionChoice } from "../../records/values";
import { FormatOptions } from "../model/format-options";
import type { Print } from "../model/print";
import { type Prints, prints } from "../model/prints";
import type { TroubleShooter } from "../troubleshooter/trouble-shooter";
import {
  AddToCartAction,
  EditPictureAction,
  PrintSettingsAction,
  RedoAction,
  RemovePrintsAction,
  SaveAction,
  SetupEditablePicturePreviewAction,
  SetupPictureEditorAction,
  SetupTroubleShooterAction,
  UndoAction,
} from "./actions";
import { AddPicturesCommand, MovePrintsCommand } from "./commands";
import { PrintListItem } from "./print-list-item";
import { PrintsProductOption } from "./prints-product-option";
import "./print-list.css";

type Picture = nuvel.io.Picture;

const TROUBLESHOOTER_ACTIONS = ["setupTroubleShooterAll", "setupTroubleShooterSelected"];

/**
 * Shows the prints of the order's current container, and offers the actions of the prints screens. Its commands
 * change the order, and it follows the order.
 *
 * Named events: "printsInitialized", "printsContainerChanged", "listChanged" (also for quantities, options and other
 * containers), "printsContainerCreated", "printsContainerRemoved", "printsAdded", "printAdded", "saved" and
 * "needPrintsContainer".
 */
export class PrintList extends PictureList<Print> {
  static {
    nuvel.register(this, "qem.prints.PrintList");
  }

  private readonly commandManager = new nuvel.CommandManager();
  private readonly previewAction = new SetupEditablePicturePreviewAction(this);
  private readonly pictureEditorAction = new SetupPictureEditorAction(this);
  private troubleShooter: TroubleShooter | null = null;

  constructor(element?: HTMLElement | string | null) {
    super(element);
    this.setDragEnabled(false);
    this.onDragOver().add(this.handleDragOver, this);
    this.onDragDrop().add(this.handleDrop, this);
    this.onSelectionChanged().add(this.feedComponents, this);
    this.followOrder();
    this.createActions();

    const tag = this.getData("productTag");
    if (tag) this.setProductTag(tag).done();
    this.setPictureEditor(nuvel.ui.get<PictureEditor>(this.getData("pictureEditor")));
    this.setPicturePreview(nuvel.ui.get<EditablePictureViewer>(this.getData("picturePreview")));
    const troubleShooter = nuvel.ui.get(this.getData("troubleShooter"));
    if (troubleShooter) this.setTroubleShooter(troubleShooter as unknown as TroubleShooter);
  }

  private followOrder(): void {
    const forgetHistory = () => this.commandManager.clear();
    const announceStart = () => {
      this.showContainer();
      this.trigger("printsInitialized", prints);
    };
    prints
      .on("initialized", announceStart, this)
      .on("defaultPrintsContainerChanged", this.showContainer, this)
      .on("printsChanged", this.showChanges, this);
    for (const type of ["printsContainerCreated", "printsContainerRemoved"]) {
      prints.on(type, (_, subject) => this.trigger(type, subject), this);
    }
    // The commands remember prints and containers, which these changes take away or add to.
    prints.on("printsContainerRemoved", forgetHistory, this);
    prints.onPrintChangedId().add(this.handleChangedId, this);
    prints.onPrintsImported().add(this.handleImport, this);
  }

  private createActions(): void {
    const removeSelected = new RemovePrintsAction(this, false);
    const removeAll = new RemovePrintsAction(this, true);
    const actions = {
      undo: new UndoAction(this.commandManager),
      redo: new RedoAction(this.commandManager),
      removeSelectedPrints: removeSelected,
      removeSelectedPictures: removeSelected,
      removeAllPrints: removeAll,
      removeAllPictures: removeAll,
      save: new SaveAction(this, false),
      uploadAndSave: new SaveAction(this, true),
      addToCart: new AddToCartAction(this),
      editablePicturePreview: this.previewAction,
      setupPictureEditor: this.pictureEditorAction,
      editPicture: new EditPictureAction(this),
      printSettings: new PrintSettingsAction(this),
      setupTroubleShooterAll: new SetupTroubleShooterAction(this, null, true),
      setupTroubleShooterSelected: new SetupTroubleShooterAction(this, null, false),
    };
    for (const [name, action] of Object.entries(actions)) {
      this.actions.set(name, action);
      action.update();
    }
  }

  protected override createItemComponent(): PrintListItem {
    return new PrintListItem(this);
  }

  protected override getSortOrderKey(): string {
    return "qem.prints.PrintList.sortOrder";
  }

  /** A print's own id changes with its settings. */
  protected override getValueId(print: Print): unknown {
    return print;
  }

  override getPictureOf(print: Print): Picture {
    return print.getPicture();
  }

  /** In all formats. */
  getAllPictures(): Picture[] {
    return prints.getAllPrints().map((print) => print.getPicture());
  }

  /** Triggered with their number. */
  onPrintsMoved(): nuvel.ListenerList<number> {
    return nuvel.listOf(this, "onPrintsMoved");
  }

  getPrints(): Prints {
    return prints;
  }

  /** Rejects when the formats or the prints of the cart can't be loaded. */
  setProductTag(tag: string): Promise<void> {
    return prints.setProductTag(tag);
  }

  setCart(cart: qem.cart.Cart | null): void {
    prints.setCart(cart);
  }

  doCommand(command: nuvel.Command): void {
    this.commandManager.doCommand(command);
  }

  getSelectedPrints(): Print[] {
    return this.getSelectedValues();
  }

  getSelectedProblems(): nuvel.validation.Problem[] {
    return this.getSelectedPrints().flatMap((print) => print.getValidator().getProblems());
  }

  /** Of the print that was selected last. */
  getEditablePicture(): qem.cart.PhotoCartItem | null {
    return this.getSelectedValue()?.getPhotoCartItem() ?? null;
  }

  getTroubleShooter(): TroubleShooter | null {
    return this.troubleShooter;
  }

  setTroubleShooter(troubleShooter: TroubleShooter): void {
    this.troubleShooter = troubleShooter;
    troubleShooter.setPrintList(this);
    for (const name of TROUBLESHOOTER_ACTIONS) {
      const action = this.getAction(name);
      if (!(action instanceof SetupTroubleShooterAction)) {
        throw new nuvel.IllegalStateError(`No troubleshooter action available: ${name}`);
      }
      action.setTroubleShooter(troubleShooter);
    }
  }

  setPictureEditor(editor: PictureEditor | null): void {
    this.pictureEditorAction.setPictureEditor(editor);
  }

  setPicturePreview(preview: EditablePictureViewer | null): void {
    this.previewAction.setEditablePicturePreview(preview);
  }

  private feedComponents(): void {
    this.pictureEditorAction.feed();
    this.previewAction.feed();
  }

  private showContainer(): void {
    this.setValues(prints.getDefaultPrintsContainer()?.getPrints() ?? []);
    this.element.scrollTop = 0;
    this.trigger("printsContainerChanged");
    this.announceChanges();
  }

  private showChanges(): void {
    const container = prints.getDefaultPrintsContainer();
    const gone = this.getValues().filter((print) => print.getPrintsContainer() !== container);
    if (gone.length > 0) this.removeValues(gone);
    this.addValues(container?.getPrints() ?? []);
    this.updateAll();
    this.announceChanges();
  }

  private announceChanges(): void {
    for (const action of this.actions.values()) action.update();
    this.trigger("listChanged");
  }

  private handleChangedId(event: qem.prints.events.PrintChangedIdEvent): void {
    if (event.isMerged()) this.commandManager.clear();
  }

  private handleImport(): void {
    this.commandManager.clear();
  }

  /** Without a container the screen is asked for one, and brings the pictures back with it. */
  override applyPictures(pictures: readonly Picture[]): void {
    if (pictures.length === 0) return;
    if (prints.getDefaultPrintsContainer()) this.doCommand(new AddPicturesCommand(this, pictures));
    else this.trigger("needPrintsContainer", this, pictures);
  }

  private handleDragOver(event: nuvel.ui.events.DragEvent): void {
    const context = event.getDragContext() as DragContext;
    if (context.getData("qem.pictures") || context.hasFiles()) context.accept();
  }

  private handleDrop(event: nuvel.ui.events.DragEvent): void {
    const context = event.getDragContext() as DragContext;
    const pictures = context.getData<readonly Picture[]>("qem.pictures");
    if (pictures) this.applyPictures(pictures);
    else this.addFiles(context.getFiles()).done();
    context.complete();
  }

  private async addFiles(files: readonly unknown[]): Promise<void> {
    const pictures = await qem.io.fileSystem.createPictures(files);
    if (!this.isDestroyed()) this.applyPictures(pictures);
  }

  /** Makes it the current one, whether it is new or not. */
  createPrintsContainer(
    formatId: number | string,
    optionValues?: OptionChoice | null,
    pictures?: readonly Picture[] | null,
  ): void {
    prints.setDefaultPrintsContainer(
      prints.requireFormat(formatId).getPrintsContainer(optionValues),
    );
    this.applyPictures(pictures ?? []);
  }

  changePrintsContainer(containerId: string): void {
    const container = prints.getPrintsContainerById(containerId);
    if (!container) throw new nuvel.IllegalArgumentError(`No prints container ${containerId}`);
    prints.setDefaultPrintsContainer(container);
  }

  /** With its prints. */
  removeDefaultPrintsContainer(): void {
    const container = prints.getDefaultPrintsContainer();
    container?.getFormat().removePrintsContainer(container);
  }

  /** The selected ones. */
  movePrints(formatId: number | string, optionValues?: OptionChoice | null): void {
    const format = prints.requireFormat(formatId);
    this.doCommand(new MovePrintsCommand(this, this.getSelectedPrints(), format, optionValues));
  }

  /** The options that may differ from print to print, across the selected ones; none without a selection. */
  getPrintsOptionsList(): PrintsProductOption[] {
    const selected = this.getSelectedPrints();
    const options = selected[0]?.getPrintsContainer()?.getOptions();
    return (options?.getSelectedOptionsList(FormatOptions.PRINT_SPECIFIC) ?? []).map(
      (option) => new PrintsProductOption(option, selected),
    );
  }

  setPrintsOptions(values: OptionChoice): void {
    const selected = this.getSelectedPrints();
    prints.update(() => {
      for (const print of selected) print.setOptions(values);
    });
  }

  override destroy(): void {
    prints.off("", undefined, this).off("validationChanged");
    prints.onPrintChangedId().remove(this.handleChangedId, this);
    prints.onPrintsImported().remove(this.handleImport, this);
    prints.reset();
    this.troubleShooter?.setPrintList(null);
    const names = ["editablePicturePreview", "setupPictureEditor", "editPicture"];
    for (const name of [...TROUBLESHOOTER_ACTIONS, ...names]) this.getAction(name)?.destroy();
    super.destroy();
  }
}
