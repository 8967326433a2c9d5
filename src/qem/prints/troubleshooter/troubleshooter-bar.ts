import type { PrintList } from "../list/print-list";
import { countProblems } from "../validation/problems";
import { ProblemSolverType } from "./problem-solver";
import "./troubleshooter-bar.css";

/** Tells how many problems the selected prints have. */
export class TroubleshooterBar extends nuvel.ui.Component {
  static {
    nuvel.register(this, "qem.prints.troubleshooter.TroubleshooterBar");
  }

  private readonly resolutionButton = this.findButton(ProblemSolverType.QUALITY, "resolution");
  private readonly aspectRatioButton = this.findButton(
    ProblemSolverType.ASPECT_RATIO,
    "aspect-ratio",
  );
  private list: PrintList | null = null;

  constructor(element?: HTMLElement | string | null) {
    super(element);
    this.element.hidden = true;
    this.setPrintList(nuvel.ui.get<PrintList>(this.getData("printList")));
  }

  private findButton(type: ProblemSolverType, className: string): nuvel.ui.Component | null {
    const element = this.element.querySelector<HTMLElement>(`[data-problem-solver="${type}"]`);
    return nuvel.ui.get(element)?.addClass(className) ?? null;
  }

  getResolutionButton(): nuvel.ui.Component | null {
    return this.resolutionButton;
  }

  getAspectRatioButton(): nuvel.ui.Component | null {
    return this.aspectRatioButton;
  }

  setPrintList(list: PrintList | null): void {
    if (list === this.list) return;
    this.follow(false);
    this.list = list;
    this.follow(true);
    this.updateButtons();
  }

  private follow(isFollowing: boolean): void {
    const { list } = this;
    const [named, listed] = isFollowing ? (["on", "add"] as const) : (["off", "remove"] as const);
    if (!list || list.isDestroyed()) return;
    list.getPrints()[named]("validationChanged", this.updateButtons, this);
    list.onSelectionChanged()[listed](this.updateButtons, this);
  }

  updateButtons(): void {
    const counts = countProblems(this.list?.getSelectedProblems() ?? []);
    showCount(this.resolutionButton, "resolutionButton", counts.printQualityProblems);
    showCount(this.aspectRatioButton, "aspectRatioButton", counts.printAspectRatioProblems);
    this.element.hidden = counts.total === 0;
  }

  /** For callers from outside: the toolbar's style sheet places the bar, so nothing is left to do. */
  updateTroubleshooterBarPosition(): void {}

  override destroy(): void {
    this.follow(false);
    super.destroy();
  }
}

function showCount(button: nuvel.ui.Component | null, key: string, count: number): void {
  if (!button || button.isDestroyed()) return;
  const text = nuvel.message(`qem.prints.troubleShooterBar.${key}`, count);
  button.setText(text).setToolTip(text);
  button.element.hidden = count === 0;
}
