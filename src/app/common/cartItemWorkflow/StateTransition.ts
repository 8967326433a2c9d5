/** What runs around a step of the road from a product to the cart. */
export interface TransitionHooks {
  readonly before?: () => Promise<void>;
  readonly after?: () => Promise<void>;
}

/** A step from one screen to the next for products that carry the tag; without a tag, for all. */
export class StateTransition {
  constructor(
    readonly sourceState: string,
    readonly targetState: string,
    readonly tag?: string,
    readonly hooks?: TransitionHooks,
  ) {}
}
