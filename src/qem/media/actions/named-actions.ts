import type { PictureList } from "../picture-list";
import { ListBoundAction } from "./list-bound-action";

/** Which pictures of its list an action is about. */
type Scope = "all" | "selected" | "selectedOrAll";

const takesSelection = (list: PictureList<unknown>, scope: Scope) =>
  scope === "selected" || (scope === "selectedOrAll" && list.getSelectionCount() > 0);

const getPictures = (list: PictureList<unknown>, scope: Scope) =>
  takesSelection(list, scope) ? list.getSelectedPictures() : list.getPictures();

/**
 * Photos come in several goes: taking all, selected or not, adds those that the consumer lacks. When it has them all,
 * the selected ones come once more, or without a selection each.
 */
const getPicturesToAdd = (list: PictureList<unknown>, scope: Scope) => {
  const elsewhere = list.getPickedElsewhere();
  const shown = getPictures(list, scope);
  const pictures = [...elsewhere, ...shown];
  if (shown.length === 0 || shown.length < list.getItemCount()) return pictures;
  return [...list.getMissing(pictures, [...elsewhere, ...getPictures(list, "selectedOrAll")])];
};

export class AddPicturesToConsumerAction extends ListBoundAction {
  static {
    nuvel.register(this, "qem.media.actions.AddPicturesToConsumerAction");
  }

  constructor(
    list: PictureList<unknown>,
    private readonly scope: Scope,
  ) {
    super(list);
    this.update();
  }

  override update(): void {
    const { list, scope } = this;
    const pictures = getPicturesToAdd(list, scope);
    const consumer = list.getPictureConsumer();
    const isTaken = !!consumer && (consumer.canApplyPictures?.(pictures) ?? true);
    const key = takesSelection(list, scope) ? "addSelected" : "addAll";
    this.setName(nuvel.message(`qem.media.addToPicureConsumer.${key}`, pictures.length));
    // Whoever selects some photos needn't wait for the others.
    const isWaiting = list.hasClass("reading") && !takesSelection(list, scope);
    this.setEnabled(pictures.length > 0 && isTaken && !isWaiting);
  }

  override execute(): void {
    const { list, scope } = this;
    const consumer = list.getPictureConsumer();
    if (!consumer) throw new nuvel.IllegalStateError("No picture consumer defined");
    const pictures = getPicturesToAdd(list, scope);
    if (takesSelection(list, scope) && pictures.length === 0) return;
    consumer.applyPictures(list.orderForConsumer(pictures));
    // The consumer may have closed the dialog that the list stood in.
    if (list.isDestroyed()) return;
    // A dialog keeps them until it closes: the consumer may ask something first, and the user back out.
    if (list.picked.length === 0) list.deselectAll();
    super.execute();
  }
}

export class RemovePicturesAction extends ListBoundAction {
  static {
    nuvel.register(this, "qem.media.actions.RemovePicturesAction");
  }

  constructor(
    list: PictureList<unknown>,
    private readonly scope: "all" | "selected",
  ) {
    super(list);
    this.setName(nuvel.message(`qem.media.actions.remove.${scope}`)).update();
  }

  override update(): void {
    this.setEnabled(getPictures(this.list, this.scope).length > 0);
  }

  override execute(): void {
    const { list } = this;
    const isUsed = getPictures(list, this.scope).some((picture) => list.isConsumed(picture));
    list.removeValues(this.scope === "all" ? list.getValues() : list.getSelectedValues());
    // A photo taken out of the list may seem gone from the design as well.
    if (isUsed) {
      const text = nuvel.message("qem.media.actions.remove.used");
      qem.notification.showSimpleToast(text, qem.notification.ToastDuration.LONG).done();
    }
    super.execute();
  }
}

/** Asks the list's owner to show the picture that was selected last. */
export class PicturePreviewAction extends ListBoundAction {
  static {
    nuvel.register(this, "qem.media.actions.PicturePreviewAction");
  }

  constructor(list: PictureList<unknown>) {
    super(list);
    this.setName(nuvel.message("qem.media.actions.preview")).update();
  }

  override update(): void {
    this.setEnabled(this.list.getSelectionCount() > 0);
  }

  override execute(): void {
    const { list } = this;
    const value = list.getSelectedValue();
    if (!value) return;
    list.onShowPicturePreview().trigger(list.getPictureOf(value));
    super.execute();
  }
}
