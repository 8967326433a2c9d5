/*
 * Runs a two-level tree of validators whose owners are mocks: the book on top reports an error,
 * the page below it a warning. A listener on the parent counts the notices, so the tests see both
 * which owners were asked and how often a change reached the top.
 */
import { describe, expect, it, vi } from "vitest";
import { Problem, ProblemType, Validator } from "./validator";

const blurred = new Problem("blurred", ProblemType.WARNING);
const empty = new Problem("empty", ProblemType.ERROR);

function tree() {
  const page = {
    validate: vi.fn((validator: Validator) => void validator.addProblem("q", blurred)),
  };
  const book = { validate: vi.fn((validator: Validator) => void validator.addProblem("e", empty)) };
  const parent = new Validator(book);
  const child = new Validator(page).setParent(parent);
  const changed = vi.fn();
  parent.onChanged().add(changed);
  return { page, book, parent, child, changed };
}

describe("a validator", () => {
  it("checks its owner, and with the deep flag the owners below", () => {
    const { parent, page, changed } = tree();
    parent.validate();
    expect(parent.getProblems(true)).toEqual([empty]);
    expect(page.validate).not.toHaveBeenCalled();
    parent.validate(true);
    expect(parent.getProblems(true)).toEqual([empty, blurred]);
    expect(parent.getProblems()).toEqual([empty]);
    expect(changed).toHaveBeenCalledTimes(2);
    parent.validate(true);
    // The same Problem objects come back under the same keys, so `addProblem` finds nothing
    // changed and the count stays at 2.
    expect(changed).toHaveBeenCalledTimes(2);
  });

  it("holds back checks and notices of its whole tree while blocked", () => {
    const { parent, child, page, changed } = tree();
    parent.setBlocked(true);
    child.validate().validate();
    child.addProblem("x", empty);
    expect(page.validate).not.toHaveBeenCalled();
    expect(changed).not.toHaveBeenCalled();
    parent.setBlocked(false);
    expect(page.validate).toHaveBeenCalledOnce();
    // The two are the page's warning under "q", from the one validation made up for, and the error
    // under "x" added while blocked. The book was not asked, so its error is missing.
    expect(parent.getProblemsCount(true)).toBe(2);
    expect(changed).toHaveBeenCalledOnce();
  });

  it("takes its problems along when it leaves the tree", () => {
    const { parent, child } = tree();
    child.validate();
    expect(parent.hasProblems()).toBe(false);
    expect(parent.hasProblems(true)).toBe(true);
    child.setParent(null);
    expect(parent.hasProblems(true)).toBe(false);
  });
});
