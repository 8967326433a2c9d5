import { IllegalArgumentError } from "../errors";
import { isMergeableAction, type UndoableAction } from "./MergeableAction";

/** A place in a transaction to which it can be rolled back. */
export class TransactionMarker implements UndoableAction {
  undo(): void {}
  redo(): void {}
}

/** The actions of one undo step, oldest first. */
export class Transaction {
  private readonly actions: UndoableAction[] = [];
  private lastModified = Date.now();
  /** Stays set after a rollback, so that what follows becomes a step of its own. */
  private marked = false;

  /** Adds an action in place of an earlier one where they merge; the result moves to the end. */
  addAction(action: UndoableAction): void {
    const mergeable = this.findMergeableAction(action);
    let added: UndoableAction | null = action;
    if (mergeable !== null && isMergeableAction(action)) {
      this.actions.splice(this.actions.indexOf(mergeable), 1);
      added = action.merge(mergeable);
    }
    if (added !== null) this.actions.push(added);
    this.lastModified = Date.now();
  }

  addActions(actions: readonly UndoableAction[]): void {
    for (const action of actions) this.addAction(action);
  }

  /** The latest action with which the given one merges. No action merges across a marker. */
  findMergeableAction(action: UndoableAction, isFirstAction = true): UndoableAction | null {
    if (!isMergeableAction(action)) return null;
    const last = this.actions.length - 1;
    for (let i = last; i >= 0; i--) {
      const candidate = this.actions[i];
      if (candidate instanceof TransactionMarker) return null;
      if (isMergeableAction(candidate) && action.canMerge(candidate, isFirstAction && i === last)) {
        return candidate;
      }
    }
    return null;
  }

  undo(): void {
    for (let i = this.actions.length - 1; i >= 0; i--) this.actions[i].undo();
  }

  redo(): void {
    for (const action of this.actions) action.redo();
  }

  isEmpty(): boolean {
    return this.actions.length === 0;
  }

  mark(forceNewMark = false): TransactionMarker {
    const last = this.actions.at(-1);
    if (!forceNewMark && last instanceof TransactionMarker) return last;

    const marker = new TransactionMarker();
    this.actions.push(marker);
    this.marked = true;
    return marker;
  }

  removeMarker(marker: TransactionMarker): this {
    const index = this.actions.indexOf(marker);
    if (index >= 0) this.actions.splice(index, 1);
    this.marked = this.actions.some((action) => action instanceof TransactionMarker);
    return this;
  }

  hasMarker(marker: TransactionMarker): boolean {
    return this.actions.includes(marker);
  }

  isMarkerOnly(): boolean {
    return this.actions.every((action) => action instanceof TransactionMarker);
  }

  /** Undoes and drops everything since the marker, and the marker itself. */
  rollback(marker: TransactionMarker): void {
    const position = this.actions.indexOf(marker);
    if (position < 0) throw new IllegalArgumentError("Rollback marker not found");
    while (this.actions.length > position) this.actions.pop()!.undo();
    this.lastModified = Date.now();
  }

  /** The time of the last change in milliseconds since 1970. */
  getLastModified(): number {
    return this.lastModified;
  }

  /** Whether any action continues one of the transaction before; the others need not match. */
  canMerge(previous: Transaction): boolean {
    if (this.marked || previous.marked) return false;
    return this.actions.some(
      (action, index) => previous.findMergeableAction(action, index === 0) !== null,
    );
  }

  /** A new transaction for both. */
  merge(previous: Transaction): Transaction {
    const merged = new Transaction();
    merged.actions.push(...previous.actions);
    merged.addActions(this.actions);
    return merged;
  }

  getActions(): UndoableAction[] {
    return [...this.actions];
  }

  /** Whether it holds changes of the view only. */
  isGlue(): boolean {
    return !this.isEmpty() && this.actions.every((action) => action.isGlue === true);
  }
}
