import type { CartItemService } from "../../../cart/CartItemService";
import type { CartService } from "../../../cart/CartService";
import type { ProductService } from "../../../catalogue/ProductService";
import type { DialogService } from "../../../services/dialog/DialogService";
import type { LoaderService } from "../../../services/LoaderService";
import type { WorkflowService } from "../../../services/routing/WorkflowService";
import type { ToasterService } from "../../../services/ToasterService";
import { component, inject, input, output } from "../../../utils/bridge/marks";
import type { VistrelXApp } from "../../../vrx/VistrelXApp";
import type { ImageSelectionService } from "../../pictures/ImageSelectionService";
import { QuantityDialog } from "../dialogs/QuantityDialog";
import { SettingsDialog } from "../dialogs/SettingsDialog";
import type { PrintsService } from "../PrintsService";
import { PhotosProject } from "./PhotosProject";
import { createQuantitySpinner } from "./quantitySpinner";

type PrintList = qem.prints.PrintList;

const THUMBNAIL_SIZE = 256;

/** The working area of the prints page: the prints of the current container, and the tools for the selected ones. */
@component({ templateUrl: "PrintsEditor.ng.html" })
@inject(
  "$scope",
  "$element",
  "CartItemService",
  "CartService",
  "DialogService",
  "ImageSelectionService",
  "LoaderService",
  "PrintsService",
  "ProductService",
  "ToasterService",
  "WorkflowService",
  "vrxApp",
)
export class PrintsEditor {
  @input() productTag?: string;
  @input() photosExtensionMode?: boolean;
  @input() loadExternalPhotos?: boolean;
  @input() entriesInPictureList?: number;
  @output() onPrintList!: (values: { printList: PrintList }) => void;
  @output() onPrintsChanged!: (values: { prints: qem.prints.Prints }) => void;
  @output() onSaved!: (values: { printList: PrintList }) => void;

  printList!: PrintList;
  currentFormatAll = 0;
  currentFormatSelected = 0;
  /** There are no formats: the page has no category, or they could not be loaded. */
  hasFailed = false;
  readonly acceptsDrops = this.vrxApp.runtime === "browser" && this.vrxApp.device === "desktop";

  private photosProject?: PhotosProject;
  /** Before the change that is being told. Adding pictures tells it at once, or changes nothing. */
  private wasLeavingAllowed = false;

  constructor(
    private readonly scope: angular.IScope,
    private readonly element: JQuery,
    private readonly cartItems: CartItemService,
    private readonly carts: CartService,
    private readonly dialogs: DialogService,
    private readonly imageSelection: ImageSelectionService,
    private readonly loader: LoaderService,
    private readonly printsService: PrintsService,
    private readonly products: ProductService,
    private readonly toaster: ToasterService,
    readonly workflow: WorkflowService,
    readonly vrxApp: VistrelXApp,
  ) {}

  $onInit(): void {
    const printList = new qem.prints.PrintList(this.element.find("#printList")[0]);
    this.printList = printList;
    this.onPrintList({ printList });
    if (this.vrxApp.platform !== "lumora") printList.setCart(this.carts.getCart());
    this.printsService.printListListeners.trigger(printList);
    printList.setImageSize(THUMBNAIL_SIZE);
    printList.setSortOrder(qem.media.PictureListSortOrder.ADDED_TO_LIST);
    this.imageSelection.setCurrentPictureConsumer(printList);
    // Before the formats are asked for, which may be at hand at once.
    this.connect(printList);
    this.printsService.troubleShooterListeners.add(
      printList.setTroubleShooter,
      printList,
      this.scope,
    );
    // Touch screens have the quantity dialog instead.
    if (this.vrxApp.device === "desktop") {
      createQuantitySpinner(this.element.find(".prints-spinner")[0], printList, this.scope);
    }

    if (this.productTag) this.setProductTag(this.productTag);
    else this.hasFailed = true;
  }

  $onChanges({ productTag }: angular.IOnChangesObject): void {
    if (this.printList && productTag?.currentValue) this.setProductTag(productTag.currentValue);
  }

  $onDestroy(): void {
    this.loader.hideLoader();
    // The list empties itself as it ends, which is none of the user's changes.
    this.photosProject = undefined;
    qem.prints.prints.off("printsChanged", this.handlePrintsChanged, this);
    if (!this.printList.isDestroyed()) this.printList.destroy();
  }

  private connect(list: PrintList): void {
    list.on("printsInitialized", () => this.handlePrintsInitialized(list.getPrints()));
    list.on("listChanged", () => this.updatePrintsInfo());
    list.on("saved", () => this.onSaved({ printList: list }));
    list.on("printsAdded", (_event, _count, added: readonly unknown[]) =>
      this.handlePrintsAdded(added.length),
    );
    list.on("needPrintsContainer", (_event, _list, pictures?: readonly nuvel.io.Picture[]) =>
      this.handlePrintsContainer(pictures),
    );
    list.onSelectionChanged().add(this.updatePrintsSelection, this);
    list.getPrints().on("printsChanged", this.handlePrintsChanged, this);
    list.onPrintsMoved().add(this.handlePrintsMoved, this);
  }

