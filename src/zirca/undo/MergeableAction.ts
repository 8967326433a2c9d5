/** One undoable change. */
export interface UndoableAction {
  undo(): void;
  redo(): void;
  /** Set for changes of the view (zoom, scroll), which are no undo steps of their own at the start. */
  readonly isGlue?: boolean;
}

/** An action that can take the place of an earlier one. */
export interface MergeableAction extends UndoableAction {
  /** `noActionsInBetween` tells that `previous` directly precedes this action. */
  canMerge(previous: UndoableAction, noActionsInBetween: boolean): boolean;
  /** One action for both, or null when they cancel out. */
  merge(previous: UndoableAction): UndoableAction | null;
}

export function isMergeableAction(action: UndoableAction): action is MergeableAction {
  const { canMerge, merge } = action as Partial<MergeableAction>;
  return typeof canMerge === "function" && typeof merge === "function";
}
