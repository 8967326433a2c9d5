export { FormatWrapper } from "./format-wrapper";
export {
  PrintAspectRatioProblem,
  PrintCuttingProblem,
  PrintExtendingProblem,
  PrintProblem,
  PrintProblemSolutionType,
  PrintProblemType,
  PrintQualityProblem,
  type ProblemsCountInfo,
} from "./problems";
