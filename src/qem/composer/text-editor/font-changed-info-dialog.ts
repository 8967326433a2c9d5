import { ElementError, type TextElement } from "../../composition";
import { OneTimeDialog } from "../dialogs";

const KEY = "qem.composer.fontChangedInfoDialog";

export function isFontMissing(element: TextElement): boolean {
  return (
    element.getError() === ElementError.MISSING_FONT ||
    !nuvel.fontRegistry.getWebFont(element.getFormatting().fontFamily)
  );
}

/** Asks before a text whose font is no longer offered takes another one. */
export class FontChangedInfoDialog extends OneTimeDialog {
  static {
    nuvel.register(this, "qem.composer.FontChangedInfoDialog");
  }

  private proceed: (() => unknown) | null | undefined;

  constructor(element: TextElement) {
    super(`${KEY}.title`);
    this.addText(nuvel.message(`${KEY}.information`))
      .addChoice(`${KEY}.cancel`, "")
      .addChoice(`${KEY}.continue`, "continue", () => {
        element.validateFontsInText();
        element.setFont(element.getFont());
        element.setError(null);
        this.proceed?.();
      });
  }

  override open(onContinue?: (() => unknown) | null): this {
    this.proceed = onContinue;
    return super.open();
  }
}

/** Goes on at once, or when the user has accepted the font that stands in. */
export function confirmFont(
  owner: nuvel.Object,
  element: TextElement,
  proceed: () => unknown,
): void {
  if (isFontMissing(element)) new FontChangedInfoDialog(element).closeWith(owner).open(proceed);
  else proceed();
}
