import { Injectable, inject, signal } from "@angular/core";
import { BehaviorSubject } from "rxjs";
import type { Composition } from "@/composer/composition/Composition";
import { type ValidationCheck, Validator } from "@/composer/composition/Validator";
import type { View2D } from "@/composer/model/View2D";
import type { CompositionCartItem } from "@/composer/project/CompositionCartItem";
import type { Project } from "@/composer/project/Project";
import { Html5Picture } from "@/picture/Html5Picture";
import type { LocalPicture } from "@/picture/LocalPicture";
import type { Picture } from "@/picture/Picture";
import { type SelectPicturesOptions, selectPicturesPromise } from "@/picture/util/selectPictures";
import { ToasterService } from "@/vrx-ui/toast/ToasterService";
import { CartItemService } from "../../cart/CartItemService";
import { ComposerConfirmService } from "../../composer/confirm/ComposerConfirmService";
import { ConfirmQuitDecision } from "../../composer/confirm/ConfirmQuitDecision";
import { ProjectService } from "../../project/ProjectService";
import { askToLeave } from "../../services/dialog/askToLeave";
import { ConfirmService } from "../../services/dialog/ConfirmService";
import { DialogService } from "../../services/dialog/DialogService";
import { LoaderService } from "../../services/LoaderService";
import { StartPageService } from "../../services/routing/StartPageService";
import { unsavedWork } from "../../services/unsavedWork";
import { editorDialog } from "../../shared/dialogs/editorDialog";
import { C3SaveReminder } from "./C3SaveReminder";

export const SimpleBookRoutes = {
  BOOK_WIZARD_URL: "/simpleBook/wizard",
  BOOK_EDITOR_URL: "/simpleBook/editor",
} as const;

/** In pixels, for screens of twice the usual density. */
const READ_PICTURE_SIZE = 400;

export function requireCartItem(item: CompositionCartItem | null): CompositionCartItem {
  if (!item) throw new Error("Cart item should be present at this point");
  return item;
}

/** Holds the cart item that a newer editor works on, and does what all these editors do alike with it. */
@Injectable({ providedIn: "root" })
export class Composer3Service {
  private readonly cartItems = inject(CartItemService);
  private readonly confirms = inject(ConfirmService);
  private readonly composerConfirms = inject(ComposerConfirmService);
  private readonly dialogs = inject(DialogService);
  private readonly loader = inject(LoaderService);
  private readonly projects = inject(ProjectService);
  private readonly startPage = inject(StartPageService);
  private readonly toaster = inject(ToasterService);
  private readonly saveReminder = new C3SaveReminder(this);

  private activeCartItem: CompositionCartItem | null = null;
  private project: Project | null = null;
  private lastValidationChecks: readonly ValidationCheck[] | null = null;
  private isShowingPicture = false;

  readonly composition = new BehaviorSubject<Composition | null>(null);
  readonly processingAddedPictures$ = new BehaviorSubject(false);
  /** Chosen files that are read already, while others follow. The lists of photos show them at once. */
  readonly arrivingPictures = signal<readonly Picture[]>([]);

  constructor() {
    unsavedWork.keep({ place: "editor", isUnsaved: () => this.isUnsaved() });
  }

  get compositionSnapshot(): Composition | null {
    return this.composition.value;
  }

  getActiveCartItem(): CompositionCartItem | null {
    return this.activeCartItem;
  }

  /** The item is active at once; its composition follows when its project is loaded. */
  async setActiveCartItem(cartItem: CompositionCartItem | null): Promise<void> {
    this.activeCartItem = cartItem;
    const project = cartItem && (await cartItem.getProject());
    if (cartItem !== this.activeCartItem) return;

    this.project?.onChange.disconnect(this.updateComposition, this);
    project?.onChange.connect(this.updateComposition, this);
    this.updateComposition(project);
    if (!cartItem) this.cartItems.removeCartItem();
  }

  leaveFailedEditor(error: unknown): void {
    this.setActiveCartItem(null);
    this.startPage.leaveFailedEditor(error);
  }

