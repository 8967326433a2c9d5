/*
 * Gathers concrete visibility directives in one readonly tuple, where as const keeps the class
 * types; the abstract base they extend is left out.
 */
import { BleedCheckboxDirective } from "./BleedCheckboxDirective";
import { IfMaximizedElementDirective } from "./IfMaximizedElementDirective";
import { IfMultiViewDirective } from "./IfMultiViewDirective";
import { IfPictureElementDirective } from "./IfPictureElementDirective";
import { IfTextElementDirective } from "./IfTextElementDirective";

export const VISIBILITY_DIRECTIVES = [
  BleedCheckboxDirective,
  IfMaximizedElementDirective,
  IfMultiViewDirective,
  IfPictureElementDirective,
  IfTextElementDirective,
] as const;
