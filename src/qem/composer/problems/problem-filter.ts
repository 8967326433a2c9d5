import { validation } from "../../composition";

/** Whether a widget's markup asks for problems of that group. */
export function isProblemShown(
  widget: nuvel.ui.Component,
  problem: nuvel.validation.Problem,
): boolean {
  if (problem instanceof validation.PageProblem)
    return widget.getData("showPageProblems", "false") === "true";
  return (
    !(problem instanceof validation.PictureProblem) ||
    widget.getData("showPictureProblems", "true") === "true"
  );
}
