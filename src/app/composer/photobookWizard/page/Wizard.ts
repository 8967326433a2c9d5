import type { ActivatedRoute, Router } from "@angular/router";
import { compositionOf, workflowTag } from "../../../cart/cartItemWorkflow/Hooks";
import type { DeviceStatusService } from "../../../services/device/DeviceStatusService";
import type { HistoryService } from "../../../services/routing/HistoryService";
import {
  ScreenLockOrientation,
  type WorkflowService,
} from "../../../services/routing/WorkflowService";
import type { ToasterService } from "../../../services/ToasterService";
import { editorDialog } from "../../../shared/dialogs/editorDialog";
import { component, inject, input } from "../../../utils/bridge/marks";
import { focusFirstHeading } from "../../../utils/focusFirstHeading";
import type { VistrelXApp } from "../../../vrx/VistrelXApp";
import type { ComposerService } from "../../ComposerService";
import type { ImageSelectionService } from "../../pictures/ImageSelectionService";
import { listenInScope } from "../listenInScope";
import { claimDescription } from "../service/claimDescription";
import type { WizardService } from "../service/WizardService";
import { type WizardStep, wizardSteps } from "../service/WizardStep";

const forwardKeys: Readonly<Record<string, string>> = {
  COVER_SELECTION: "app.wizard.continue.toCover.button",
  THEME_SELECTION: "app.wizard.continue.toThemes.button",
};

/** Leads from the pictures over the cover to the theme. Each move is a navigation, so that "back" works. */
@component({ templateUrl: "Wizard.ng.html" })
@inject(
  "$scope",
  "WizardService",
  "ComposerService",
  "ImageSelectionService",
  "DeviceStatusService",
  "HistoryService",
  "ToasterService",
  "WorkflowService",
  "Router",
  "vrxApp",
)
export class Wizard {
  @input() cartItem!: qem.cart.CompositionCartItem;
  @input() currentStep: WizardStep = "IMAGE_SELECTION";
  @input() route!: ActivatedRoute;

  steps: readonly WizardStep[] = [];
  /** The book has been arranged as it was last asked for. */
  themeSelected = false;
  /** What the book lacks, and what helps. */
  notice: string | null = null;
  /** False where the theme is locked. */
  displayThemeSelection = true;
  /** The theme step lives from its first showing on. */
  themeSelectionActivated = false;
  readonly showPriceInfo: boolean;
  private engine!: qem.arvix.BookWizard;

  constructor(
    private readonly scope: angular.IScope,
    private readonly wizards: WizardService,
    private readonly composer: ComposerService,
    private readonly imageSelection: ImageSelectionService,
    private readonly deviceStatus: DeviceStatusService,
    private readonly history: HistoryService,
    private readonly toaster: ToasterService,
    private readonly workflow: WorkflowService,
    private readonly router: Router,
    private readonly vrxApp: VistrelXApp,
  ) {
    this.showPriceInfo = vrxApp.getBrandingValue(["isAvailable", "priceInfo"], true);
    composer.setProductChanged(false);
    deviceStatus.addOnlineListener(this.handleOnlineState, this, scope);
    listenInScope(scope, wizards.themeSelectedListeners, () => {
      composer.setProductChanged(true);
      this.themeSelected = true;
    });
  }

  $onInit(): void {
    this.startEngine();
    this.workflow.lockScreen(ScreenLockOrientation.Unlocked);
    // After a reload, or back from the editor: the pictures of the earlier steps are gone.
    if (this.currentStep !== "IMAGE_SELECTION") this.leaveForProduct();
    else this.enterStep();
  }

  $onChanges({ currentStep }: angular.IOnChangesObject): void {
    if (!currentStep || currentStep.isFirstChange()) return;
    this.enterStep();
    // The button that has led here would keep the focus, and a second press would skip the step.
    setTimeout(focusFirstHeading);
  }

  $onDestroy(): void {
    this.wizards.destroyWizard();
    this.workflow.setupDefaultScreenLock();
    this.composer.setProductChanged(false);
  }

  /** Counted from 1. */
  get step(): number {
    return Math.max(1, this.steps.indexOf(this.currentStep) + 1);
  }

  get titleKey(): string {
    return `app.wizard.step.${this.currentStep}`;
  }

  get stepStyle(): string {
    return `step-${this.currentStep.toLowerCase().replace("_", "-")}`;
  }

  get continueButtonKey(): string {
    if (this.currentStep === "THEME_SELECTION") return "app.wizard.finish.button";
    return forwardKeys[this.steps[this.step]] ?? "app.wizard.continue.button";
  }

  get canContinue(): boolean {
    return this.currentStep !== "THEME_SELECTION" || this.themeSelected;
  }

  /** While the book has no pictures, choosing some is the main action rather than going on. */
  get needsPictures(): boolean {
    return this.currentStep === "IMAGE_SELECTION" && this.engine.getPictures().length === 0;
  }

