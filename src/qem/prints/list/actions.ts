import { ListBoundAction } from "../../media/actions/list-bound-action";
import type { EditablePictureViewer, PictureEditor } from "../../picedit";
import type { TroubleShooter } from "../troubleshooter/trouble-shooter";
import { getPaperShape } from "../validation/sizes";
import { RemovePrintsCommand } from "./commands";
import type { PrintList } from "./print-list";

/** Named by the message of its key, and updated with the list's prints and selection. */
abstract class PrintListAction extends ListBoundAction<PrintList> {
  constructor(list: PrintList, key: string) {
    super(list);
    this.setName(nuvel.message(`qem.prints.actions.${key}`));
  }

  override update(): void {
    this.setEnabled(this.list.getSelectionCount() > 0);
  }
}

abstract class HistoryAction extends nuvel.ui.Action {
  constructor(
    protected readonly manager: nuvel.CommandManager,
    key: string,
  ) {
    super(nuvel.message(`qem.prints.actions.${key}`));
    manager.onChanged().add(this.update, this);
  }
}

export class UndoAction extends HistoryAction {
  static {
    nuvel.register(this, "qem.prints.actions.UndoAction");
  }

  constructor(manager: nuvel.CommandManager) {
    super(manager, "undo");
  }

  override update(): void {
    this.setEnabled(this.manager.canUndo());
  }

  override execute(): void {
    this.manager.undo();
    super.execute();
  }
}

export class RedoAction extends HistoryAction {
  static {
    nuvel.register(this, "qem.prints.actions.RedoAction");
  }

  constructor(manager: nuvel.CommandManager) {
    super(manager, "redo");
  }

  override update(): void {
    this.setEnabled(this.manager.canRedo());
  }

  override execute(): void {
    this.manager.redo();
    super.execute();
  }
}

export class RemovePrintsAction extends PrintListAction {
  static {
    nuvel.register(this, "qem.prints.actions.RemovePrintsAction");
  }

  constructor(
    list: PrintList,
    private readonly all: boolean,
  ) {
    super(list, all ? "removeAllPrints" : "removeSelectedPrints");
  }

  override update(): void {
    this.setEnabled((this.all ? this.list.getItemCount() : this.list.getSelectionCount()) > 0);
  }

  override execute(): void {
    const { list } = this;
    list.doCommand(
      new RemovePrintsCommand(list, this.all ? list.getValues() : list.getSelectedPrints()),
    );
    super.execute();
  }
}

/** Tells whether there is anything to order. The page does the ordering, since it has questions to ask first. */
export class AddToCartAction extends PrintListAction {
  static {
    nuvel.register(this, "qem.prints.actions.AddToCartAction");
  }

  constructor(list: PrintList) {
    super(list, "addToCart");
  }

  override update(): void {
    this.setEnabled(this.list.getPrints().getTotalQuantity() > 0);
  }
}

/** `onExecute` passes the progress of an upload, for whoever shows it. */
export class SaveAction extends PrintListAction {
  static {
    nuvel.register(this, "qem.prints.actions.SaveAction");
  }

  constructor(
    list: PrintList,
    private readonly upload: boolean,
  ) {
    super(list, "save");
  }

  override update(): void {
    this.setEnabled(this.list.getPrints().getTotalQuantity() > 0);
  }

  override execute(): void {
    const { list } = this;
    const announce = () => list.isDestroyed() || list.trigger("saved");
    if (this.upload) {
      this.onExecute().trigger(list.getPrints().upload(announce));
    } else {
      super.execute();
      list.getPrints().save(announce);
    }
  }
}

export class SetupEditablePicturePreviewAction extends PrintListAction {
  static {
    nuvel.register(this, "qem.prints.actions.SetupEditablePicturePreviewAction");
  }

  private preview: EditablePictureViewer | null = null;

  constructor(list: PrintList) {
    super(list, "preview");
  }

  setEditablePicturePreview(preview: EditablePictureViewer | null): void {
    this.preview = preview;
  }

