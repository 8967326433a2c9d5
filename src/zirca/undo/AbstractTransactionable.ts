import { IllegalStateError } from "../errors";
import type { Transactionable, TransactionManager } from "./TransactionManager";

/**
 * The base of model objects that hold a manager. An owner overrides `setTransactionManager` to set
 * its own first and then the same one on what it owns.
 */
export abstract class AbstractTransactionable implements Transactionable {
  constructor(private transactionManager: TransactionManager | null = null) {}

  /** A manager can be set and removed, but not replaced: its history would name a foreign object. */
  setTransactionManager(manager: TransactionManager | null): void {
    if (manager === this.transactionManager) return;
    if (manager !== null && this.transactionManager !== null) {
      throw new IllegalStateError("Element already has a transaction manager");
    }
    this.transactionManager = manager;
  }

  getTransactionManager(): TransactionManager | null {
    return this.transactionManager;
  }
}
