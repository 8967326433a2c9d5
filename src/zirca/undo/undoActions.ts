/*
 * Records changes of a model as actions that can be undone and redone by calling its methods
 * again. The functions at the end build an action from an object, its methods and the values
 * involved, and hand it to the transaction manager; they don't make the change themselves. An
 * action calls the stored methods with the stored object as `this`. When a newer change of a
 * property merges with an older one, the result takes its old value from the older and its new
 * value from the newer.
 */
import { isEquatable } from "../protocols";
import type { MergeableAction, UndoableAction } from "./MergeableAction";
import { recordAction, type Transactionable } from "./TransactionManager";

// Actions keep no state of their own: they call the model's public operations again. Two actions
// concern the same property when they name the same setter, so pass the class's method itself.

export type Setter<Target, Value> = (this: Target, value: Value) => unknown;
export type IndexedSetter<Target, Key, Value> = (this: Target, key: Key, value: Value) => unknown;
/**
 * What these methods return is ignored, so one that returns `this` or a boolean fits as well.
 */
export type Inserter<Container, Subject, Reference> = (
  this: Container,
  subject: Subject,
  reference: Reference,
) => unknown;
export type SubjectOperation<Container, Subject> = (this: Container, subject: Subject) => unknown;

/**
 * Tells whether a merged change ends where it began. Changes 1 to 2 and 2 to 1 merge to old value
 * 1 and new value 1, which cancel out. Only the new value is asked for `equals`, so two separate
 * but equal objects can cancel out too.
 */
function cancelsOut(oldValue: unknown, newValue: unknown): boolean {
  return newValue === oldValue || (isEquatable(newValue) && newValue.equals(oldValue));
}

/** What the two kinds of property changes share; they don't merge with each other. */
abstract class SetterAction<Target, Value> implements UndoableAction {
  /**
   * The values are kept as given, without a copy. A value that is later changed in place would no
   * longer restore what was there before.
   */
  constructor(
    protected readonly object: Target,
    protected readonly setter: Setter<Target, Value>,
    protected readonly oldValue: Value,
    protected readonly newValue: Value,
  ) {}

  /**
   * The setter runs in full, with whatever it does besides storing the value. Setters can ask
   * `isReplaying` to leave that out.
   */
  undo(): void {
    this.setter.call(this.object, this.oldValue);
  }

  redo(): void {
    this.setter.call(this.object, this.newValue);
  }

  /**
   * Compares by identity. A bound copy or an arrow function created for each call would differ
   * every time, and its changes would never merge.
   */
  protected hasSameProperty(other: SetterAction<unknown, unknown>): boolean {
    return other.object === this.object && other.setter === this.setter;
  }
}

export class ChangePropertyAction<Target, Value>
  extends SetterAction<Target, Value>
  implements MergeableAction
{
  /**
   * Leaves out `noActionsInBetween`, so actions in between are no obstacle here. The `instanceof`
   * test keeps out changes of the view, even those with the same setter.
   */
  canMerge(previous: UndoableAction): boolean {
    return previous instanceof ChangePropertyAction && this.hasSameProperty(previous);
  }

  /**
   * `this` is the newer action and the argument the older. Changes 1 to 2 and 2 to 5 become 1 to
   * 5, so one undo goes back to 1. Null means that nothing is left to undo.
   */
  merge({ oldValue }: ChangePropertyAction<Target, Value>): UndoableAction | null {
    if (cancelsOut(oldValue, this.newValue)) return null;
    return new ChangePropertyAction(this.object, this.setter, oldValue, this.newValue);
  }
}

/** A change of the view, which merges only with the action directly before it. */
export class ChangeGluePropertyAction<Target, Value>
  extends SetterAction<Target, Value>
  implements MergeableAction
{
  readonly isGlue = true;

  /**
   * The merged action forgets the value between the two. With another action in between, that
   * value belongs to the view in which the other action took place, so both are kept.
   */
  canMerge(previous: UndoableAction, noActionsInBetween: boolean): boolean {
    return (
      noActionsInBetween &&
      previous instanceof ChangeGluePropertyAction &&
      this.hasSameProperty(previous)
    );
  }

  merge({ oldValue }: ChangeGluePropertyAction<Target, Value>): UndoableAction | null {
    if (cancelsOut(oldValue, this.newValue)) return null;
    return new ChangeGluePropertyAction(this.object, this.setter, oldValue, this.newValue);
  }
}

/** A change of one entry of a keyed property. */
export class ChangeIndexedPropertyAction<Target, Key, Value> implements MergeableAction {
  constructor(
    private readonly object: Target,
    private readonly setter: IndexedSetter<Target, Key, Value>,
    private readonly key: Key,
    private readonly oldValue: Value,
    private readonly newValue: Value,
  ) {}

  undo(): void {
    this.setter.call(this.object, this.key, this.oldValue);
  }

  redo(): void {
    this.setter.call(this.object, this.key, this.newValue);
  }

  /**
   * Keys are compared with `===`, so an object used as key must be the same instance. Changes of
   * keys 1 and 2 stay apart even though they share object and setter.
   */
  canMerge(previous: UndoableAction): boolean {
    return (
      previous instanceof ChangeIndexedPropertyAction &&
      previous.object === this.object &&
      previous.key === this.key &&
      previous.setter === this.setter
    );
  }

