export { AspectRatioProblemSolver } from "./aspect-ratio-problem-solver";
export { ProblemSolver, ProblemSolverType } from "./problem-solver";
export { QualityProblemSolver } from "./quality-problem-solver";
export { TroubleShooter } from "./trouble-shooter";
export { TroubleshooterBar } from "./troubleshooter-bar";
