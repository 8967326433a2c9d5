import { type Element, ElementError, validation } from "../../composition";
import { OneTimeDialog } from "../dialogs";

const KEY = "qem.composer.warningInfoDialog";

function explain(
  element: Element,
  problem?: nuvel.validation.Problem,
): [className: string, text: string] {
  if (problem instanceof validation.PictureQualityProblem)
    return ["picture-warning", "pictureWarning"];
  if (problem instanceof validation.TextOverflowProblem) return ["text-warning", "textWarning"];
  switch (problem instanceof validation.ElementErrorProblem && element.getError()) {
    case ElementError.UNRESOLVED_PICTURE:
      return ["picture-load-warning", "pictureLoadWarning"];
    case ElementError.UNRESOLVED_TEXT_IMAGE_PICTURE:
      return ["text-load-warning", "textLoadWarning"];
    case ElementError.MISSING_FONT:
      return ["missing-font-warning", "missingFontWarning"];
    default:
      return ["general-warning", "generalWarning"];
  }
}

/** Explains the first problem of an element. */
export class WarningInfoDialog extends OneTimeDialog {
  static {
    nuvel.register(this, "qem.composer.WarningInfoDialog");
  }

  constructor(element: Element) {
    super(`${KEY}.title`);
    const [problem] = element.getValidator().getProblems();
    const [className, text] = explain(element, problem);
    this.addClass(className)
      .addText(nuvel.message(`${KEY}.${text}`, problem?.getMessage() ?? ""))
      .addChoice(`${KEY}.close`, "continue");
  }
}
