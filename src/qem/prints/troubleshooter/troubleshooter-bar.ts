import type { PrintList } from "../list/print-list";
import { countProblems } from "../validation/problems";
import { ProblemSolverType } from "./problem-solver";
import "./troubleshooter-bar.css";

/** Floats over the print list and tells how many problems the selected prints have. */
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
    // To the list, a press here would be one on the print below or beside the prints.
    this.element.addEventListener("pointerdown", (event) => event.stopPropagation());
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
    if (this.list) this.element.remove();
    this.follow(false);
    this.list = list;
    list?.append(this);
    this.follow(true);
    this.updateButtons();
  }

  private follow(isFollowing: boolean): void {
    const { list } = this;
    const [named, listed] = isFollowing ? (["on", "add"] as const) : (["off", "remove"] as const);
    if (list) nuvel.ui.window[named]("scroll", this.updateTroubleshooterBarPosition, this);
    if (!list || list.isDestroyed()) return;
    list.getPrints()[named]("validationChanged", this.updateButtons, this);
    list.onSelectionChanged()[listed](this.updateButtons, this);
    list.onResize()[listed](this.updateTroubleshooterBarPosition, this);
  }

  updateButtons(): void {
    const counts = countProblems(this.list?.getSelectedProblems() ?? []);
    showCount(this.resolutionButton, "resolutionButton", counts.printQualityProblems);
    showCount(this.aspectRatioButton, "aspectRatioButton", counts.printAspectRatioProblems);
    this.element.hidden = counts.total === 0;
    if (counts.total > 0) this.updateTroubleshooterBarPosition();
  }

  /** Fixed to the window at the foot of the list, so that it stands still while the list scrolls. */
  updateTroubleshooterBarPosition(): void {
    if (!this.list || this.list.isDestroyed()) return;
    const { left, width, bottom } = this.list.element.getBoundingClientRect();
    Object.assign(this.element.style, {
      left: `${left + width / 2}px`,
      top: `${Math.min(bottom, window.innerHeight)}px`,
      maxWidth: `${width}px`,
    });
  }

  override destroy(): void {
    this.follow(false);
    super.destroy();
  }
}

function showCount(button: nuvel.ui.Component | null, key: string, count: number): void {
  if (!button || button.isDestroyed()) return;
  button.setText(nuvel.message(`qem.prints.troubleShooterBar.${key}`, count));
  button.element.hidden = count === 0;
}
