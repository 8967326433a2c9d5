import { BehaviorSubject } from "rxjs";

/** Lengths are pixels or CSS texts. */
export interface BreakpointQuery {
  readonly type?: string;
  readonly orientation?: "portrait" | "landscape";
  readonly minWidth?: number | string;
  readonly maxWidth?: number | string;
  readonly minHeight?: number | string;
  readonly maxHeight?: number | string;
}

/** A media query. */
export class Breakpoint {
  constructor(readonly query: BreakpointQuery) {}

  toString(): string {
    const { type, orientation, minWidth, maxWidth, minHeight, maxHeight } = this.query;
    return [
      type,
      orientation && `(orientation: ${orientation})`,
      minWidth && `(min-width: ${mediaLength(minWidth)})`,
      maxWidth && `(max-width: ${mediaLength(maxWidth)})`,
      minHeight && `(min-height: ${mediaLength(minHeight)})`,
      maxHeight && `(max-height: ${mediaLength(maxHeight)})`,
    ]
      .filter(Boolean)
      .join(" and ");
  }
}

function mediaLength(length: number | string): string {
  return typeof length === "number" ? `${length}px` : length;
}

export const Breakpoints = {
  Unmatched: "ui-unmatched-breakpoint",
  Landscape: "(orientation: landscape)",
  Portrait: "(orientation: portrait)",
  Medium: "(min-width: 768px) and (min-height: 425px)",
} as const;

/**
 * Whether any of the queries matches, now and from now on. The listener stays for the life of the page.
 * `deliver` runs each change, for callers whose screens must be updated with it.
 */
export function observeMediaQuery(
  query: string | Breakpoint | readonly (string | Breakpoint)[],
  deliver: (change: () => void) => void = (change) => change(),
): BehaviorSubject<boolean> {
  const media = matchMedia([query].flat().join(", "));
  const matches$ = new BehaviorSubject(media.matches);
  media.addEventListener("change", ({ matches }) => deliver(() => matches$.next(matches)));
  return matches$;
}

export const isTouchDevice$ = observeMediaQuery("(pointer:coarse)");
