import type { PrintList } from "../list/print-list";
import { PrintAspectRatioProblem, PrintQualityProblem } from "../validation/problems";
import { AspectRatioProblemSolver } from "./aspect-ratio-problem-solver";
import { QualityProblemSolver } from "./quality-problem-solver";

type Problem = nuvel.validation.Problem;

/** Hands a set of problems to a solver for each kind. It serves one opening of its dialog. */
export class TroubleShooter {
  static {
    nuvel.register(this, "qem.prints.troubleshooter.TroubleShooter");
  }

  private readonly solvers = [
    new QualityProblemSolver(this),
    new AspectRatioProblemSolver(this),
  ] as const;
  private printList: PrintList | null = null;
  private isForAll = false;

  getPrintList(): PrintList | null {
    return this.printList;
  }

  setPrintList(list: PrintList | null): void {
    this.printList = list;
  }

  getProblemSolverList(): readonly [QualityProblemSolver, AspectRatioProblemSolver] {
    return this.solvers;
  }

  /** Whether the whole order is being repaired, and not only the selected prints. */
  isAll(): boolean {
    return this.isForAll;
  }

  setup(problems: readonly Problem[], all = false): void {
    const [quality, aspectRatio] = this.solvers;
    this.isForAll = all;
    quality.setProblems(problems.filter((each) => each instanceof PrintQualityProblem));
    aspectRatio.setProblems(problems.filter((each) => each instanceof PrintAspectRatioProblem));
  }

  /** With them go the problems of prints that have left the order, as moved ones have. */
  removeProblems(problems: readonly Problem[]): void {
    for (const solver of this.solvers) solver.removeProblems(problems);
  }
}