  updateComposition(project: Project | null): void {
    this.project = project;
    this.composition.next(project?.getComposition() ?? null);
  }

  /** Lets the user choose pictures of the device, shows them in the loader and names the files that aren't any. */
  async selectPictures(
    multiple: boolean,
    onProgress?: SelectPicturesOptions["onProgress"],
  ): Promise<LocalPicture[]> {
    const unreadable: string[] = [];
    const handleWarning = (name: string, error: unknown) => {
      console.warn(`Error reading file ${name}`, error);
      unreadable.push(name);
    };
    const pictures = await selectPicturesPromise(
      multiple,
      onProgress,
      handleWarning,
      undefined,
      (picture) => {
        this.arrivingPictures.update((pictures) => [...pictures, picture]);
        void this.showReadPicture(picture);
      },
    );
    this.arrivingPictures.set([]);
    this.activeCartItem?.takeFiles(pictures);
    nuvel.io.reportUnreadableFiles(unreadable);
    const damaged = pictures.filter((each) => each instanceof Html5Picture && each.isCutOff());
    if (damaged.length > 0) {
      const names = nuvel.io.listNames(damaged.map((picture) => picture.getName()));
      this.toaster.showFailureToast(nuvel.message("nuvel.io.thumbnailLoadingWarning", names));
    }
    return pictures;
  }

  /** Small files are read faster than they can be shown: those that come meanwhile are left out. */
  private async showReadPicture(picture: LocalPicture): Promise<void> {
    if (this.isShowingPicture) return;
    this.isShowingPicture = true;
    try {
      this.loader.updateC3LoaderImage(await picture.loadImage(READ_PICTURE_SIZE));
    } catch (error) {
      console.warn(`Unable to show ${picture.getName()} while the others are read:`, error);
    } finally {
      this.isShowingPicture = false;
    }
  }

  /** With pictures, the loader stays until the caller has placed them and calls `completeAddPicturesProcess`. */
  async addPicturesByDialog(): Promise<LocalPicture[]> {
    const pictures = await this.selectPictures(true, (index, count) => {
      if (index === 1) {
        this.startAddPicturesProcess();
        this.loader.showC3Loader();
      }
      this.loader.updateC3LoaderText(
        nuvel.message("app.tenzo.loader.pictureProgress", index, count),
      );
    });
    if (pictures.length === 0) this.completeAddPicturesProcess();
    else this.processingAddedPictures$.next(false);
    return pictures;
  }

  isProcessingPictures(): boolean {
    return this.processingAddedPictures$.value;
  }

  startAddPicturesProcess(): void {
    this.processingAddedPictures$.next(true);
  }

  completeAddPicturesProcess(): void {
    this.processingAddedPictures$.next(false);
    this.loader.hideLoader();
  }

  /** Without checks it repeats those of the last call, so that the warnings show what stopped the last order. */
  async validate(
    cartItem: CompositionCartItem | null,
    filterValidationChecks?: readonly ValidationCheck[] | null,
  ): Promise<Validator> {
    const item = requireCartItem(cartItem);
    this.lastValidationChecks = filterValidationChecks ?? this.lastValidationChecks;
    const validator = new Validator({
      filterChecks: this.lastValidationChecks,
      printResolution: item.getPrintResolution(),
    });
    return (await item.getProject()).getComposition().validate(validator);
  }

  /** True when the user wants to order all the same. */
  openTroubleshooter(validator: Validator, multiplePages = false): Promise<boolean> {
    return this.askInDialog("troubleshooter-dialog", { validator, multiplePages });
  }

  /** Opens the dialog of this element. Backing out of it counts as no. */
  askInDialog(tag: string, data?: object): Promise<boolean> {
    return this.dialogs.openWithPromise(editorDialog(tag, data)).then(
      () => true,
      () => false,
    );
  }

  async getEmptyPicturesCount(cartItem: CompositionCartItem): Promise<number> {
    return (await cartItem.getProject()).getComposition().getEmptyPictureElements().length;
  }

