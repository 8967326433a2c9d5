import { inject } from "../../../utils/bridge/marks";
import { AbstractPrintsDialog } from "../problems/AbstractPrintsDialog";
import "./troubleshooter.css";

type SolverType = qem.prints.troubleshooter.ProblemSolverType;
type Solution = qem.prints.validation.PrintProblemSolutionType;

interface TroubleShooterScope extends angular.dialog.IDialogScope {
  /** The tab to open. */
  readonly problemSolverType?: SolverType;
}

interface FormatEntry {
  readonly format: qem.prints.Format;
  readonly title: string;
}

/** Milliseconds for which the user sees that nothing is left. */
const CLOSING_DELAY = 1000;

/** Walks through the problems that the troubleshooter was loaded with, in a tab for each kind. */
@inject("$timeout")
export class TroubleShooterDialog extends AbstractPrintsDialog {
  readonly QUALITY = "QUALITY";
  readonly ASPECT_RATIO = "ASPECT_RATIO";
  readonly NONE = "NONE";
  readonly CROP = "CROP";
  readonly EXTEND = "EXTEND";

  declare protected readonly scope: TroubleShooterScope;
  currentSection: SolverType = this.scope.problemSolverType ?? this.QUALITY;
  troubleShooter!: qem.prints.troubleshooter.TroubleShooter;
  resolutionSolver!: qem.prints.troubleshooter.QualityProblemSolver;
  aspectRatioSolver!: qem.prints.troubleshooter.AspectRatioProblemSolver;
  currentProblem: qem.prints.validation.PrintProblem | null = null;
  currentFormat: qem.prints.Format | null = null;
  newFormats: readonly FormatEntry[] = [];
  newFormat: FormatEntry | null = null;
  aspectRatioSolutions: readonly Solution[] = [];
  aspectRatioSolution: Solution = this.NONE;
  currentProblemHasCropping = false;
  /** Bound by the template. */
  cropper?: qem.cropper.Cropper;

  private wantsFormatForAll = false;
  private wantsAspectRatioForAll = false;
  /** Made on this screen, and not yet applied. */
  private hasNewCut = false;
  private readonly preview = new qem.picedit.EditablePictureViewer();
  private closing?: angular.IPromise<void>;

  constructor(
    private readonly timeout: angular.ITimeoutService,
    ...base: ConstructorParameters<typeof AbstractPrintsDialog>
  ) {
    super(...base);
    const { scope, printsService } = this;
    printsService.troubleShooterListeners.add(this.setTroubleShooter, this, scope);
    scope.$watch(
      () => this.currentSection,
      () => (this.hasNewCut ? this.changeApectRatio() : this.showNextProblem()),
    );
    scope.$watch(
      () => this.newFormat,
      () => this.refreshResolutionPreview(),
    );
    scope.$watch(
      () => this.cropper,
      (cropper) => {
        cropper?.onChange().add(this.handleCut, this);
        this.refreshCropper();
      },
    );
    this.element.find(".EditablePictureViewer-viewer").append(this.preview.element);
    scope.$on("$destroy", () => {
      // Whoever has moved the frame and closes the dialog, or opens the other tab, takes that for done.
      if (this.hasNewCut) this.changeApectRatio();
      timeout.cancel(this.closing);
      if (!this.preview.isDestroyed()) this.preview.destroy();
      printsService.newTroubleShooter();
    });
  }

  private setTroubleShooter(troubleShooter: qem.prints.troubleshooter.TroubleShooter): void {
    this.troubleShooter = troubleShooter;
    [this.resolutionSolver, this.aspectRatioSolver] = troubleShooter.getProblemSolverList();
  }

  get canApplyFormatToAll(): boolean {
    return this.resolutionSolver.getProblemsCount() !== 1;
  }

  /** A switch that is disabled counts as off. */
  get applyFormatToAll(): boolean {
    return this.wantsFormatForAll && this.canApplyFormatToAll;
  }

  set applyFormatToAll(isOn: boolean) {
    this.wantsFormatForAll = isOn;
  }

  /** A cut made by hand belongs to one picture. */
  get canApplyAspectRatioToAll(): boolean {
    const isCutByHand = this.aspectRatioSolution === this.CROP && this.currentProblemHasCropping;
    return this.aspectRatioSolver.getProblemsCount() !== 1 && !isCutByHand;
  }

  get applyAspectRatioToAll(): boolean {
    return this.wantsAspectRatioForAll && this.canApplyAspectRatioToAll;
  }

  set applyAspectRatioToAll(isOn: boolean) {
    this.wantsAspectRatioForAll = isOn;
  }

  private get qualityProblem(): qem.prints.validation.PrintQualityProblem | null {
    const problem = this.currentProblem;
    return problem instanceof qem.prints.validation.PrintQualityProblem ? problem : null;
  }

  private get shapeProblem(): qem.prints.validation.PrintAspectRatioProblem | null {
    const problem = this.currentProblem;
    return problem instanceof qem.prints.validation.PrintAspectRatioProblem ? problem : null;
  }

  /** What stands for the current problem on the screen. */
  get stage(): "preview" | "cropper" | "empty" {
    if (!this.currentProblem) return "empty";
    return this.shapeProblem && this.aspectRatioSolution === this.CROP ? "cropper" : "preview";
  }

