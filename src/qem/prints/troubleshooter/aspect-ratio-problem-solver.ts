import type { Print } from "../model/print";
import {
  type PrintAspectRatioProblem,
  PrintProblem,
  PrintProblemSolutionType,
} from "../validation/problems";
import { ProblemSolver, ProblemSolverType } from "./problem-solver";
import type { TroubleShooter } from "./trouble-shooter";

const { CROP, EXTEND } = PrintProblemSolutionType;

/** Has pictures cut to their format, or printed whole with borders. */
export class AspectRatioProblemSolver extends ProblemSolver<PrintAspectRatioProblem> {
  static {
    nuvel.register(this, "qem.prints.troubleshooter.AspectRatioProblemSolver");
  }

  constructor(troubleShooter: TroubleShooter) {
    super(troubleShooter, ProblemSolverType.ASPECT_RATIO);
  }

  override solveProblem(problem: PrintAspectRatioProblem, all = false): void {
    if (!(problem instanceof PrintProblem)) {
      throw new nuvel.IllegalArgumentError("Problem is no print problem");
    }
    const list = this.requirePrintList();
    const type = problem.getSolutionType();
    // A print whose format doesn't offer the solution stays open.
    const solved = this.chooseProblems(problem, all).filter(
      (each) => each === problem || type !== EXTEND || each.getSolutions().includes(type),
    );
    list.getPrints().update(() => {
      for (const each of solved) {
        // Every picture gets its own cut: the one on the screen fits no other.
        each.setSolution(type);
        this.applySolution(each);
      }
    });
    this.closeAsSolved(solved);
  }

  private applySolution(problem: PrintAspectRatioProblem): void {
    const [print, type] = [problem.getPrint(), problem.getSolutionType()];
    print.update(() => {
      if (type === EXTEND) this.setPrintToExtend(print);
      if (type === CROP) {
        this.setPrintToCrop(print);
        print.getEditablePicture().setCropping(problem.getEditablePicture().getCropping());
      }
      print.setModifiedByUser("FIXED_ASPECT_RATIO_PROBLEM");
    });
  }

  /** A product without such an option cuts anyway. */
  setPrintToCrop(print: Print): void {
    print.setOptions(print.getPrintsContainer()?.getOptions().findAdjustment("cropping") ?? {});
  }

  setPrintToExtend(print: Print): void {
    const choice = print.getPrintsContainer()?.getOptions().findAdjustment("extending");
    if (!choice) throw new nuvel.IllegalArgumentError("No autoAdjustment-extend option available");
    print.setOptions(choice);
  }
}
