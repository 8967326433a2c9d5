/*
 * Sorts problems into rows by class name and passes the events of each row on as its own. `add`
 * finds or creates the row, stores the problem there and refreshes, which renders the rows,
 * enables the button if there are any and closes the popup if there are none. For many problems,
 * put the calls between `beginUpdate` and `endUpdate`, so that the rows are refreshed once at the
 * end.
 */
import { getProblemClassName, ProblemListCollection } from "./problem-list-collection";
import "./problem-list.css";

type Problem = nuvel.validation.Problem;

/** A button whose popup lists problems, one row for each kind. It is disabled while there are none. */
export class ProblemList extends nuvel.ui.PopupButton {
  static {
    nuvel.register(this, "qem.ui.ProblemList");
  }

  private readonly collections = new Map<string, ProblemListCollection>();
  private hasNavigation = this.getData("showNavigation", "true") === "true";
  /**
   * While true, `refresh` does nothing. It is a flag and not a count, so the first `endUpdate`
   * ends nested updates too.
   */
  private isUpdating = false;
  /**
   * The class last put on the popup, kept so that it can be taken off when the direction changes.
   */
  private directionClass = "";

  constructor(element?: HTMLElement | string | null) {
    super(element);
    this.getPopup().addClass("problemlist");
    this.disable();
    nuvel.ui.window.on("resize", this.refresh, this);
  }

  /** The user has stepped to another problem of a row. */
  override onChanged(): nuvel.ListenerList<Problem> {
    return nuvel.listOf(this, "onChanged");
  }

  /** The user has chosen a row: the problem that it shows. */
  onSelected(): nuvel.ListenerList<Problem> {
    return nuvel.listOf(this, "onSelected");
  }

  /** The user has chosen a row: all its problems. */
  onMultiSelected(): nuvel.ListenerList<Problem[]> {
    return nuvel.listOf(this, "onMultiSelected");
  }

  getProblemCollection(problem: Problem): ProblemListCollection {
    const name = getProblemClassName(problem);
    let collection = this.collections.get(name);
    if (!collection) {
      collection = new ProblemListCollection();
      collection.onChanged().add((shown) => this.onChanged().trigger(shown));
      collection.onSelected().add((shown) => this.onSelected().trigger(shown));
      collection.onMultiSelected().add((all) => this.onMultiSelected().trigger(all));
      collection.setNavigation(this.hasNavigation);
      this.collections.set(name, collection);
      this.getPopup().append(collection);
    }
    // A new row is still empty at this point; `add` refreshes again once the problem is in it.
    this.refresh();
    return collection;
  }

  setNavigation(hasNavigation: boolean): void {
    this.hasNavigation = hasNavigation;
    for (const collection of this.collections.values()) collection.setNavigation(hasNavigation);
  }

  beginUpdate(): void {
    this.isUpdating = true;
  }

  add(problem: Problem): void {
    this.getProblemCollection(problem).add(problem);
    this.refresh();
  }

  endUpdate(): void {
    this.isUpdating = false;
    this.refresh();
  }

  /** Drops the problems. The button keeps its text. */
  override empty(): this {
    for (const collection of this.collections.values()) collection.destroy();
    this.collections.clear();
    // Disables the button and closes the popup. During an update this waits for `endUpdate`, so a
    // list that is emptied and refilled in between keeps its popup open.
    this.refresh();
    return this;
  }

  override refresh(): void {
    if (this.isUpdating) return;
    for (const collection of this.collections.values()) collection.render();
    this.setEnabled(this.collections.size > 0);
    // Has to follow `setEnabled`, whose outcome it reads.
    if (this.isDisabled()) this.closePopup();
    if (this.getPopup().isOpen()) this.directionToCssClass();
    super.refresh();
  }

  directionToCssClass(): void {
    const popup = this.getPopup();
    if (this.directionClass) popup.removeClass(this.directionClass);
    const direction = this.getEffectivePopupDirection();
    // Hyphens become underscores in the prefix as well, so the class starts with `direction_`.
    this.directionClass = nuvel.Direction.toClass(direction, "direction-").replaceAll("-", "_");
    popup.addClass(this.directionClass);
  }

  override destroy(): void {
    // Needs the same function and context as the constructor's `on`; otherwise the window would go
    // on calling a destroyed list.
    nuvel.ui.window.off("resize", this.refresh, this);
    super.destroy();
  }
}
