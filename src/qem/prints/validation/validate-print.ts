/*
 * Checks one print for too few pixels and for a picture shape unlike that of its format. Each
 * finding goes to the validator as a condition together with a factory for the problem. A shape
 * mismatch counts as either cutting or extending, never both, and a kind that the user has settled
 * makes its condition false.
 */
import { setProblem } from "../../composition/checks/set-problem";
import type { Print } from "../model/print";
import type { PrintsContainer } from "../model/prints-container";
import {
  PrintCuttingProblem,
  PrintExtendingProblem,
  PrintProblemType,
  PrintQualityProblem,
} from "./problems";
import { getPrintedSize, getShortfall, toLandscape } from "./sizes";

/** Shapes that differ by less are the same to the eye. */
const ASPECT_RATIO_TOLERANCE = 0.01;

/** Binary fractions miss decimal ones by less. */
const EPSILON = 1e-9;

export function validatePrint(
  print: Print,
  container: PrintsContainer,
  validator: nuvel.validation.Validator,
): void {
  const size = toLandscape(getPrintedSize(print.getPhotoCartItem()));
  const isTooSmall =
    !print.isProblemSolvedByUser(PrintProblemType.QUALITY) &&
    getShortfall(size, print.getMinPictureSize()) > EPSILON;
  setProblem(validator, "quality", isTooSmall, () => new PrintQualityProblem(print, container));

  // The picture is turned to landscape, so this counts on a landscape format size. A 3:2 picture
  // on a 4:3 format gives 1.5 - 1.333 = 0.167, which is another shape.
  const difference = Math.abs(size.getAspectRatio() - print.getFormatSize().getAspectRatio());
  const hasOtherShape =
    !print.isProblemSolvedByUser(PrintProblemType.ASPECT_RATIO) &&
    !print.isVariableFormat() &&
    difference >= ASPECT_RATIO_TOLERANCE - EPSILON;
  const isCut = hasOtherShape && print.isCropDefaultOrActive();
  const isExtended = hasOtherShape && !isCut;
  setProblem(validator, "cutting", isCut, () => new PrintCuttingProblem(print, container));
  setProblem(validator, "extending", isExtended, () => new PrintExtendingProblem(print, container));
}
