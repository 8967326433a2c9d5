/*
 * Gathers the pointer directives in one constant tuple, which a component can list whole in its
 * `imports`.
 */
import { DoubleTapDirective } from "./DoubleTapDirective";
import { HoldDirective } from "./HoldDirective";
import { PointerDownDirective } from "./PointerDownDirective";
import { TapDirective } from "./TapDirective";

export const pointerDirectives = [
  TapDirective,
  HoldDirective,
  PointerDownDirective,
  DoubleTapDirective,
] as const;
