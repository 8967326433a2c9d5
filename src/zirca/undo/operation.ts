import { type Pausable, whilePaused } from "../Signal";
import type { Transactionable } from "./TransactionManager";

/** Runs the operation; when it fails, what it changed is undone. */
export function atomicOperation<Result>(
  transactionable: Transactionable,
  operation: () => Result,
): Result {
  const manager = transactionable.getTransactionManager();
  return manager === null ? operation() : manager.atomic(operation);
}

/** Announces all changes of the operation as one. When it fails, what it changed is undone. */
export function changeAtOnce<Result>(
  owner: Transactionable & { readonly onChange: Pausable },
  operation: () => Result,
): Result {
  return whilePaused([owner.onChange], () => atomicOperation(owner, operation));
}

/**
 * Whether an undo, a redo or a rollback is running. A setter then sets its own value and no more:
 * what followed from it the first time has records of its own.
 */
export function isReplaying(transactionable: Transactionable): boolean {
  return transactionable.getTransactionManager()?.isProcessing() ?? false;
}

/** Runs the operation without recording changes of the view. */
export function ignoreGlue<Result>(
  transactionable: Transactionable,
  operation: () => Result,
): Result {
  const manager = transactionable.getTransactionManager();
  if (manager === null) return operation();

  const wasIgnored = manager.isIgnoreGlue();
  manager.setIgnoreGlue(true);
  try {
    return operation();
  } finally {
    manager.setIgnoreGlue(wasIgnored);
  }
}
