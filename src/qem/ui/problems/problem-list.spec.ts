/*
 * Runs a problem list in a real document, from adding mixed problems through clicks in its popup
 * to emptying it.
 */
import "../../testing/late";
import { expect, it, onTestFinished } from "vitest";
import { ProblemList } from "./problem-list";

const { Problem, ProblemType } = nuvel.validation;

/**
 * Registered under a name of its own, as rows are told apart by class name.
 */
class Blur extends Problem {
  static {
    nuvel.register(this, "test.BlurProblem");
  }
}

it("groups problems by kind, steps through a row and closes when none is left", () => {
  const list = new ProblemList();
  document.body.append(list.element);
  onTestFinished(() => list.destroy());
  const blurs = [new Blur("one"), new Blur("two")];
  for (const problem of [blurs[0], new Problem("lost", ProblemType.ERROR), blurs[1]])
    list.add(problem);
  const chosen: unknown[] = [];
  list.onSelected().add((problem) => chosen.push(problem));
  list.element.click();
  const find = (selector: string) => list.getPopup().element.querySelector(selector) as HTMLElement;

  // The count and the message run together in the text: one problem, "lost".
  expect(find(".type_error").textContent).toBe("1lost");
  expect(find(".type_error .next").checkVisibility()).toBe(false);
  // From the first of two problems, a step back wraps to the second, so the label must then select
  // `blurs[1]`.
  find(".test-blurproblem .prev").click();
  expect(find(".test-blurproblem").textContent).toBe("2two");
  find(".test-blurproblem .label").click();
  expect(chosen).toEqual([blurs[1]]);

  list.empty();
  expect([list.isEnabled(), list.getPopup().isOpen()]).toEqual([false, false]);
});
