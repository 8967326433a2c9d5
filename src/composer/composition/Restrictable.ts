import { equals } from "@/zirca/object";
import { AbstractTransactionable } from "@/zirca/undo/AbstractTransactionable";
import { recordAction } from "@/zirca/undo/TransactionManager";
import { recordAppendAction, recordRemoveAction } from "@/zirca/undo/undoActions";
import { CompositionChangeVisibility } from "./changes";

/**
 * What pages and elements have in common: a list of operations that the user may not carry out on
 * them. The model only keeps the list; editors ask before they offer an operation.
 */
export abstract class Restrictable extends AbstractTransactionable {
  private restrictions: readonly string[] = [];

  abstract change(visibility?: CompositionChangeVisibility): void;

  /** Names that are not supported are dropped without an error. */
  isRestrictionSupported(_operation: string): boolean {
    return true;
  }

  getRestrictions(): readonly string[] {
    return this.restrictions;
  }

  setRestrictions(restrictions: readonly string[]): this {
    const previous = this.restrictions;
    const supported = restrictions.filter((operation) => this.isRestrictionSupported(operation));
    if (equals(supported, previous)) return this;

    this.restrictions = supported;
    // Not as a property change, which would merge past the records of `restrict` and `allow`.
    recordAction(this, {
      undo: () => this.setRestrictions(previous),
      redo: () => this.setRestrictions(supported),
    });
    this.change(CompositionChangeVisibility.NONE);
    return this;
  }

  clearRestrictions(): this {
    return this.setRestrictions([]);
  }

  restrict(operation: string): this {
    if (this.isRestricted(operation) || !this.isRestrictionSupported(operation)) return this;

    this.restrictions = [...this.restrictions, operation];
    recordAppendAction(this, this.restrict, this.allow, operation);
    this.change(CompositionChangeVisibility.NONE);
    return this;
  }

  allow(operation: string): this {
    if (this.isAllowed(operation)) return this;

    this.restrictions = this.restrictions.filter((restriction) => restriction !== operation);
    recordRemoveAction(this, this.allow, this.restrict, this.restrict, operation);
    this.change(CompositionChangeVisibility.NONE);
    return this;
  }

  isRestricted(operation: string): boolean {
    return this.restrictions.includes(operation);
  }

  isAllowed(operation: string): boolean {
    return !this.isRestricted(operation);
  }
}
