import type { Element, Page } from "../../composition";

function remember(pages: readonly Page[]): () => void {
  const states = pages.map((page) => page.remember());
  return () => {
    for (const restore of states) restore();
  };
}

export function getPagesOf(elements: readonly Element[]): Page[] {
  return [...new Set(elements.flatMap((element) => element.getPage() ?? []))];
}

/**
 * A change of the content of some pages. Subclasses only tell how to make it. Undo, redo and a change that fails
 * half-way bring the pages' remembered state back, with the same elements, which other commands hold.
 */
export abstract class PagesCommand extends nuvel.Command {
  private restoreOld: (() => void) | null = null;
  private restoreNew: (() => void) | null = null;

  constructor(
    protected readonly pages: readonly Page[],
    finalized = true,
  ) {
    super("", finalized);
  }

  /** Fetches what the change needs; the pages aren't touched before that is there. */
  protected load(): Promise<unknown> | null {
    return null;
  }

  /** A gesture's command runs at every move: it must start from its own start values, never from its last result. */
  protected abstract change(): void;

  /** After the change and after each redo: selects what is new, marks what was used. */
  protected showResult(): void {}

  override hasEffect(): boolean {
    return this.pages.length > 0;
  }

  override doCommand(): Promise<void> | undefined {
    const loading = this.restoreNew ? null : this.load();
    if (loading) return loading.then(() => this.run());
    this.run();
    return undefined;
  }

  private run(): void {
    this.restoreOld ??= remember(this.pages);
    try {
      // Validating the whole design is too much for every move of a pointer.
      if (this.isFinalized()) this.update(this.restoreNew ?? (() => this.change()));
      else this.change();
    } catch (error) {
      this.update(this.restoreOld);
      throw error;
    }
    this.showResult();
  }

  override undoCommand(): void {
    if (!this.restoreOld) throw new nuvel.IllegalStateError("Illegal undo state");
    this.restoreNew = remember(this.pages);
    this.update(this.restoreOld);
  }

  private update(change: () => void): void {
    const composition = this.pages[0]?.getComposition();
    if (composition) composition.update(change);
    else change();
  }
}

/** The same simple change of each of some elements. */
export class ChangeElementsCommand<E extends Element> extends PagesCommand {
  constructor(
    private readonly elements: readonly E[],
    private readonly changeElement: (element: E) => void,
  ) {
    super(getPagesOf(elements));
  }

  protected override change(): void {
    for (const element of this.elements) this.changeElement(element);
  }
}
