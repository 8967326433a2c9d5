/*
 * Follows the validation of one order and refills the problem list from its validator at each
 * change. Switching the print list moves the subscription from the old order to the new one and
 * redraws at once; without a list it shows no problems.
 */
import { ProblemList } from "../../ui/problems/problem-list";
import type { PrintList } from "../list/print-list";
import type { Prints } from "../model/prints";

/** A button whose popup lists the problems of the whole order by kind. */
export class ProblemViewer extends ProblemList {
  static {
    nuvel.register(this, "qem.prints.ProblemViewer");
  }

  private order: Prints | null = null;

  constructor(element?: HTMLElement | string | null) {
    super(element);
    this.setNavigation(false);
  }

  setPrintList(list: PrintList | null): void {
    this.order?.off("validationChanged", this.showProblems, this);
    this.order = list?.getPrints() ?? null;
    this.order?.on("validationChanged", this.showProblems, this);
    this.showProblems();
  }

  private showProblems(): void {
    // Emptying and refilling belong to one update, which endUpdate closes.
    this.beginUpdate();
    this.empty();
    for (const problem of this.order?.getValidator().getProblems(true) ?? []) this.add(problem);
    this.endUpdate();
  }

  override destroy(): void {
    this.order?.off("validationChanged", this.showProblems, this);
    super.destroy();
  }
}
