import {
  AddPicturesToConsumerAction,
  type PictureConsumerAction,
  PicturePreviewAction,
  RemovePicturesAction,
} from "./actions";
import { describeFile, FileChoice } from "./file-choice";
import type { PictureConsumer } from "./picture-consumer";
import { dragPictures } from "./picture-list-drag";
import { isRemote, PictureListItem } from "./picture-list-item";
import { PictureListSortOrder } from "./sort-order";
import "./media.css";

type Picture = nuvel.io.Picture;

const DEFAULT_IMAGE_SIZE = 128;

/** The grid in which the user sorts and selects pictures, and from which they go to a consumer. A derived list may hold other values, each of which has a picture. */
export class PictureList<V = Picture> extends nuvel.ui.List<V> implements PictureConsumer {
  static {
    nuvel.register(this, "qem.media.PictureList");
  }

  /** Derived lists may add their own. */
  protected readonly actions = new Map<string, nuvel.ui.Action>();
  /** What the consumer uses, by its id. Copies from the account, whose ids are others, are here by their files, too. */
  private consumed: ReadonlyMap<string, Picture> = new Map();
  /** The rank in which each value joined, by its id. */
  private readonly arrivals = new Map<unknown, number>();
  private arrivalCount = 0;
  private fileSelector: qem.io.FileSelector | null = null;
  private consumer: PictureConsumer | null = null;
  private applyPicturesFromConsumer = false;
  private dragEnabled = this.getData("dragEnabled") === "true";
  /** Of a device's folder, which is offered from its newest photo on. */
  private readonly isNewestFirst = this.getData("newestFirst") === "true";
  private sortOrder: PictureListSortOrder | null = null;
  private isSortingSuspended = false;
  /** The latest one. */
  private choice = new FileChoice([]);
  /** Noted by a dialog: what was picked in all the folders that it has shown here one after the other. */
  picked: readonly Picture[] = [];
  private showRemoveSelectedPicturesInContextMenu = false;
  private readonly runtime = qem.runtime.Runtime.get();

  constructor(element?: HTMLElement | string | null) {
    super(element);
    this.setSelectionMode(nuvel.ui.SelectionMode.MULTI);
    this.onItemDoubleTap().add((tap) => this.handleItemDoubleTap(this.getPictureOf(tap.getItem())));
    this.onAddItems().add((values) => {
      for (const value of values) this.arrivals.set(this.getValueId(value), this.arrivalCount++);
    });
    this.onItemsAdded().add(() => this.onPicturesChanged().trigger(null));
    this.onItemsRemoved().add((values) => {
      // A picture that has replaced itself is still in the list, and has arrived anew.
      for (const value of values)
        if (!this.containsValue(value)) this.arrivals.delete(this.getValueId(value));
      this.onPicturesChanged().trigger(null);
    });
    this.onDragDetect().add(this.handleDragDetect, this);

    this.setFileSelector(nuvel.ui.get<qem.io.FileSelector>(this.getData("fileSelector")));
    this.setPictureConsumer(findConsumer(this.getData("pictureConsumer")));
    this.setImageSize(Number(this.getData("imageSize", DEFAULT_IMAGE_SIZE)));
    this.setSortOrder(nuvel.config.getOptInt(this.getSortOrderKey()) as PictureListSortOrder);
    this.actions
      .set("addAllPicturesToConsumer", new AddPicturesToConsumerAction(this, "all"))
      .set("addSelectedPicturesToConsumer", new AddPicturesToConsumerAction(this, "selected"))
      .set(
        "addSelectedOrAllPicturesToConsumer",
        new AddPicturesToConsumerAction(this, "selectedOrAll"),
      )
      .set("removeSelectedPictures", new RemovePicturesAction(this, "selected"))
      .set("removeAllPictures", new RemovePicturesAction(this, "all"))
      .set("picturePreview", new PicturePreviewAction(this));
    this.runtime.onOnlineStateChange().add(this.followRuntime, this);
    this.followRuntime();
  }

  protected override createItemComponent(): PictureListItem<V> {
    return new PictureListItem(this);
  }

  /** Where the configuration may name the list's first sort order. */
  protected getSortOrderKey(): string {
    return "qem.media.PictureList.sortOrder";
  }