  async setProductTag(tag: string): Promise<void> {
    this.hasFailed = false;
    this.loader.showLoader();
    try {
      if (this.vrxApp.runtime !== "browser") await this.products.loadPortfolio();
      if (!this.printList.isDestroyed()) await this.printList.setProductTag(tag);
    } catch (error) {
      console.error(`The prints of ${tag} could not be loaded:`, error);
      if (this.printList.isDestroyed()) return;
      this.hasFailed = true;
      this.loader.hideLoader();
      this.scope.$applyAsync();
    }
  }

  private handlePrintsInitialized(prints: qem.prints.Prints): void {
    if (this.photosExtensionMode && this.vrxApp.runtime === "osx") this.openPhotosProject(prints);
    this.showEditedRow(prints);
    this.updatePrintsInfo();
    if (prints.getTotalQuantity() > 0) this.printsService.formatsAvailableListeners.trigger(true);
    this.loader.hideLoader();
  }

  /** Whoever changes a row of the cart begins with its format and paper, once. */
  private showEditedRow(prints: qem.prints.Prints): void {
    const id = this.cartItems.getCartItem()?.getId();
    const edited = prints.getAllPrints().find((each) => each.getPhotoCartItem().getId() === id);
    if (!edited) return;
    prints.setDefaultPrintsContainer(edited.getPrintsContainer());
    this.printsService.containerListeners.trigger();
    this.cartItems.removeCartItem();
  }

  private async openPhotosProject(prints: qem.prints.Prints): Promise<void> {
    this.photosProject = new PhotosProject(prints);
    await this.photosProject.initialize(this.loadExternalPhotos === true);
    this.printsService.formatsAvailableListeners.trigger(true);
    this.scope.$applyAsync();
  }

  private async handlePrintsContainer(pictures?: readonly nuvel.io.Picture[]): Promise<void> {
    if (this.hasFailed) return;
    const choice = await this.chooseContainer();
    if (!choice) return;
    this.printList.createPrintsContainer(choice.formatId, choice.formatOption, pictures);
    this.printsService.containerListeners.trigger();
    this.printsService.formatsAvailableListeners.trigger(true);
    this.scope.$applyAsync();
  }

  private chooseContainer() {
    return this.printsService.openContainerDialog(this.printList).catch(() => null);
  }

  /** Pictures that only raised a quantity don't count. */
  private handlePrintsAdded(newCount: number): void {
    if (newCount > 0)
      this.toaster.showCount(nuvel.message("app.editor.toast.picturesAdded", newCount));
    else if (this.wasLeavingAllowed) this.printsService.deactivateAllowed = true;
    this.imageSelection.closePictureSource();
    this.scope.$applyAsync();
  }

  /** Quantities, options and cuts are work as well as added and removed prints. */
  private handlePrintsChanged(): void {
    this.wasLeavingAllowed = this.printsService.deactivateAllowed;
    this.printsService.deactivateAllowed = false;
    queueMicrotask(() => {
      this.wasLeavingAllowed = false;
    });
  }

  private handlePrintsMoved(count: number): void {
    this.toaster.showCount(nuvel.message("app.editor.toast.printsMoved", count));
  }

  private updatePrintsInfo(): void {
    this.currentFormatAll = this.printList.getItemCount();
    this.updatePrintsSelection();
    this.onPrintsChanged({ prints: this.printList.getPrints() });
    this.photosProject?.save();
  }

  private updatePrintsSelection(): void {
    this.currentFormatSelected = this.printList.getSelectionCount();
    this.scope.$applyAsync();
  }

  /** Action buttons call this and the next one without an owner. */
  readonly openSettingsDialog = (): void => {
    this.dialogs.open({
      template: "SettingsDialog.ng.html",
      controller: SettingsDialog,
      controllerAs: "settingsDialog",
      className: "settings-dialog",
      scope: { printList: this.printList },
    });
  };

  readonly openPicturePreview = (): void => {
    this.printsService.previewDialogListeners.trigger();
  };

  openQuantityPopup(): void {
    this.dialogs.open({
      template: "QuantityDialog.ng.html",
      controller: QuantityDialog,
      className: "quantity-dialog",
      center: true,
      scope: { printList: this.printList },
    });
  }

  async openMovePrintsDialog(): Promise<void> {
    const choice = await this.chooseContainer();
    if (choice) this.printList.movePrints(choice.formatId, choice.formatOption);
  }

  openImageSelectionDialog(): void {
    this.printsService.openImageSelectionDialog();
  }

  selectAll(): void {
    this.printList.selectAll();
  }

  deselectAll(): void {
    this.printList.deselectAll();
  }
}
