import { IllegalArgumentError, IllegalStateError } from "../errors";
import { type Signal, signal } from "../Signal";
import type { UndoableAction } from "./MergeableAction";
import { Transaction, type TransactionMarker } from "./Transaction";

/** An object that records its changes, when it has a manager to record them on. */
export interface Transactionable {
  getTransactionManager(): TransactionManager | null;
}

/**
 * The undo history of an editor. Models record an action for each change; the actions collect in the
 * current transaction, which `commit` closes as one undo step.
 */
export class TransactionManager {
  @signal readonly onChange!: Signal<TransactionManager>;

  /** Both oldest first: the last entry is the one next to the present state. */
  private readonly undoStack: Transaction[] = [];
  private readonly redoStack: Transaction[] = [];
  private current = new Transaction();
  /** While set, nothing is recorded: undoing calls the models' setters, which record again. */
  private processing = false;
  private mergeThreshold = 1000;
  private maxSize = 0;
  private ignoreGlue = false;

  recordAction(action: UndoableAction): void {
    if (this.processing) return;
    this.redoStack.length = 0;
    this.current.addAction(action);
  }

  /** Closes the current transaction as one undo step, or joins it to the step before. */
  commit(): void {
    const { current } = this;
    if (current.isEmpty()) return;

    const previous = this.undoStack.at(-1);
    if (previous !== undefined && this.continues(current, previous)) {
      this.undoStack.pop();
      const merged = current.merge(previous);
      if (!merged.isEmpty()) this.undoStack.push(merged);
    } else if (previous !== undefined || !current.isGlue()) {
      this.undoStack.push(current);
    }
    this.current = new Transaction();
    this.trim();
    this.onChange.emit(this);
  }

  isCommitted(): boolean {
    return this.current.isEmpty();
  }

  /**
   * A marker for a later `rollback`. It keeps the current transaction open. Where one has just been set it is the
   * same, unless the caller wants one of its own.
   */
  mark(forceNewMark = false): TransactionMarker {
    return this.current.mark(forceNewMark);
  }

  /**
   * Undoes and drops what is not committed, or everything since the marker. What a committed step
   * holds before the marker becomes the current transaction again.
   */
  rollback(marker: TransactionMarker | null = null): void {
    this.process(() => {
      if (marker !== null) {
        this.rollbackTo(marker);
      } else {
        if (this.current.isEmpty()) return;
        this.current.undo();
        this.current = new Transaction();
      }
      this.onChange.emit(this);
    });
  }

  /** The one that would be undone next. */
  getLastStep(): Transaction | undefined {
    return this.undoStack.findLast((transaction) => !transaction.isMarkerOnly());
  }

  /** For good, nothing can be redone: for steps that are taken back unasked. */
  undo(forGood = false): void {
    this.checkCommitted();
    this.process(() => {
      let transaction = this.undoStack.pop();
      while (transaction?.isMarkerOnly()) transaction = this.undoStack.pop();
      if (transaction === undefined) return;
      transaction.undo();
      if (forGood) this.redoStack.length = 0;
      else this.redoStack.push(transaction);
      this.trim();
      this.onChange.emit(this);
    });
  }

  redo(): void {
    this.checkCommitted();
    this.process(() => {
      const transaction = this.redoStack.pop();
      if (transaction === undefined) return;
      transaction.redo();
      this.undoStack.push(transaction);
      this.trim();
      this.onChange.emit(this);
    });
  }

  canUndo(): boolean {
    return this.isCommitted() && this.undoStack.some((transaction) => !transaction.isMarkerOnly());
  }

  canRedo(): boolean {
    return this.isCommitted() && this.redoStack.length > 0;
  }

  isProcessing(): boolean {
    return this.processing;
  }

  /** Runs the operation; when it fails, undoes what it recorded and passes the failure on. */
  atomic<Result>(operation: () => Result): Result {
    const marker = this.current.mark(true);
    let result: Result;
    try {
      result = operation();
    } catch (error) {
      // An operation that undid or reset everything has taken the marker with it.
      if (this.holds(marker)) {
        this.process(() => {
          // Only an operation that committed has changed what can be undone.
          if (this.rollbackTo(marker)) this.onChange.emit(this);
        });
      }
      throw error;
    }
    this.current.removeMarker(marker);
    return result;
  }

  /** Forgets the whole history. */
  reset(): void {
    if (this.processing) {
      throw new IllegalStateError(
        "Can't reset transaction manager while processing undo/redo operation",
      );
    }
    this.undoStack.length = 0;
    this.redoStack.length = 0;
    this.current = new Transaction();
    this.onChange.emit(this);
  }

  setIgnoreGlue(ignoreGlue: boolean): void {
    this.ignoreGlue = ignoreGlue;
  }

  /** Whether changes of the view are left out of the history. */
  isIgnoreGlue(): boolean {
    return this.ignoreGlue;
  }

  /** Matching changes less than this many milliseconds apart become one undo step. */
  setMergeThreshold(milliseconds: number): void {
    this.mergeThreshold = milliseconds;
  }

  getMergeThreshold(): number {
    return this.mergeThreshold;
  }

  getMaxSize(): number {
    return this.maxSize;
  }

  /** How many steps can be undone, and redone; 0 means all. */
  setMaxSize(size: number): void {
    if (size === this.maxSize) return;
    this.maxSize = size;
    this.trim();
  }

  private continues(current: Transaction, previous: Transaction): boolean {
    const distance = Math.abs(current.getLastModified() - previous.getLastModified());
    return (
      (distance < this.mergeThreshold && current.canMerge(previous)) ||
      (current.isGlue() && previous.isGlue())
    );
  }

  private holds(marker: TransactionMarker): boolean {
    return (
      this.current.hasMarker(marker) ||
      this.undoStack.some((transaction) => transaction.hasMarker(marker))
    );
  }

  /** Returns whether the marker lay in a committed step. */
  private rollbackTo(marker: TransactionMarker): boolean {
    if (this.current.hasMarker(marker)) {
      this.current.rollback(marker);
      return false;
    }
    const position = this.undoStack.findIndex((transaction) => transaction.hasMarker(marker));
    if (position < 0) throw new IllegalArgumentError("Rollback marker not found");

    while (this.undoStack.length > position) {
      this.current.undo();
      this.current = this.undoStack.pop()!;
    }
    this.current.rollback(marker);
    // What could be redone was recorded on top of a state that is gone.
    this.redoStack.length = 0;
    return true;
  }

  private process(operation: () => void): void {
    const wasProcessing = this.processing;
    this.processing = true;
    try {
      operation();
    } finally {
      this.processing = wasProcessing;
    }
  }

  private checkCommitted(): void {
    if (!this.isCommitted()) throw new IllegalStateError("Current transaction is not committed");
  }

  private trim(): void {
    if (this.maxSize <= 0) return;
    for (const stack of [this.undoStack, this.redoStack]) {
      if (stack.length > this.maxSize) stack.splice(0, stack.length - this.maxSize);
    }
  }
}

/** Records on the object's manager; without one, the change can't be undone. */
export function recordAction(transactionable: Transactionable, action: UndoableAction): void {
  transactionable.getTransactionManager()?.recordAction(action);
}

export function commit(transactionable: Transactionable): void {
  transactionable.getTransactionManager()?.commit();
}
