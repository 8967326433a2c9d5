/*
 * Keeps the problems of one row and an index to the one on show. `add` only stores, so the owner
 * must call `render` afterwards to bring text, count and arrows up to date. The arrows move the
 * index, render and report through `onChanged`; a press on the label reports the shown problem
 * first and then all of them.
 */
import { createComponent } from "../elements";

type Problem = nuvel.validation.Problem;

export const getProblemClassName = (problem: Problem) => nuvel.getDisplayName(problem.constructor);

/** The row of a problem list for one kind of problem. It shows one of them at a time. */
export class ProblemListCollection extends nuvel.ui.Component {
  static {
    nuvel.register(this, "qem.ui.ProblemListCollection");
  }

  private readonly problems: Problem[] = [];
  /**
   * -1 while the row is empty. The first `add` makes it 0, and later ones leave the shown problem
   * in place.
   */
  private index = -1;
  private hasNavigation = true;
  private readonly counter = createComponent("span", "counter");
  private readonly label = createButton("label", () => this.select());
  private readonly next = createButton("next", () => this.step(1));
  private readonly prev = createButton("prev", () => this.step(-1));

  constructor() {
    super();
    this.next.element.ariaLabel = nuvel.message("qem.ui.problemList.next");
    this.prev.element.ariaLabel = nuvel.message("qem.ui.problemList.previous");
    const icon = createComponent("span", "icon");
    for (const part of [icon, this.counter, this.label, this.next, this.prev]) this.append(part);
  }

  /** The user has stepped to another problem. */
  override onChanged(): nuvel.ListenerList<Problem> {
    return nuvel.listOf(this, "onChanged");
  }

  onSelected(): nuvel.ListenerList<Problem> {
    return nuvel.listOf(this, "onSelected");
  }

  onMultiSelected(): nuvel.ListenerList<Problem[]> {
    return nuvel.listOf(this, "onMultiSelected");
  }

  add(problem: Problem): void {
    this.problems.push(problem);
    this.index = Math.max(0, this.index);
  }

  setNavigation(hasNavigation: boolean): void {
    this.hasNavigation = hasNavigation;
    this.render();
  }

  render(): void {
    const problem = this.problems.at(this.index);
    const isError = problem?.isError() ?? false;
    const hasArrows = this.hasNavigation && this.problems.length > 1;
    // The class name becomes a CSS class: `test.BlurProblem` gives `test-blurproblem`.
    if (problem) this.addClass(getProblemClassName(problem).toLowerCase().replaceAll(".", "-"));
    this.toggleClass("type_error", isError).toggleClass("type_warning", !isError);
    this.next.setShown(hasArrows);
    this.prev.setShown(hasArrows);
    this.counter.setText(String(this.problems.length));
    this.label.setText(problem?.getMessage() ?? "");
  }

  private select(): void {
    // Taken before the first event, so both events speak of the same problems whatever the
    // listeners do.
    const problems = [...this.problems];
    this.onSelected().trigger(problems[this.index]);
    // Going to the problem may have refilled the list.
    if (!this.isDestroyed()) this.onMultiSelected().trigger(problems);
  }

  private step(by: 1 | -1): void {
    // Wraps at both ends. Adding the length keeps the remainder from going negative: from 0 in a
    // row of two, a step of -1 gives (0 - 1 + 2) % 2 = 1. The arrows are hidden below two
    // problems, so the length isn't 0 here.
    this.index = (this.index + by + this.problems.length) % this.problems.length;
    this.render();
    this.onChanged().trigger(this.problems[this.index]);
  }
}

function createButton(className: string, press: () => void): nuvel.ui.Button {
  const button = new nuvel.ui.Button(document.createElement("span")).addClass(className);
  button.onTrigger().add(press);
  return button;
}