  get formatButtonKey(): string {
    const verb = this.newFormat?.format === this.currentFormat ? "acceptFormat" : "changeFormat";
    return `app.prints.troubleShooter.${verb}${this.applyFormatToAll ? "All" : ""}.button`;
  }

  /** Tells screen readers what an answer has led to. */
  get announcement(): string {
    const isQuality = this.currentSection === this.QUALITY;
    const solver = isQuality ? this.resolutionSolver : this.aspectRatioSolver;
    if (this.currentProblem) {
      const name = this.currentProblem.getPrint().getPicture().getName();
      return nuvel.message("app.prints.troubleShooter.current", name, solver.getProblemsCount());
    }
    return nuvel.message(
      `app.prints.troubleShooter.noWarnings.${isQuality ? "quality" : "aspectRatio"}.title`,
      solver.getSolvedProblemsCount(),
      solver.getSkippedProblemsCount(),
    );
  }

  private showNextProblem(): void {
    if (this.currentSection === this.QUALITY) this.nextResolutionProblem();
    else this.nextAspectRatioProblem();
    this.refreshCropper();
    if (this.currentProblem) return;
    // The buttons are about to be disabled, which would take the focus out of the dialog.
    const hasFocus = this.element.find(".steps :focus").length > 0;
    if (hasFocus) this.element.find(".tabs > .active")[0].focus();
    this.checkFinished();
  }

  private nextResolutionProblem(): void {
    const problem = this.resolutionSolver.getNextProblem();
    this.currentProblem = problem;
    this.currentFormat = problem?.getCurrentFormat() ?? null;
    this.newFormats = (problem?.getNewFormats() ?? []).map(({ format, recommended, original }) => {
      const [name, note] = [format.getName(), recommended ? "recommended" : original && "original"];
      const title = note
        ? nuvel.message(`app.prints.troubleShooter.newFormat.${note}`, name)
        : name;
      return { format, title };
    });
    // The first is the recommended one, or the only one. The present one comes last, and alone keeps a cut.
    this.newFormat = this.newFormats.at(problem?.hasPrintCropping() ? -1 : 0) ?? null;
    this.preview.setProvider(this.resolutionSolver);
  }

  private refreshResolutionPreview(): void {
    const [problem, format] = [this.qualityProblem, this.newFormat?.format];
    if (!problem || !format) return;
    problem.setSolution("CHANGE_FORMAT", format);
    const isCut = problem.getPrint().isCropDefaultOrActive();
    const isFixed = !format.isVariableFormat();
    this.preview.setUseCssBackgroundSizeCoverInsteadOfContain(isFixed && isCut);
    this.preview.setFixedSize(isFixed ? format.getProduct().getSize() : null, true);
    this.resolutionSolver.refreshEditablePicture();
  }

  private nextAspectRatioProblem(): void {
    const problem = this.aspectRatioSolver.getNextProblem();
    this.currentProblem = problem;
    this.aspectRatioSolutions = problem?.getSolutions() ?? [];
    this.aspectRatioSolution = this.aspectRatioSolutions[0] ?? this.NONE;
    this.preview.setProvider(this.aspectRatioSolver);
    this.preview.setUseCssBackgroundSizeCoverInsteadOfContain(false);
    this.preview.setFixedSize(problem?.getCurrentFormat().getProduct().getSize() ?? null, true);
    this.refreshCroppingPreview();
  }

  /** Each solution starts from the print's own cropping. */
  refreshCroppingPreview(): void {
    const problem = this.shapeProblem;
    problem?.clearSolution();
    problem?.setSolution(this.aspectRatioSolution);
    this.hasNewCut = false;
    this.currentProblemHasCropping = problem?.hasPrintCropping() ?? false;
    this.aspectRatioSolver.refreshEditablePicture();
  }

  private refreshCropper(): void {
    this.cropper?.setProvider(this.shapeProblem && this.aspectRatioSolver);
  }

  private handleCut(): void {
    this.hasNewCut = true;
    this.currentProblemHasCropping = true;
    this.wantsAspectRatioForAll = false;
    this.scope.$applyAsync();
  }

  changeFormat(): void {
    const [problem, format] = [this.qualityProblem, this.newFormat?.format];
    if (!problem || !format) return;
    problem.setSolution("CHANGE_FORMAT", format.getProductId());
    this.resolutionSolver.solveProblem(problem, this.applyFormatToAll);
    this.showNextProblem();
  }

  changeApectRatio(): void {
    const problem = this.shapeProblem;
    if (!problem) return;
    this.hasNewCut = false;
    this.aspectRatioSolver.solveProblem(problem, this.applyAspectRatioToAll);
    this.showNextProblem();
  }

  skip(): void {
    const { qualityProblem, shapeProblem } = this;
    if (qualityProblem) this.resolutionSolver.skipProblem(qualityProblem, this.applyFormatToAll);
    if (shapeProblem) this.aspectRatioSolver.skipProblem(shapeProblem, this.applyAspectRatioToAll);
    this.showNextProblem();
  }

  private isFinished(): boolean {
    return this.troubleShooter.getProblemSolverList().every((each) => !each.getProblemsCount());
  }

  private checkFinished(): void {
    if (this.isFinished()) this.closing ??= this.timeout(() => this.close(), CLOSING_DELAY);
  }

  close(): void {
    this.scope.closeThisDialog(this.isFinished());
  }
}