  /** Gives the preview, if there is one, the print that was selected last. */
  feed(): void {
    const print = this.list.getSelectedValue();
    if (!print || !this.preview || this.preview.isDestroyed()) return;
    const [item, isFixed] = [print.getPhotoCartItem(), !print.isVariableFormat()];
    this.preview.setFixedSize(getPaperShape(print), true);
    // Rounded to pixels, a smaller copy of a panorama would leave white lines on its paper.
    this.preview.setup(item, isFixed, !isFixed || print.isCropDefaultOrActive());
  }

  override execute(): void {
    if (!this.preview) throw new nuvel.IllegalStateError("No editablePicturePreview defined");
    const print = this.list.getSelectedValue();
    if (!print) return;
    this.feed();
    this.list.onShowPicturePreview().trigger(print);
    super.execute();
  }
}

export class PrintPreviewAction extends PrintListAction {
  static {
    nuvel.register(this, "qem.prints.actions.PrintPreviewAction");
  }

  constructor(
    list: PrintList,
    private readonly singleMode = false,
  ) {
    super(list, "preview");
    this.update();
  }

  override update(): void {
    const count = this.list.getSelectionCount();
    this.setEnabled(this.singleMode ? count === 1 : count > 0);
  }

  override execute(): void {
    const print = this.list.getSelectedValue();
    if (!print) return;
    this.list.onShowPicturePreview().trigger(print.getPicture());
    super.execute();
  }
}

export class SetupPictureEditorAction extends PrintListAction {
  static {
    nuvel.register(this, "qem.prints.actions.SetupPictureEditorAction");
  }

  private editor: PictureEditor | null = null;

  constructor(list: PrintList) {
    super(list, "editPicture");
  }

  setPictureEditor(editor: PictureEditor | null): void {
    this.editor = editor;
  }

  /** Gives the editor, if there is one, the print that was selected last. */
  feed(): void {
    if (!this.editor?.isDestroyed()) this.editor?.setup(this.list.getEditablePicture());
  }

  override execute(): void {
    this.feed();
    super.execute();
  }
}

/** `onExecute` passes the picture to edit. */
export class EditPictureAction extends PrintListAction {
  static {
    nuvel.register(this, "qem.prints.actions.EditPictureAction");
  }

  constructor(list: PrintList) {
    super(list, "editPicture");
  }

  override update(): void {
    this.setEnabled(this.list.getSelectionCount() === 1);
  }

  override execute(): void {
    const picture = this.list.getEditablePicture();
    if (picture) this.onExecute().trigger(picture);
  }
}

/** Tells whether there are prints to set. The screen opens its dialog. */
export class PrintSettingsAction extends PrintListAction {
  static {
    nuvel.register(this, "qem.prints.actions.PrintSettingsAction");
  }

  constructor(list: PrintList) {
    super(list, "printSettings");
  }
}

/** Loads the troubleshooter with the problems of the whole order, or of the selected prints. */
export class SetupTroubleShooterAction extends PrintListAction {
  static {
    nuvel.register(this, "qem.prints.actions.SetupTroubleShooterAction");
  }

  constructor(
    list: PrintList,
    private troubleShooter: TroubleShooter | null,
    private readonly all: boolean,
  ) {
    super(list, "troubleShooter");
  }

  setTroubleShooter(troubleShooter: TroubleShooter | null): void {
    this.troubleShooter = troubleShooter;
  }

  private getProblems(): nuvel.validation.Problem[] {
    const { list } = this;
    return this.all
      ? list.getPrints().getValidator().getProblems(true)
      : list.getSelectedProblems();
  }

  override update(): void {
    this.setEnabled(this.getProblems().length > 0);
  }

  override execute(): void {
    if (!this.troubleShooter) throw new nuvel.IllegalStateError("No TroubleShooter defined");
    this.troubleShooter.setup(this.getProblems(), this.all);
    super.execute();
  }
}
