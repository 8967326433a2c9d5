import type { CartService } from "../../../cart/CartService";
import type { UploadService } from "../../../cart/upload/UploadService";
import type { ProductCategory } from "../../../catalogue/ProductCategory";
import type { ProductService } from "../../../catalogue/ProductService";
import type { ConfirmService } from "../../../services/dialog/ConfirmService";
import type { HistoryService } from "../../../services/routing/HistoryService";
import type { WorkflowService } from "../../../services/routing/WorkflowService";
import { component, inject, input } from "../../../utils/bridge/marks";
import type { VistrelXApp } from "../../../vrx/VistrelXApp";
import type { ComposerService } from "../../ComposerService";
import type { PictureEditorService } from "../../pictureEditor/PictureEditorService";
import type { ImageSelectionService } from "../../pictures/ImageSelectionService";
import type { PrintsService } from "../PrintsService";

/** The page on which the prints or posters of one category are put together and ordered. */
@component({ templateUrl: "PrintsClient.ng.html" })
@inject(
  "$scope",
  "$element",
  "CartService",
  "ComposerService",
  "ConfirmService",
  "HistoryService",
  "ImageSelectionService",
  "PictureEditorService",
  "PrintsService",
  "ProductService",
  "UploadService",
  "WorkflowService",
  "vrxApp",
)
export class PrintsClient {
  @input() categoryId?: string;
  @input() mode?: string;

  /** The product tag whose products are the formats. */
  categoryName?: string;
  categoryTitle?: string;
  photosExtensionMode = false;
  loadExternalPhotos = false;
  emptyPhotosProject = false;
  quantity = 0;
  price = nuvel.formatter.formatPrice(0);
  readonly orderButtonTextKey = "app.editor.printsClient.order.button";
  entriesInPictureList = 0;
  /** Those that were there when prints were added last. Other quantities don't count. */
  private knownEntries = 0;
  /** Pixels, for one, two and three pictures a row; 0 is no limit. */
  readonly maxPictureSizes = [0, 0, this.vrxApp.device === "desktop" ? 144 : 0];
  printList?: qem.prints.PrintList;
  addSelectedButton?: HTMLElement;
  addAllButton?: HTMLElement;

  private saveToCart!: nuvel.ui.Button;
  /** A second press must not order a second time. */
  private isOrdering = false;
  /** The page stays in reach until the cart's script has loaded. */
  private isLeaving = false;
  private isDestroyed = false;

  constructor(
    private readonly scope: angular.IScope,
    private readonly element: JQuery,
    private readonly carts: CartService,
    private readonly composer: ComposerService,
    private readonly confirms: ConfirmService,
    private readonly history: HistoryService,
    private readonly imageSelection: ImageSelectionService,
    private readonly pictureEditor: PictureEditorService,
    private readonly printsService: PrintsService,
    private readonly products: ProductService,
    private readonly uploads: UploadService,
    private readonly workflow: WorkflowService,
    private readonly vrxApp: VistrelXApp,
  ) {}

  $onInit(): void {
    if (this.mode === "photosExtensionMode") this.startPhotosExtension();
    this.photosExtensionMode = this.workflow.photosExtensionMode;
    this.findCategory().catch((error) => console.warn("The category is not known:", error));

    this.addSelectedButton = this.element.find("#addSelected")[0];
    this.addAllButton = this.element.find("#addAll")[0];
    this.saveToCart = new nuvel.ui.Button(this.element.find("#saveToCart")[0]).disable();
    this.saveToCart.onTrigger().add(this.handleTriggerSaveToCart, this);
    this.printsService.upsoldListeners.add(this.handleUpsold, this, this.scope);

    const id = this.categoryId;
    if (id) this.categoryName = id.includes(".") ? id : `category.${id}`;
    qem.portfolio.portfolio.onChanged().add(this.updatePriceDisplay, this);
  }

  $onDestroy(): void {
    this.isDestroyed = true;
    this.printsService.printListListeners.trigger(null);
    // The prints go with the page: neither the browser nor the next visit has anything to warn of.
    this.printsService.deactivateAllowed = true;
    if (!this.saveToCart.isDestroyed()) this.saveToCart.destroy();
    qem.portfolio.portfolio.onChanged().remove(this.updatePriceDisplay, this);
  }

  private async startPhotosExtension(): Promise<void> {
    this.workflow.photosExtensionMode = true;
    this.loadExternalPhotos = true;
    try {
      this.emptyPhotosProject = (await this.imageSelection.getExternalPictures()).length < 1;
    } catch (error) {
      console.error("[Photos Project] The pictures could not be read:", error);
    }
    this.scope.$applyAsync();
  }

  private async findCategory(): Promise<void> {
    const category = this.categoryId
      ? await this.products.getCategoryById(this.categoryId)
      : this.products.activeCategory;
    if (category) await this.handleCategory(category);
  }

