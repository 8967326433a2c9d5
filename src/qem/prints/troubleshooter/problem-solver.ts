import type {
  EditablePicture,
  EditablePictureProvider,
} from "../../picedit/editor/editable-picture";
import type { PrintList } from "../list/print-list";
import type { PrintProblem } from "../validation/problems";
import type { TroubleShooter } from "./trouble-shooter";

export const ProblemSolverType = { QUALITY: "QUALITY", ASPECT_RATIO: "ASPECT_RATIO" } as const;
export type ProblemSolverType = (typeof ProblemSolverType)[keyof typeof ProblemSolverType];

/** Walks through the problems of one kind. Previews and the crop tool get the picture of the next one from it. */
export abstract class ProblemSolver<P extends PrintProblem = PrintProblem>
  implements EditablePictureProvider
{
  static {
    nuvel.register(this, "qem.prints.troubleshooter.ProblemSolver");
  }

  private problems: readonly P[] = [];
  private solvedCount = 0;
  private skippedCount = 0;

  constructor(
    protected readonly troubleShooter: TroubleShooter,
    private readonly type: ProblemSolverType,
  ) {}

  onEditablePictureSelected(): nuvel.ListenerList<EditablePicture | null> {
    return nuvel.listOf(this, "onEditablePictureSelected");
  }

  getType(): ProblemSolverType {
    return this.type;
  }

  setProblems(problems: readonly P[]): void {
    for (const problem of problems) problem.clearSolution();
    this.problems = problems;
    this.solvedCount = 0;
    this.skippedCount = 0;
    this.refreshEditablePicture();
  }

  removeProblems(problems: readonly unknown[]): void {
    const removed = new Set(problems);
    // Solving one problem ends another when their prints merge.
    this.problems = this.problems.filter((each) => !removed.has(each) && each.isPresent());
    this.refreshEditablePicture();
  }

  getNextProblem(): P | null {
    return this.problems[0] ?? null;
  }

  /** Counts the open problems. */
  getProblemsCount(): number {
    return this.problems.length;
  }

  getSolvedProblemsCount(): number {
    return this.solvedCount;
  }

  getSkippedProblemsCount(): number {
    return this.skippedCount;
  }

  /** Applies the problem's solution to its print, or with `all` to those of all open problems. */
  abstract solveProblem(problem: P, all?: boolean): void;

  skipProblem(problem: P, all = false): void {
    const skipped = this.chooseProblems(problem, all);
    this.skippedCount += skipped.length;
    this.removeProblems(skipped);
  }

  protected chooseProblems(problem: P, all: boolean): readonly P[] {
    return all ? this.problems : [problem];
  }

  protected closeAsSolved(problems: readonly P[]): void {
    this.solvedCount += problems.length;
    this.troubleShooter.removeProblems(problems);
  }

  protected requirePrintList(): PrintList {
    const list = this.troubleShooter.getPrintList();
    if (!list) throw new nuvel.IllegalStateError("No printlist defined.");
    return list;
  }

  getEditablePicture(): EditablePicture | null {
    return this.getNextProblem()?.getEditablePicture() ?? null;
  }

  refreshEditablePicture(): void {
    this.onEditablePictureSelected().trigger(this.getEditablePicture());
  }
}
