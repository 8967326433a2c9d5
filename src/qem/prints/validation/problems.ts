import { EditablePictureWrapper } from "../../picedit/editor/editable-picture";
import type { Format } from "../model/format";
import type { Print } from "../model/print";
import type { PrintsContainer } from "../model/prints-container";
import { type FormatWrapper, rankFormats } from "./format-wrapper";

export const PrintProblemType = { QUALITY: "QUALITY", ASPECT_RATIO: "ASPECT_RATIO" } as const;
export type PrintProblemType = (typeof PrintProblemType)[keyof typeof PrintProblemType];

export const PrintProblemSolutionType = {
  CHANGE_FORMAT: "CHANGE_FORMAT",
  CROP: "CROP",
  EXTEND: "EXTEND",
  NONE: "NONE",
} as const;
export type PrintProblemSolutionType =
  (typeof PrintProblemSolutionType)[keyof typeof PrintProblemSolutionType];

const { CHANGE_FORMAT, CROP, EXTEND, NONE } = PrintProblemSolutionType;

/** What will disappoint about a print, and the solution that the user is considering. */
export abstract class PrintProblem extends nuvel.validation.Problem {
  static {
    nuvel.register(this, "qem.prints.validation.PrintProblem");
  }

  private solutionType: PrintProblemSolutionType = NONE;
  private solutionData: unknown = null;
  private workingCopy: EditablePictureWrapper | null = null;

  constructor(
    /** Under which the print's validator holds it. */
    private readonly key: string,
    private readonly print: Print,
    private readonly container: PrintsContainer,
  ) {
    super(nuvel.message(`qem.prints.problem.${key}`));
  }

  getPrint(): Print {
    return this.print;
  }

  getPrintsContainer(): PrintsContainer {
    return this.container;
  }

  getCurrentFormat(): Format {
    return this.container.getFormat();
  }

  hasPrintCropping(): boolean {
    return this.print.getPhotoCartItem().getCropping() !== null;
  }

  /** False once the print has lost the problem or left the order. */
  isPresent(): boolean {
    const { print } = this;
    return !!print.getPrintsContainer() && print.getValidator().getProblem(this.key) === this;
  }

  /** A working copy, on which a solution is tried out. */
  getEditablePicture(): EditablePictureWrapper {
    this.workingCopy ??= new EditablePictureWrapper(this.print.getEditablePicture());
    return this.workingCopy;
  }

  getSolutionType(): PrintProblemSolutionType {
    return this.solutionType;
  }

  getSolutionData(): unknown {
    return this.solutionData;
  }

  setSolution(type: PrintProblemSolutionType, data: unknown = null): void {
    this.solutionType = type;
    this.solutionData = data;
  }

  /** Forgets what was tried out: the print may have been edited since. */
  clearSolution(): void {
    this.solutionType = NONE;
    this.solutionData = null;
    this.workingCopy = null;
  }
}

/** The picture has too few pixels for the format. */
export class PrintQualityProblem extends PrintProblem {
  static {
    nuvel.register(this, "qem.prints.validation.PrintQualityProblem");
  }

  constructor(print: Print, container: PrintsContainer) {
    super("quality", print, container);
  }

  getNewFormats(): FormatWrapper[] {
    return rankFormats(this.getPrint(), this.getCurrentFormat().getPrintsInstance().getFormats());
  }

  /** The data of a change of format is the format or its id. */
  override setSolution(type: PrintProblemSolutionType, data?: unknown): void {
    if (type !== CHANGE_FORMAT) {
      super.setSolution(type);
      return;
    }
    const order = this.getCurrentFormat().getPrintsInstance();
    const isId = typeof data === "string" || typeof data === "number";
    const format = isId ? order.getFormatById(data) : order.getFormats().find((f) => f === data);
    if (!format) throw new nuvel.IllegalArgumentError("The given solutionData isn't valid");
    super.setSolution(type, format);
    // A print loses its cropping when it moves.
    const cropping = this.getPrint().getPhotoCartItem().getCropping();
    this.getEditablePicture().setCropping(format === this.getCurrentFormat() ? cropping : null);
  }
}

/** The picture has another shape than the format. */
export abstract class PrintAspectRatioProblem extends PrintProblem {
  static {
    nuvel.register(this, "qem.prints.validation.PrintAspectRatioProblem");
  }

  /** The print's present way comes first. */
  getSolutions(): PrintProblemSolutionType[] {
    const options = this.getCurrentFormat().getOptions();
    if (this.getPrint().isCropDefaultOrActive()) {
      return options.hasExtendingOptionValue() ? [CROP, EXTEND] : [CROP];
    }
    return options.hasCroppingOptionValue() ? [EXTEND, CROP] : [EXTEND];
  }

  override setSolution(type: PrintProblemSolutionType, data?: unknown): void {
    if (type === this.getSolutionType()) return;
    super.setSolution(type, data);
    const own = type === EXTEND ? this.getPrint().getPhotoCartItem().getCropping() : null;
    this.getEditablePicture().setCropping(type === CROP ? this.getFittedCropping() : own);
  }

  /** The print's cropping in the shape of the format, also while the print is still extended. */
  private getFittedCropping(): qem.io.Cropping | null {
    const item = this.getPrint().getPhotoCartItem().clone();
    item.setOptions(this.getCurrentFormat().getOptions().findAdjustment("cropping") ?? {});
    return item.getCorrectedCropping();
  }
}

export class PrintCuttingProblem extends PrintAspectRatioProblem {
  static {
    nuvel.register(this, "qem.prints.validation.PrintCuttingProblem");
  }

  constructor(print: Print, container: PrintsContainer) {
    super("cutting", print, container);
  }
}

export class PrintExtendingProblem extends PrintAspectRatioProblem {
  static {
    nuvel.register(this, "qem.prints.validation.PrintExtendingProblem");
  }

  constructor(print: Print, container: PrintsContainer) {
    super("extending", print, container);
  }
}

export interface ProblemsCountInfo {
  readonly total: number;
  readonly printAspectRatioProblems: number;
  readonly printQualityProblems: number;
}

export function countProblems(problems: readonly nuvel.validation.Problem[]): ProblemsCountInfo {
  return {
    total: problems.length,
    printAspectRatioProblems: problems.filter((p) => p instanceof PrintAspectRatioProblem).length,
    printQualityProblems: problems.filter((p) => p instanceof PrintQualityProblem).length,
  };
}