  async handleCategory(category: ProductCategory): Promise<void> {
    this.categoryId ||= category.getName();
    this.categoryTitle = category.getTitle();
    this.scope.$applyAsync();
    const answers = await Promise.all(
      category.getProducts().map((product) => this.carts.allowedToAdd(product)),
    );
    if (answers.includes(false) && !this.isDestroyed) {
      await this.confirms
        .confirm(
          nuvel.message("app.clearCart.confirm"),
          undefined,
          nuvel.message("app.clearCart.apply"),
        )
        .catch(() => this.back());
    }
  }

  onPrintList(printList: qem.prints.PrintList): void {
    this.printList = printList;
    const editPicture = printList.getAction("editPicture");
    if (this.photosExtensionMode) editPicture?.setVisibility(false);
    editPicture?.onExecute().add((picture) => {
      if (!(picture instanceof qem.cart.PhotoCartItem)) return;
      this.pictureEditor.openPictureEditor({ picture, adaptCropperTargetSize: true });
    });
    this.saveToCart.setAction(printList.getAction("addToCart"));
    printList.on("printsAdded", () => {
      this.knownEntries = this.entriesInPictureList;
    });
  }

  onPrintsChanged(prints: qem.prints.Prints): void {
    const quantity = prints.getTotalQuantity();
    if (!quantity || !this.quantity) this.knownEntries = quantity && this.entriesInPictureList;
    this.quantity = quantity;
    this.updatePriceDisplay();
  }

  updatePriceDisplay(): void {
    this.price = nuvel.formatter.formatPrice(qem.prints.prints.getTotalPrice());
    this.scope.$applyAsync();
  }

  /** Photos added later may be mistaken for prints: the next step is to make prints of them. */
  get hasNewEntries(): boolean {
    const isReading = this.element.find(".reading").length > 0;
    const isNothingToAdd = !isReading && this.addAllButton?.matches(":disabled");
    return this.entriesInPictureList > this.knownEntries && !isNothingToAdd;
  }

  handlePictureCount(count: number): void {
    this.entriesInPictureList = count;
    this.knownEntries = Math.min(this.knownEntries, count);
    // Photos that wait to become prints would be lost as well.
    if (this.hasNewEntries || !this.quantity)
      this.printsService.deactivateAllowed = !this.hasNewEntries;
  }

  handleTriggerSaveToCart(): Promise<void> {
    return this.runAlone(async () => {
      const upselling = new qem.prints.SimpleUpselling(qem.prints.prints);
      const isOffered = await upselling.init().catch((error: unknown) => {
        console.error("SimpleUselling check failed:", error);
        return false;
      });
      if (this.isDestroyed) return;
      if (isOffered) this.printsService.upsellingListeners.trigger(upselling);
      else await this.addPrintsToCart();
    });
  }

  handleUpsold(choice: qem.cart.CompositionCartItem | false): Promise<void> {
    return this.runAlone(async () => {
      if (!(choice instanceof qem.cart.CompositionCartItem)) return this.addPrintsToCart();
      if (!(await this.composer.checkDesign(choice)) || this.isDestroyed) return;
      try {
        await choice.updateThumbnail();
        choice.replaces = qem.prints.prints.getCartItems();
        const booklet = await this.carts.addItem(choice);
        this.leaveForCart(booklet);
      } catch (error) {
        // An upload has told of its failure itself, or was called off.
        if (this.carts.useOnlinecart) return;
        throw error;
      }
    });
  }

  private async runAlone(order: () => Promise<void>): Promise<void> {
    if (this.isOrdering || this.isLeaving) return;
    this.isOrdering = true;
    try {
      await order();
    } finally {
      this.isOrdering = false;
    }
  }

  async addPrintsToCart(): Promise<void> {
    const { printList } = this;
    if (!printList) return;
    const mayGoOn = await this.printsService.openProblemsDialog(printList).then(
      () => true,
      () => false,
    );
    if (!mayGoOn || this.isDestroyed) return;

    const prints = printList.getPrints();
    const finish = (how: string) => () => {
      console.log(`addPrintsToCart: finished (${how})`);
      this.onSaved(printList);
    };
    if (this.vrxApp.platform !== "lumora") prints.save(finish("offline"));
    // The dialog tells of a failure, and the prints stay for another try.
    else await this.uploads.showUploadDialog(prints.upload(finish("online"))).catch(() => false);
  }

  onSaved(printList: qem.prints.PrintList): void {
    this.carts
      .reserveCartItemPictures(printList.getPrints().getAllPhotoCartItems())
      .catch((error) => console.warn("The pictures could not be reserved:", error));
    this.leaveForCart();
  }

  private leaveForCart(booklet?: qem.cart.CompositionCartItem): void {
    this.printsService.deactivateAllowed = true;
    this.isLeaving = true;
    this.workflow.gotoCart(booklet).finally(() => {
      this.isLeaving = false;
    });
  }

  openImageSelectionDialog(): void {
    this.printsService.openImageSelectionDialog();
  }

  back(): void {
    if (this.history.canGoBack()) this.history.back();
    else this.workflow.goToStartPage();
  }
}
