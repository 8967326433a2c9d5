/*
 * Undoable edits of a text held by some container, either in part or as a whole. Partial edits
 * keep the piece of text and its index, and undo or redo them through an inserter and a remover
 * that the container supplies. Changes of the whole text keep the old and the new value and can
 * merge with one another. The two functions at the end build a partial edit and hand it to the
 * transaction manager.
 */
import type { UndoableAction } from "@/zirca/undo/MergeableAction";
import { recordAction, type Transactionable } from "@/zirca/undo/TransactionManager";
import { ChangePropertyAction, type Setter } from "@/zirca/undo/undoActions";

/**
 * The container is passed as `this`, so its methods can be given unbound.
 */
type TextInserter<Container> = (this: Container, text: string, index: number) => void;
type TextRemover<Container> = (this: Container, start: number, end: number) => void;

/** A text put into a container's text at an index. */
export class InsertTextAction<Container> implements UndoableAction {
  constructor(
    private readonly container: Container,
    private readonly inserter: TextInserter<Container>,
    private readonly remover: TextRemover<Container>,
    private readonly text: string,
    private readonly index: number,
  ) {}

  undo(): void {
    // The end is exclusive: "abc" inserted at 5 is taken out from 5 to 8. This relies on the
    // container's text being as it was right after the insertion.
    this.remover.call(this.container, this.index, this.index + this.text.length);
  }

  redo(): void {
    this.inserter.call(this.container, this.text, this.index);
  }
}

/**
 * A removal is an insertion run backwards: undo inserts the text and redo takes it out. The text
 * must be exactly what was removed, since its length also sets the range.
 */
export class RemoveTextAction<Container> implements UndoableAction {
  private readonly insertion: InsertTextAction<Container>;

  constructor(
    container: Container,
    remover: TextRemover<Container>,
    inserter: TextInserter<Container>,
    text: string,
    index: number,
  ) {
    this.insertion = new InsertTextAction(container, inserter, remover, text, index);
  }

  undo(): void {
    this.insertion.redo();
  }

  redo(): void {
    this.insertion.undo();
  }
}

/**
 * A change of the whole text. `revision` counts the partial edits made before it: one between two
 * changes names places in a text that merging them would drop.
 */
export class ChangeTextAction<Target> extends ChangePropertyAction<Target, string> {
  constructor(
    object: Target,
    setter: Setter<Target, string>,
    oldText: string,
    newText: string,
    private readonly revision: number,
  ) {
    super(object, setter, oldText, newText);
  }

  override canMerge(previous: UndoableAction): boolean {
    // A partial edit in between raises the count, so changes with revisions 3 and 4 stay apart
    // even if the base class would merge them.
    return (
      previous instanceof ChangeTextAction &&
      previous.revision === this.revision &&
      super.canMerge(previous)
    );
  }

  override merge(previous: ChangeTextAction<Target>): UndoableAction | null {
    // Going from "a" to "ab" and back to "a" leaves nothing to undo, hence null. From "a" to "ab"
    // to "abc" becomes one change from "a" to "abc".
    if (previous.oldValue === this.newValue) return null;
    return new ChangeTextAction(
      this.object,
      this.setter,
      previous.oldValue,
      this.newValue,
      this.revision,
    );
  }
}

export function recordInsertTextAction<Container extends Transactionable>(
  container: Container,
  inserter: TextInserter<Container>,
  remover: TextRemover<Container>,
  text: string,
  index: number,
): void {
  recordAction(container, new InsertTextAction(container, inserter, remover, text, index));
}

export function recordRemoveTextAction<Container extends Transactionable>(
  container: Container,
  remover: TextRemover<Container>,
  inserter: TextInserter<Container>,
  text: string,
  index: number,
): void {
  // The caller passes the removed text along, because undo has no other source for it.
  recordAction(container, new RemoveTextAction(container, remover, inserter, text, index));
}
