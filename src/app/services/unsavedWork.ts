/**
 * Where it is. An editor offers to save its design, when it is left and when the application is to close; another screen
 * asks when it is left; the application keeps the rest whatever is shown.
 */
type Place = "editor" | "screen" | "application";

/** Something that the customer has made, and that is lost with the page unless it is saved or ordered. */
export interface Work {
  readonly place: Place;
  /** Asked at the moment itself, so that nobody has to tell of changes. */
  isUnsaved(): boolean;
}

/** All such work. Each kind is named here once, by whoever holds it. */
class UnsavedWork {
  private readonly works: Work[] = [];

  /** For as long as the application runs. */
  keep(work: Work): void {
    this.works.push(work);
  }

  exists(...places: readonly Place[]): boolean {
    return this.works.some(
      (work) => (places.length === 0 || places.includes(work.place)) && work.isUnsaved(),
    );
  }
}

export const unsavedWork = new UnsavedWork();

/** Unlike a container, a browser closes the page without asking the application. Returns a function that stops this. */
export function askBeforeUnload(isUnsaved = () => unsavedWork.exists()): () => void {
  const ask = (event: BeforeUnloadEvent) => {
    if (!isUnsaved()) return;
    event.preventDefault();
    // Older web views ask only when there is a text.
    event.returnValue = nuvel.message("app.editor.warning.cartItemChanged");
  };
  addEventListener("beforeunload", ask);
  return () => removeEventListener("beforeunload", ask);
}