  /** Whether the pictures that the consumer uses are marked. */
  protected showsConsumedMarks(): boolean {
    return true;
  }

  onPicturesChanged(): nuvel.ListenerList<null> {
    return nuvel.listOf(this, "onPicturesChanged");
  }

  /** The file selector's last batch has come. Triggered with the number of new pictures in all batches. */
  onAllPicturesAdded(): nuvel.ListenerList<number> {
    return nuvel.listOf(this, "onAllPicturesAdded");
  }

  onApplyPicturesChanged(): nuvel.ListenerList<null> {
    return nuvel.listOf(this, "onApplyPicturesChanged");
  }

  /** The consumer, its pictures or its ability to take more have changed. */
  onApplyPicturesToConsumerChanged(): nuvel.ListenerList<null> {
    return nuvel.listOf(this, "onApplyPicturesToConsumerChanged");
  }

  onShowPicturePreview(): nuvel.ListenerList<Picture | V> {
    return nuvel.listOf(this, "onShowPicturePreview");
  }

  getPictureOf(value: V): Picture {
    return value as Picture;
  }

  getPictures(): Picture[] {
    return this.getValues().map((value) => this.getPictureOf(value));
  }

  getSelectedPictures(): Picture[] {
    return this.getSelectedValues().map((value) => this.getPictureOf(value));
  }

  /** What is added along with the pictures of the folder that the list shows. */
  getPickedElsewhere(): Picture[] {
    return this.picked.filter((picture) => !this.containsValue(picture as V));
  }

  /** As a consumer gets them: what shows the latest first is handed over from the first on. */
  orderForConsumer(pictures: Picture[]): Picture[] {
    // Photos without a date are shown as they have come, and stay so.
    if (this.isNewestFirst) return pictures.toSorted(nuvel.io.Picture.compareExifDate);
    const isUnsorted = this.sortOrder === PictureListSortOrder.ADDED_TO_LIST_INV;
    return isUnsorted ? pictures.toReversed() : pictures;
  }

  applyPictures(pictures: readonly Picture[]): void {
    if (this.addValues(pictures as readonly V[]) === 0) this.selectChosenAgain(pictures);
  }

  getPictureActions(): readonly PictureConsumerAction[] {
    return [];
  }

  hasRemotePictures(): boolean {
    return this.getPictures().some(isRemote);
  }

  getAction(name: string): nuvel.ui.Action | null {
    return this.actions.get(name) ?? null;
  }

  setDragEnabled(enabled: boolean): void {
    this.dragEnabled = enabled;
  }

  setShowRemoveSelectedPicturesInContextMenu(shown: boolean): void {
    this.showRemoveSelectedPicturesInContextMenu = shown;
  }

  setOnline(online: boolean): void {
    this.toggleClass("offline", !online);
  }

  private followRuntime(): void {
    this.setOnline(this.runtime.isOnline());
  }

  /** Without one, pictures stay in the order in which they come. */
  setSortOrder(order: PictureListSortOrder | null | undefined): void {
    this.sortOrder = order ?? null;
    this.updateSortOrder();
  }

  updateSortOrder(): void {
    const order = this.isSortingSuspended ? null : this.sortOrder;
    if (order === null) {
      this.setSortComparer(null);
      return;
    }
    const { File, Picture } = nuvel.io;
    const comparePictures: ((a: Picture, b: Picture) => number) | undefined = [
      File.compareNaturalName,
      File.compareLastModified,
      File.compareSize,
      Picture.compareExifDate,
      Picture.compareDimension,
    ][Math.floor(order / 2)];
    const getArrival = (value: V) => this.arrivals.get(this.getValueId(value)) ?? 0;
    // The last two orders are by the time of adding.
    const compare = (a: V, b: V) =>
      comparePictures?.(this.getPictureOf(a), this.getPictureOf(b)) ??
      getArrival(a) - getArrival(b);
    this.setSortComparer(order % 2 ? (a, b) => -compare(a, b) : compare);
  }

  setFileSelector(selector: qem.io.FileSelector | null): void {
    if (!this.fileSelector?.isDestroyed()) {
      this.fileSelector?.off("change", this.addBatch, this);
      this.fileSelector?.onPrepareStarted().remove(this.awaitFiles, this);
    }
    this.fileSelector = selector;
    this.removeClass("reading");
    if (!selector) return;
    selector.on("change", this.addBatch, this);
    selector.onPrepareStarted().add(this.awaitFiles, this);
    this.announceConsumer();
  }

