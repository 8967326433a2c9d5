import { animate, keyframes, style, transition, trigger } from "@angular/animations";
import { prefersReducedMotion } from "@/vrx-ui/motion";

const timing = (text: string) => (prefersReducedMotion() ? 0 : text);

const slide = timing("0.3s cubic-bezier(0.215, 0.610, 0.355, 1.000)");
const beyond = {
  bottom: "translateY(100%)",
  top: "translateY(-100%)",
  left: "translateX(-100%)",
  right: "translateX(100%)",
};

/** Bound to the side from which the element comes and to which it leaves. Slower than the kit's. */
export const slideInOutAnimation = trigger(
  "slideInOutAnimation",
  Object.entries(beyond).flatMap(([side, transform]) => [
    transition(`void => ${side}`, [style({ transform }), animate(slide)]),
    transition(`${side} => void`, animate(slide, style({ transform }))),
  ]),
);

const fade = (from: number, to: number) => [
  style({ opacity: from }),
  animate(timing("300ms ease-in"), style({ opacity: to })),
];

export const fadeInOutAnimation = trigger("fadeInOutAnimation", [
  transition(":enter, * => fadeIn", fade(0, 1)),
  transition(":leave, * => fadeOut", fade(1, 0)),
]);

const shakeSteps = [0, -5, 5, -5, 5, -5, 5, -5, 5, -5, 0].map((x, index) =>
  style({ transform: `translateX(${x}px)`, offset: index / 10 }),
);

export const shakeAnimation = trigger("shake", [
  transition("* => true", animate(timing("1s"), keyframes(shakeSteps))),
]);
