import type { PageElement } from "@/composer/composition/PageElement";
import type { TextElement } from "@/composer/composition/TextElement";
import type { TransactionManager } from "@/zirca/undo/TransactionManager";

/**
 * A text that was just added, until its first panel closes. One that stays empty goes without a trace, and the page's
 * photos, which have made room for it, go back to their places.
 */
export class NewText {
  /** Stands in the text's undo step. */
  private readonly marker;
  /** The last one that concerns nothing but the text. */
  private ownStep;
  private hasWords = false;
  /** Whether a step since has concerned other elements, too, and must stay. */
  private hasCompany = false;

  constructor(
    readonly element: TextElement,
    private readonly history: TransactionManager,
  ) {
    this.marker = history.mark();
    this.ownStep = history.getLastStep();
  }

  noteStep(selected: readonly PageElement[]): void {
    const { element, history } = this;
    const isAlone = selected.length === 1 && selected[0] === element;
    // Turning the page is a step too, and may come before the selection has ended.
    const step = history.getLastStep();
    if (step === this.ownStep || step?.isGlue()) return;
    this.hasCompany ||= !isAlone;
    if (this.hasCompany) return;
    // Nobody wants to go back to a text without words.
    if (!this.hasWords && !history.isProcessing()) history.joinStep(this.marker);
    this.hasWords ||= !element.isEmpty();
    this.ownStep = history.getLastStep();
  }

  end(): void {
    const { element, history } = this;
    if (!element.isInPage() || !element.isEmpty()) return;
    if (this.ownStep === history.getLastStep()) {
      history.rollback(this.marker);
      // What the step held before the marker.
      history.rollback();
    } else {
      element.remove();
      history.commit();
    }
  }
}