  /** Until a browser has read the last file, whoever adds all photos would leave some out. */
  private awaitFiles(): void {
    this.addClass("reading");
    this.announceConsumer();
  }

  /** Sorts once, after the last batch. Until then their number may be unknown. */
  private addBatch(_: unknown, pictures: Picture[] | null, batch: number, batches: number): void {
    const selector = this.fileSelector;
    if (!selector || selector.isDestroyed()) return;
    if (batch === batches) this.removeClass("reading");
    if (batch <= 1) {
      this.isSortingSuspended = true;
      this.updateSortOrder();
      const keepsPictures =
        selector.getFileSelectorComponent() instanceof nuvel.io.Uploader &&
        !nuvel.config.getBoolean("qem.media.PictureList.clearOnUploader", true);
      if (!keepsPictures) this.clear();
      const used = this.consumer?.getAllPictures?.() ?? this.consumed.values();
      this.choice = new FileChoice(keepsPictures ? [...used, ...this.getPictures()] : []);
    }
    const { choice } = this;
    choice.addedCount += this.addValues(choice.take(pictures ?? []) as V[]);
    if (batch === batches) {
      this.isSortingSuspended = false;
      this.updateSortOrder();
      this.updateConsumedMarks();
      if (choice.addedCount === 0) this.selectChosenAgain(choice.pictures);
      this.onAllPicturesAdded().trigger(choice.addedCount);
    }
  }

  /** Whoever chooses some of the photos again wants to use them, and would have to look for them among many. */
  private selectChosenAgain(pictures: readonly Picture[]): void {
    const isPart = pictures.length > 0 && pictures.length < this.getItemCount();
    if (!this.consumer || !isPart || this.choice.hasFoundLost) return;
    const wanted = this.getMissing(pictures) as V[];
    // All that is selected comes along when a photo is dragged, and an editor's pages want one.
    if (this.consumer instanceof PictureList)
      this.setSelectedValues([...this.getSelectedValues(), ...wanted]);
    this.scrollIndexIntoView(this.getValueIndex(wanted[0]));
  }

  getPictureConsumer(): PictureConsumer | null {
    return this.consumer;
  }

  /** With `applyPicturesFromConsumer` an empty list takes the consumer's pictures, once. */
  setPictureConsumer(consumer: PictureConsumer | null, applyPicturesFromConsumer = false): void {
    const isOther = consumer !== this.consumer;
    const hasOtherFlag = applyPicturesFromConsumer !== this.applyPicturesFromConsumer;
    this.applyPicturesFromConsumer = applyPicturesFromConsumer;
    if (isOther) {
      this.releaseConsumer();
      this.consumer = consumer;
      consumer?.onPicturesChanged().add(this.updateConsumedMarks, this);
      consumer?.onApplyPicturesChanged().add(this.announceConsumer, this);
    }
    if (isOther || hasOtherFlag) this.updateConsumedMarks();
  }

  private releaseConsumer(): void {
    if (!this.consumer || this.consumer.isDestroyed()) return;
    this.consumer.onPicturesChanged().remove(this.updateConsumedMarks, this);
    this.consumer.onApplyPicturesChanged().remove(this.announceConsumer, this);
  }

  private announceConsumer(): void {
    this.onApplyPicturesToConsumerChanged().trigger(null);
  }

  isConsumed(picture: Picture, consumed = this.consumed): boolean {
    return consumed.has(picture.getId()) || consumed.has(describeFile(picture));
  }

  /** For pictures that are to be added: whoever took one out of them all would add once more what the consumer has. */
  selectMissing(): void {
    this.setSelectedValues(this.getMissing(this.getPictures()) as V[]);
  }

