import type { Router } from "@angular/router";
import type { CartItemService } from "../../cart/CartItemService";
import type { LoaderService } from "../../services/LoaderService";
import type { HistoryService } from "../../services/routing/HistoryService";
import {
  ScreenLockOrientation,
  type WorkflowService,
} from "../../services/routing/WorkflowService";
import type { ToasterService } from "../../services/ToasterService";
import { component, inject } from "../../utils/bridge/marks";
import type { VistrelXApp } from "../../vrx/VistrelXApp";
import type { ComposerService } from "../ComposerService";
import { openInEditor } from "../openInEditor";
import {
  acceptDroppedFiles,
  getSelectionDialogOptions,
  invitesFileDrop,
  offersCloudPhotos,
  usesPopOver,
} from "../pictures/addingPictures";
import type { ImageSelectionService } from "../pictures/ImageSelectionService";

/** What would work against the grid, or belongs to the full editor. */
const hiddenActions = [
  "bringElementsToFront",
  "sendElementsToBack",
  "editPicture",
  "useAsPageBackground",
  "spreadOutDecoEffect",
  "toggleElementMaximization",
];

/** A page whose pictures arrange themselves, with an optional title. It leads to the cart or to the full editor. */
@component({ templateUrl: "GridPageLayoutEditor.ng.html", bindings: { cartItem: "<" } })
@inject(
  "$element",
  "$scope",
  "vrxApp",
  "ImageSelectionService",
  "CartItemService",
  "ComposerService",
  "WorkflowService",
  "HistoryService",
  "LoaderService",
  "ToasterService",
  "Router",
)
export class GridPageLayoutEditor {
  cartItem?: qem.cart.CompositionCartItem | null;
  editor: qem.composer.Editor | null = null;
  picturesCount = 0;
  readonly useImageSelectionPopOver: boolean;
  readonly useCloudPhotos: boolean;
  readonly showsDropZone: boolean;

  private composition: qem.composition.Composition | null = null;
  /** The item is on its way to the cart or to the full editor. */
  private isHandingOver = false;
  declare private dropArea: nuvel.ui.Component;
  declare private decisionDialog: nuvel.ui.Dialog;

  constructor(
    private readonly element: JQuery,
    private readonly scope: angular.IScope,
    readonly vrxApp: VistrelXApp,
    private readonly imageSelection: ImageSelectionService,
    private readonly cartItems: CartItemService,
    private readonly composer: ComposerService,
    private readonly workflow: WorkflowService,
    private readonly history: HistoryService,
    private readonly loader: LoaderService,
    private readonly toaster: ToasterService,
    private readonly router: Router,
  ) {
    this.useImageSelectionPopOver = usesPopOver(vrxApp);
    this.useCloudPhotos = offersCloudPhotos(vrxApp);
    this.showsDropZone = invitesFileDrop(vrxApp);
    workflow.lockScreen(ScreenLockOrientation.Unlocked);
  }

  $onChanges(): void {
    this.follow(this.cartItem?.getComposition() ?? null);
  }

  $postLink(): void {
    const { element } = this;
    this.decisionDialog = nuvel.ui.get(element.find("[nuvel-dialog]")[0], nuvel.ui.Dialog)!;
    this.dropArea = new nuvel.ui.Component(element.find(".selectPicturesDropArea")[0]);
    acceptDroppedFiles(this.dropArea, () => this.editor);
  }

  $onDestroy(): void {
    this.follow(null);
    this.dropArea.destroy();
    this.workflow.setupDefaultScreenLock();
  }

  handleEditor(editor: qem.composer.Editor): void {
    if (editor === this.editor) return;
    this.editor = editor;
    this.imageSelection.setCurrentPictureConsumer(editor);
    editor.onPicturesChanged().add(this.refresh, this);
    editor.onElementSelectionChanged().add(this.refresh, this);
    for (const name of hiddenActions) editor.getAction(name).setVisibility(false);
    this.refresh();
  }

  canAddTitle(): boolean {
    return this.picturesCount > 0 && this.getTitles().length === 0;
  }

  canRemoveTitle(): boolean {
    return this.picturesCount > 0 && this.getTitles().length > 0;
  }

  addTitle(): void {
    this.editor?.getAction("addText").execute();
  }

  removeTitle(): void {
    this.editor?.setSelectedElements(this.getTitles());
    this.editor?.getAction("deleteElements").execute();
  }

  openImageSelectionDialog(): void {
    this.imageSelection.openImageSelectionDialog(getSelectionDialogOptions(this.vrxApp));
  }

  openDecisionDialog(): void {
    if (this.editor && !this.isHandingOver) this.decisionDialog.open();
  }

  closeDecisionDialog(): void {
    this.decisionDialog.close();
  }

  back(): void {
    this.history.back();
  }

  enterEditor(): Promise<void> {
    const { cartItems, composer, router } = this;
    return this.handOver((item) =>
      openInEditor({ cartItems, composer, router }, item, "gridPageLayoutEditor", {
        replaceUrl: true,
      }),
    );
  }

  /** Tells of blurred photos and titles that are cut off before they are paid for. */
  order(): Promise<void> {
    return this.handOver(async (item) => {
      // The dialog lists the problems of this one.
      this.composer.editor = this.editor;
      await this.composer.validatePictures(true);
      await this.composer.openProblemsDialog(this.editor!);
      await this.putIntoCart(item);
    });
  }

  addToCart(): Promise<void> {
    return this.handOver((item) => this.putIntoCart(item));
  }

  private async putIntoCart(item: qem.cart.CompositionCartItem): Promise<void> {
    this.loader.showLoader();
    const added = await this.composer.addItemToCart(item).finally(() => this.loader.hideLoader());
    this.composer.setProductChanged(false);
    await this.workflow.gotoCart(added);
  }

  /** Only a failure allows another try: the page may outlast a success while the next one loads. */
  private async handOver(
    steps: (item: qem.cart.CompositionCartItem) => Promise<void>,
  ): Promise<void> {
    if (this.isHandingOver || !this.cartItem) return;
    this.isHandingOver = true;
    this.closeDecisionDialog();
    this.editor?.finishPendingCommands();
    try {
      await steps(this.cartItem);
    } catch (error) {
      this.isHandingOver = false;
      // A dialog that the user has turned down rejects too, but with no error.
      if (!(error instanceof Error)) return;
      console.error("The grid could not be handed over:", error);
      this.toaster.showFailureToast(nuvel.message("app.tenzo.order.failed"));
    }
  }

  private getTitles(): qem.composition.TextElement[] {
    return this.editor?.getSelectedPage()?.getPage().getTextElements() ?? [];
  }

  private follow(composition: qem.composition.Composition | null): void {
    if (!this.composition?.isDestroyed())
      this.composition?.onChanged().remove(this.onCompositionChanged, this);
    this.composition = composition;
    composition?.onChanged().add(this.onCompositionChanged, this);
  }

  private onCompositionChanged(): void {
    this.composer.setProductChanged(true);
    this.refresh();
  }

  /** The editor's signals come from outside Angular's zone. */
  private refresh(): void {
    this.picturesCount = this.editor?.getPictures().length ?? 0;
    this.scope.$applyAsync();
  }
}
