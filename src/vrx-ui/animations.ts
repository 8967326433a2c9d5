/*
 * Builds the enter and leave animations that components bind in their templates. Two helpers turn
 * a style and a duration into animation steps, the constants apply them to fading and to the four
 * sides, and the triggers attach the steps to an element's insertion and removal.
 */
import {
  type AnimationTriggerMetadata,
  animate,
  style,
  transition,
  trigger,
} from "@angular/animations";
import { DEFAULT, FAST, VERY_FAST } from "./durations";
import { prefersReducedMotion } from "./motion";

export { DEFAULT, FAST, HOVER_DEFAULT, VERY_FAST } from "./durations";

type Styles = Record<string, string | number>;

/**
 * Under reduced motion the duration is 0, so elements jump to their end state. The constants below
 * call this while the module loads, so a preference changed later doesn't reach them until a
 * reload.
 */
const timing = (duration: string) => (prefersReducedMotion() ? 0 : `${duration} ease-in-out`);
/**
 * Sets the away style first; `animate` without a style then runs to the element's own computed
 * style.
 */
const enterFrom = (away: Styles, duration: string) => [style(away), animate(timing(duration))];
const leaveTo = (away: Styles, duration: string) => [animate(timing(duration), style(away))];

const transparent = { opacity: 0 };
/**
 * Percentages in a translation refer to the element's own size, so 100% moves it by exactly its
 * width or height.
 */
const beyond = {
  left: { transform: "translateX(-100%)" },
  right: { transform: "translateX(100%)" },
  top: { transform: "translateY(-100%)" },
  bottom: { transform: "translateY(100%)" },
};

export const fadeIn = enterFrom(transparent, DEFAULT);
export const fadeOut = leaveTo(transparent, DEFAULT);
export const slideInLeft = enterFrom(beyond.left, FAST);
export const slideInRight = enterFrom(beyond.right, FAST);
export const slideInTop = enterFrom(beyond.top, FAST);
export const slideInBottom = enterFrom(beyond.bottom, FAST);
export const slideOutLeft = leaveTo(beyond.left, FAST);
export const slideOutRight = leaveTo(beyond.right, FAST);
export const slideOutTop = leaveTo(beyond.top, FAST);
export const slideOutBottom = leaveTo(beyond.bottom, FAST);

export function createTimedFadeInOut(name: string, duration: string): AnimationTriggerMetadata {
  return trigger(name, [
    transition(":enter", enterFrom(transparent, duration)),
    transition(":leave", leaveTo(transparent, duration)),
  ]);
}

// Templates bind each trigger by the name of its constant: `@fadeInOutAnimation`.

export const fadeInOutAnimation = createTimedFadeInOut("fadeInOutAnimation", DEFAULT);
export const fadeInOutFastAnimation = createTimedFadeInOut("fadeInOutFastAnimation", FAST);
export const fadeInOutVeryFastAnimation = createTimedFadeInOut(
  "fadeInOutVeryFastAnimation",
  VERY_FAST,
);

/** Bound to the side from which the element comes and to which it leaves. */
export const slideInOutAnimation = trigger("slideInOutAnimation", [
  transition("void => left", slideInLeft),
  transition("void => right", slideInRight),
  transition("void => top", slideInTop),
  transition("void => bottom", slideInBottom),
  transition("left => void", slideOutLeft),
  transition("right => void", slideOutRight),
  transition("top => void", slideOutTop),
  transition("bottom => void", slideOutBottom),
]);