  merge({ oldValue }: ChangeIndexedPropertyAction<Target, Key, Value>): UndoableAction | null {
    if (cancelsOut(oldValue, this.newValue)) return null;
    return new ChangeIndexedPropertyAction(
      this.object,
      this.setter,
      this.key,
      oldValue,
      this.newValue,
    );
  }
}

/** `reference` is the index of the subject or the item that follows it. */
export class InsertAction<Container, Subject, Reference> implements UndoableAction {
  /**
   * The reference is fixed when the action is made. An index fits again on redo because later
   * changes of the container have been undone by then.
   */
  constructor(
    private readonly container: Container,
    private readonly inserter: Inserter<Container, Subject, Reference>,
    private readonly remover: SubjectOperation<Container, Subject>,
    private readonly subject: Subject,
    private readonly reference: Reference,
  ) {}

  undo(): void {
    this.remover.call(this.container, this.subject);
  }

  redo(): void {
    this.inserter.call(this.container, this.subject, this.reference);
  }
}

/** Without a reference, the subject was the last and is appended again. */
export class RemoveAction<Container, Subject, Reference> implements UndoableAction {
  constructor(
    private readonly container: Container,
    private readonly remover: SubjectOperation<Container, Subject>,
    private readonly inserter: Inserter<Container, Subject, Reference>,
    private readonly appender: SubjectOperation<Container, Subject>,
    private readonly subject: Subject,
    private readonly reference: Reference | null = null,
  ) {}

  /**
   * Only null means the end. Index 0 is a valid reference, and a plain truth test would append an
   * item that was first. An undefined reference has already become null through the default value.
   */
  undo(): void {
    if (this.reference === null) this.appender.call(this.container, this.subject);
    else this.inserter.call(this.container, this.subject, this.reference);
  }

  redo(): void {
    this.remover.call(this.container, this.subject);
  }
}

/**
 * An insertion at the end. It keeps no reference, since appending finds the same place again once
 * the container is as it was before.
 */
export class AppendAction<Container, Subject> implements UndoableAction {
  constructor(
    private readonly container: Container,
    private readonly appender: SubjectOperation<Container, Subject>,
    private readonly remover: SubjectOperation<Container, Subject>,
    private readonly subject: Subject,
  ) {}

  undo(): void {
    this.remover.call(this.container, this.subject);
  }

  redo(): void {
    this.appender.call(this.container, this.subject);
  }
}

/**
 * Equal values are not filtered out here: `cancelsOut` is asked only when two actions merge, so
 * callers have to skip a change that changes nothing.
 */
export function recordChangePropertyAction<Target extends Transactionable, Value>(
  object: Target,
  setter: Setter<Target, Value>,
  oldValue: Value,
  newValue: Value,
): void {
  recordAction(object, new ChangePropertyAction(object, setter, oldValue, newValue));
}

/** Also commits whatever else is pending. Does nothing where changes of the view are ignored. */
export function recordAndCommitChangeGluePropertyAction<Target extends Transactionable, Value>(
  object: Target,
  setter: Setter<Target, Value>,
  oldValue: Value,
  newValue: Value,
): void {
  const manager = object.getTransactionManager();
  // Undoing a change of the view comes here too, and would commit the step that is half undone.
  if (manager === null || manager.isIgnoreGlue() || manager.isProcessing()) return;
  // Recorded before the commit, so that it belongs to the step that the commit ends.
  manager.recordAction(new ChangeGluePropertyAction(object, setter, oldValue, newValue));
  manager.commit();
}

export function recordChangeIndexedPropertyAction<Target extends Transactionable, Key, Value>(
  object: Target,
  setter: IndexedSetter<Target, Key, Value>,
  key: Key,
  oldValue: Value,
  newValue: Value,
): void {
  recordAction(object, new ChangeIndexedPropertyAction(object, setter, key, oldValue, newValue));
}

export function recordInsertAction<Container extends Transactionable, Subject, Reference>(
  container: Container,
  inserter: Inserter<Container, Subject, Reference>,
  remover: SubjectOperation<Container, Subject>,
  subject: Subject,
  reference: Reference,
): void {
  recordAction(container, new InsertAction(container, inserter, remover, subject, reference));
}

/**
 * The reference has to be found before the subject is removed, as the container can't tell its
 * place afterwards.
 */
export function recordRemoveAction<Container extends Transactionable, Subject, Reference>(
  container: Container,
  remover: SubjectOperation<Container, Subject>,
  inserter: Inserter<Container, Subject, Reference>,
  appender: SubjectOperation<Container, Subject>,
  subject: Subject,
  reference: Reference | null = null,
): void {
  recordAction(
    container,
    new RemoveAction(container, remover, inserter, appender, subject, reference),
  );
}

/**
 * Both methods have the same type, so the compiler accepts them in the wrong order; undo would
 * then append the subject a second time.
 */
export function recordAppendAction<Container extends Transactionable, Subject>(
  container: Container,
  appender: SubjectOperation<Container, Subject>,
  remover: SubjectOperation<Container, Subject>,
  subject: Subject,
): void {
  recordAction(container, new AppendAction(container, appender, remover, subject));
}