  getTabKey(step: WizardStep): string {
    const isLocked = step === "THEME_SELECTION" && !this.displayThemeSelection;
    return `app.wizard.step.${step}${isLocked ? ".locked" : ""}`;
  }

  getWizardSteps(composition: qem.composition.Composition): WizardStep[] {
    return wizardSteps.filter(
      (step) => step !== "COVER_SELECTION" || composition.hasEditableCover(),
    );
  }

  async nextStep(): Promise<void> {
    if (!this.canContinue) return;
    if (this.currentStep === "THEME_SELECTION") await this.finish();
    else if (this.step < this.steps.length) this.setStep(this.steps[this.step]);
  }

  previousStep(): void {
    this.history.back();
  }

  setStep(step: WizardStep): void {
    const isOffline = !this.deviceStatus.getDeviceOnline();
    if (step === "THEME_SELECTION" && isOffline && this.wizards.hasRemotePictures()) {
      const text = nuvel.message("app.wizard.changeStep.remotePicturesDeviceOffline");
      this.toaster.showFailureToast(text);
    } else if (step !== this.currentStep) {
      const { productId, productOptions } = this.route.snapshot.params;
      this.router.navigate([
        "/photobookWizard/wizard",
        { ...(productId && { productId }), ...(productOptions && { productOptions }), mode: step },
      ]);
    }
  }

  private startEngine(): void {
    const { cartItem, scope, wizards } = this;
    const composition = compositionOf(cartItem);
    this.engine = wizards.initWizard(cartItem);
    if (composition) this.steps = this.getWizardSteps(composition);
    listenInScope(scope, cartItem.onSetComposition(), () => {
      if (this.steps.length === 0) this.steps = this.getWizardSteps(compositionOf(cartItem)!);
    });

    this.displayThemeSelection = !cartItem.getProduct().hasTag(workflowTag("locktheme"));
    listenInScope(scope, this.engine.onChangeThemePictures(), () => {
      if (this.engine.getThemePictures().length === 1) this.displayThemeSelection = false;
    });
    listenInScope(scope, this.engine.onDropPictures(), () =>
      this.toaster.showFailureToast(nuvel.message("app.wizard.toast.picturesDropped")),
    );
    listenInScope(scope, this.engine.onLoadingThemesFinish(), () => {
      if (!this.engine.hasThemeFailed()) return;
      const text = nuvel.message("app.wizard.toast.themeFailed");
      this.toaster.showFailureToast(text);
    });
    listenInScope(scope, this.engine.onArrangement(), () => {
      this.notice = this.describeMissingPictures();
      wizards.themeSelectedListeners.trigger(this.engine.getTheme());
    });
    listenInScope(scope, this.engine.onArrangementFailed(), () => {
      this.themeSelected = false;
      this.notice = nuvel.message("app.wizard.arrangementFailed");
    });
  }

  private describeMissingPictures(): string | null {
    const count = this.engine.countMissingPictures();
    if (count === 0) return null;
    const canGrow = this.engine.getComposition()?.isIncreasePageCountAllowed();
    return nuvel.message(`app.wizard.missingPictures.${canGrow ? "morePages" : "fullBook"}`, count);
  }

  private enterStep(): void {
    const step = this.currentStep;
    this.wizards.closeDialogs();
    this.imageSelection.closePictureSource();
    this.themeSelectionActivated ||= step === "THEME_SELECTION";

    if (step === "THEME_SELECTION") this.engine.retryTheme();
    const needsWords = step !== "THEME_SELECTION" || this.displayThemeSelection;
    if (this.vrxApp.device === "phone" && needsWords && claimDescription(step)) {
      // The step's own dialogs open first, so that this one lies above them.
      this.scope.$applyAsync(() => this.wizards.openDescriptionDialog(this.steps, step));
    }
  }

  private handleOnlineState(online: boolean): void {
    const isStranded = this.currentStep === "THEME_SELECTION" && this.wizards.hasRemotePictures();
    if (!online && isStranded) this.setStep("IMAGE_SELECTION");
    if (online && this.currentStep === "THEME_SELECTION") this.engine?.retryTheme();
  }

  /** While an arrangement runs, the item's page count and its design don't fit each other. */
  private async finish(): Promise<void> {
    await this.engine.whenArranged();
    if (this.engine.isDestroyed() || this.currentStep !== "THEME_SELECTION") return;
    this.wizards.openDialog({
      ...editorDialog("editor-continue-dialog"),
      template: `<editor-continue-dialog [cart-item]="cartItem" (on-close)="closeThisDialog()"></editor-continue-dialog>`,
      scope: { cartItem: this.cartItem },
    });
  }

  private leaveForProduct(): void {
    if (this.vrxApp.platform !== "lumora") {
      const productId = this.cartItem.getProduct().getId();
      this.router.navigate(["/shop/product", productId], { replaceUrl: true });
    } else if (document.referrer) {
      location.href = document.referrer;
    } else {
      this.workflow.goToStartPage();
    }
  }
}