  async getPreviewViews(cartItem: CompositionCartItem | null): Promise<readonly View2D[]> {
    const project = await cartItem?.getProject();
    return project?.getViewModels().getFirst("preview").getViews() ?? [];
  }

  getSortedValidItemCounts(cartItem: qem.cart.CartItem, optionName: string): number[] {
    return cartItem
      .getValidOptionValues(optionName)
      .map((value) => Number(value.getId()))
      .sort((a, b) => a - b);
  }

  /** The smallest valid count that is enough, else the largest. */
  findFittingStepForOption(
    cartItem: qem.cart.CartItem,
    optionName: string,
    shouldFitCount: number,
  ): number | undefined {
    const counts = this.getSortedValidItemCounts(cartItem, optionName);
    return counts.find((count) => count >= shouldFitCount) ?? counts.at(-1);
  }

  /** A product that is sold in one size has no such option, and stays as it is. */
  async setItemCountToNeeded(
    cartItem: CompositionCartItem,
    neededItemCount: number,
    optionName: string,
    commit = true,
  ): Promise<number | undefined> {
    const count = this.findFittingStepForOption(cartItem, optionName, neededItemCount);
    if (count !== undefined) {
      await cartItem.setOptionValueAndCommitIfRequested(optionName, String(count), commit);
    }
    return count;
  }

  async checkProjectCanBeDeactivated(): Promise<boolean> {
    if (!this.isUnsaved()) return true;
    const decision = await this.composerConfirms.confirmWithSaveOption(this.activeCartItem);
    switch (decision) {
      case ConfirmQuitDecision.DontQuit:
        return false;
      case ConfirmQuitDecision.DiscardChanges:
        return true;
      case ConfirmQuitDecision.SaveAndQuit:
        // Callers are route guards, for which a failure must mean staying.
        return this.saveProject().catch((error) => {
          console.error("The project could not be saved:", error);
          return false;
        });
      default:
        throw new Error(`Unexpected decision '${decision}'`);
    }
  }

  showLeaveConfirmationDialog(confirmMessage: string): Promise<boolean> {
    return askToLeave(this.confirms, confirmMessage);
  }

  async projectHasUnsavedChanges(): Promise<boolean> {
    const item = this.activeCartItem;
    return item !== null && this.projects.tenzoProjectHasUnsavedChanges(item);
  }

  private isUnsaved(): boolean {
    const { activeCartItem: item, project } = this;
    if (!item || !project) return false;
    return this.projects.tenzoIsUnsaved(item, project.getLastModified());
  }

  saveProject(): Promise<boolean> {
    return this.saveBy((item) => this.projects.tenzoSaveProject(item));
  }

  saveProjectAs(): Promise<boolean> {
    return this.saveBy((item) => this.projects.tenzoSaveProjectAs(item));
  }

  private async saveBy(save: (item: CompositionCartItem) => Promise<boolean>): Promise<boolean> {
    const item = this.activeCartItem;
    if (!item) return false;
    // The server gets the design as it is, which may not fit the options yet. A second press would cancel the save.
    this.loader.showLoader();
    await item.getProject().finally(() => this.loader.hideLoader());
    const isSaved = await save(item);
    // The time until the next one counts from the next change.
    if (isSaved) this.clearSaveReminder();
    return isSaved;
  }

  getSaveReminderTimeout(): number {
    return this.saveReminder.getSaveReminderTimeout();
  }

  setSaveReminderDisabled(disabled: boolean): void {
    this.saveReminder.setSaveReminderDisabled(disabled);
  }

  setSaveReminder(saveReminderTimeout?: number): Promise<void> {
    return this.saveReminder.setSaveReminder(saveReminderTimeout);
  }

  clearSaveReminder(): void {
    this.saveReminder.clearSaveReminder();
  }

  handleAutoSave(): Promise<void> {
    return this.saveReminder.handleAutoSave();
  }

  isMandatorySave(cartItem: qem.cart.CartItem): boolean {
    return this.saveReminder.isMandatorySave(cartItem);
  }

  loadProject(): void {
    this.projects.navigateToProjectList();
  }
}
