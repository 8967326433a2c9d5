import type { Transactionable } from "./TransactionManager";

/** Runs the operation; when it fails, what it changed is undone. */
export function atomicOperation<Result>(
  transactionable: Transactionable,
  operation: () => Result,
): Result {
  const manager = transactionable.getTransactionManager();
  return manager === null ? operation() : manager.atomic(operation);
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
