import { MovePrintsCommand } from "../list/commands";
import { Format } from "../model/format";
import { PrintProblemSolutionType, PrintQualityProblem } from "../validation/problems";
import { ProblemSolver, ProblemSolverType } from "./problem-solver";
import type { TroubleShooter } from "./trouble-shooter";

/** Moves prints to a format for which their pictures are large enough, or accepts the one they have. */
export class QualityProblemSolver extends ProblemSolver<PrintQualityProblem> {
  static {
    nuvel.register(this, "qem.prints.troubleshooter.QualityProblemSolver");
  }

  constructor(troubleShooter: TroubleShooter) {
    super(troubleShooter, ProblemSolverType.QUALITY);
  }

  override solveProblem(problem: PrintQualityProblem, all = false): void {
    const format = getChosenFormat(problem);
    const list = this.requirePrintList();
    const problems = this.chooseProblems(problem, all);
    if (format.getProductId() === problem.getCurrentFormat().getProductId()) {
      list.getPrints().update(() => {
        for (const each of problems) each.getPrint().setModifiedByUser("ACCEPT_QUALITY_PROBLEM");
      });
      this.closeAsSolved(problems);
      return;
    }
    // Each print keeps its paper. One that the format doesn't come on stays open, as does one that has the format. A cut
    // would be lost, so the customer decides for each.
    const solved = problems.filter(
      (each) =>
        each === problem ||
        (each.getCurrentFormat() !== format &&
          format.offersOptionsOf(each.getPrint()) &&
          !each.hasPrintCropping()),
    );
    const prints = solved.map((each) => each.getPrint());
    list.doCommand(new MovePrintsCommand(list, prints, format));
    this.closeAsSolved(solved);
  }
}

function getChosenFormat(problem: unknown): Format {
  if (!(problem instanceof PrintQualityProblem)) {
    throw new nuvel.IllegalArgumentError("Problem is no quality problem");
  }
  const [type, format] = [problem.getSolutionType(), problem.getSolutionData()];
  if (type !== PrintProblemSolutionType.CHANGE_FORMAT) {
    throw new nuvel.IllegalArgumentError(`Invalid solution for quality problems: ${type}`);
  }
  if (!(format instanceof Format)) {
    throw new nuvel.IllegalArgumentError("The given problemData is not a valid format");
  }
  return format;
}
