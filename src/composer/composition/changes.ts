import type { Page } from "./Page";
import type { PageElement } from "./PageElement";
import type { PageGroup } from "./PageGroup";

/** How far a change shows. */
export const CompositionChangeVisibility = {
  /** Nowhere: restrictions and flags. */
  NONE: 0,
  /** In the page group, but in no page's own content. */
  VIEW: 1,
  PAGE: 2,
} as const;
export type CompositionChangeVisibility =
  (typeof CompositionChangeVisibility)[keyof typeof CompositionChangeVisibility];

export type CompositionChangeTarget = PageElement | Page | PageGroup;

/** On a paused signal, successive events of one target merge into the most visible of them. */
export class CompositionChangeEvent<
  Target extends CompositionChangeTarget = CompositionChangeTarget,
> {
  constructor(
    readonly target: Target,
    readonly visibility: CompositionChangeVisibility = CompositionChangeVisibility.PAGE,
  ) {}

  getTarget(): Target {
    return this.target;
  }

  getVisibility(): CompositionChangeVisibility {
    return this.visibility;
  }

  canMergeWith(other: CompositionChangeEvent): boolean {
    return other.target === this.target;
  }

  mergeWith({ visibility }: CompositionChangeEvent): CompositionChangeEvent<Target> {
    const higher = visibility > this.visibility ? visibility : this.visibility;
    return new CompositionChangeEvent(this.target, higher);
  }
}

/** In milliseconds; a power of two, so that adding it to the clock's time is exact. */
const STAMP_STEP = 2 ** -10;

let lastStamp = 0;

/**
 * The time in milliseconds since 1970, later than every stamp before it. Images are cached by these
 * stamps, so two changes within one millisecond must not share one.
 */
export function createChangeStamp(): number {
  lastStamp = Math.max(Date.now(), lastStamp + STAMP_STEP);
  return lastStamp;
}