  /** Those that the consumer lacks, or `others` when it has each of them. */
  getMissing(pictures: readonly Picture[], others = pictures): readonly Picture[] {
    const missing = pictures.filter((picture) => !this.isConsumed(picture));
    // Lost photos are back in their prints, whatever the format. A new format, or a design's other pages, may want them.
    const hasPrints = this.consumer instanceof PictureList && this.consumed.size > 0;
    const areBack = this.choice.hasFoundLost && hasPrints;
    // Once this format has some of the photos, those that are printed in another one were probably moved there, and aren't
    // wanted here as well. While it has none of them, all are wanted.
    const hasSome = areBack || missing.length < pictures.length;
    const all = indexPictures((hasSome && this.consumer?.getAllPictures?.()) || []);
    const unused = missing.filter((picture) => !this.isConsumed(picture, all));
    // Whoever selects them nevertheless wants them once more.
    if (areBack) return unused.length > 0 ? unused : this.getSelectedPictures();
    return [unused, missing].find((each) => each.length > 0) ?? others;
  }

  private updateConsumedMarks(): void {
    const { consumer } = this;
    const isMarking = consumer && !consumer.isDestroyed() && this.showsConsumedMarks();
    const used = isMarking ? consumer.getPictures() : [];
    if (this.applyPicturesFromConsumer && used.length > 0 && this.getItemCount() === 0) {
      this.applyPicturesFromConsumer = false;
      this.applyPictures(used);
    }
    this.consumed = indexPictures(used);
    this.updateAll();
    this.announceConsumer();
  }

  protected handleItemDoubleTap(picture: Picture): void {
    const { consumer } = this;
    if (!consumer || consumer.canApplyPictures?.([picture]) === false) return;
    consumer.applyPictures([picture]);
    this.deselectAll();
  }

  private handleDragDetect(event: nuvel.ui.events.DragEvent): void {
    // A quick pointer has left the picture by its first move.
    const down = (
      event.getPointerEvent() as nuvel.ui.events.PointerMoveEvent
    ).getPointerDownEvent();
    const item = this.dragEnabled && this.getComponent(this.getIndexAtPointer(down ?? event));
    if (!(item instanceof PictureListItem)) return;
    const chosen = this.getSelectedValues();
    if (!this.isIndexSelected(item.getIndex())) this.selectIndex(item.getIndex());
    const drag = event as nuvel.ui.events.DragEvent<nuvel.ui.NuvelDragContext>;
    // What stayed selected would come along with the next picture that is dragged.
    drag
      .getDragContext()
      .onDone()
      .add((context) => {
        const isDropped = context.getTransferMode() !== nuvel.ui.TransferMode.NONE;
        if (!this.isDestroyed()) this.setSelectedValues(isDropped ? [] : chosen);
      });
    dragPictures(this, item, drag, down ?? event);
  }

  override getContextMenuPopup(): nuvel.ui.PopupMenu | null {
    const offered = (this.consumer?.getPictureActions() ?? []).map((action) =>
      action.getPictureListAction(this),
    );
    const items = offered.map((action) => new nuvel.ui.MenuItem().setAction(action));
    if (this.showRemoveSelectedPicturesInContextMenu) {
      const remove = new nuvel.ui.MenuItem().setAction(this.getAction("removeSelectedPictures"));
      items.push(remove.toggleClass("separate", items.length > 0));
    }
    if (items.length === 0) return null;
    const menu = new nuvel.ui.PopupMenu();
    for (const item of items) menu.append(item);
    // A turn later: the menu closes before the chosen item has run.
    menu.onClose().addOnce(() => {
      setTimeout(() => {
        for (const done of [menu, ...offered]) done.destroy();
      });
    });
    return menu;
  }

  override destroy(): void {
    this.runtime.onOnlineStateChange().remove(this.followRuntime, this);
    this.setFileSelector(null);
    this.releaseConsumer();
    super.destroy();
  }
}

function indexPictures(pictures: readonly Picture[]): ReadonlyMap<string, Picture> {
  // Not a device's own files: one that can't be read any more is chosen anew.
  const copies = pictures.filter((picture) => !picture.isLocal());
  return new Map([
    ...copies.map((picture) => [describeFile(picture), picture] as const),
    ...pictures.map((picture) => [picture.getId(), picture] as const),
  ]);
}

function findConsumer(id: string | undefined): PictureConsumer | null {
  const component = nuvel.ui.get<nuvel.ui.Component & Partial<PictureConsumer>>(id);
  if (component && !component.getPictures)
    throw new nuvel.ui.IllegalDataArgumentError(
      "consumer must implement qem.media.PictureConsumer",
    );
  return component as PictureConsumer | null;
}
