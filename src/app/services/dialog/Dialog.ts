import { focusFirstHeading } from "../../utils/focusFirstHeading";

type DialogLibrary = angular.dialog.IDialogService;

interface Options extends Omit<angular.dialog.IDialogOpenOptions, "preCloseCallback"> {
  readonly preCloseCallback?: (value: unknown) => unknown;
  readonly focusAnswer?: boolean;
  readonly modal?: boolean;
}

const CHOICES = "select, [type=radio], [type=checkbox]";

/** A dialog of the library that can also be hidden for a while, and closed before it has appeared. */
export class Dialog implements angular.dialog.IDialogOpenResult, nuvel.ui.Layer {
  /** Also the id of its element. */
  readonly id: string;
  readonly closePromise: angular.IPromise<angular.dialog.IDialogClosePromise>;
  private readonly closeNow: (value?: unknown) => void;
  private readonly appeared: Promise<void>;
  /** The user has typed something, or picked files. */
  private isFilledIn = false;
  private readonly opener = document.activeElement as HTMLElement | null;

  constructor(
    library: DialogLibrary,
    private readonly options: Options,
  ) {
    let resolveAppeared!: () => void;
    this.appeared = new Promise((resolve) => {
      resolveAppeared = resolve;
    });
    const onOpenCallback = () => {
      const element = document.getElementById(this.id)!;
      element.ariaModal = String(this.isModal());
      element.addEventListener("input", ({ target }) => {
        // Another choice is quickly made again.
        this.isFilledIn ||= !(target as Element).matches(CHOICES);
      });
      const closeButton = element.querySelector(".ngdialog-close");
      if (closeButton) closeButton.ariaLabel = nuvel.message("app.dialog.close.text");
      if (options.bindToController) this.bindToController(element, options.data);
      // A dialog that hasn't appeared yet belongs to the next screen.
      nuvel.ui.layers.add(this);
      // Just before it is painted, since this needs the page's layout.
      requestAnimationFrame(() => this.takeFocus());
      resolveAppeared();
    };
    const ownOptions = {
      ...options,
      // The library would choose what to focus before either framework has filled the template: of a question
      // only the button that is always there, the one that agrees.
      trapFocus: false,
      // Only the topmost layer may answer.
      closeByEscape: false,
      // It would keep the dialog until the screen is left, open or not.
      closeByNavigation: false,
      preCloseCallback: (value: unknown) => this.mayClose(value),
      onOpenCallback,
    };
    const { id, closePromise, close } = library.open(ownOptions);
    this.id = id;
    this.closePromise = closePromise;
    this.closeNow = close;
    closePromise.then(() => this.keepFocusOnPage());
  }

  close(value?: unknown): void {
    this.appeared.then(() => this.closeNow(value));
  }

  getModalElement(): HTMLElement | null {
    return this.isModal() ? document.getElementById(this.id) : null;
  }

  private isModal(): boolean {
    return this.options.modal !== false;
  }

  end(by: nuvel.ui.LayerEnd): nuvel.ui.LayerAnswer {
    if (!this.isModal()) return "passes";
    if (this.isEndedBy(by)) {
      if (by === "leave") this.closeNow();
      else this.backOut();
    }
    return nuvel.ui.layers.has(this) ? "stays" : "ended";
  }

  hide(): void {
    if (document.getElementById(this.id)?.classList.contains("dialog-hidden")) return;
    this.setShown(false);
    nuvel.ui.layers.remove(this);
    this.opener?.focus();
  }

  show(): void {
    this.setShown(true);
    nuvel.ui.layers.add(this);
    this.takeFocus();
  }

  private mayClose(value: unknown): unknown {
    if (value === "$document" && this.holdsWork()) {
      this.backOut();
      return false;
    }
    return this.options.preCloseCallback?.(value);
  }

  /** Whatever the way, no work in it goes without a question. */
  private async backOut(): Promise<void> {
    const isGivenUp = () => nuvel.ui.layers.mayLoseWork(this.closePromise);
    if (!this.holdsWork() || (await isGivenUp())) this.closeNow("$escape");
  }

  private holdsWork(): boolean {
    const element = this.getModalElement();
    return this.isFilledIn || (element !== null && nuvel.ui.holdsWork(element));
  }

  private isEndedBy(by: nuvel.ui.LayerEnd): boolean {
    switch (by) {
      case "escape":
      case "back":
        return this.options.closeByEscape !== false;
      case "leave":
        return this.options.closeByNavigation !== false;
      case "quit":
        // The question whether to quit lies above it, and whoever stays goes on here.
        return false;
    }
  }

  private takeFocus(): void {
    const content = document.querySelector<HTMLElement>(`#${this.id} > .ngdialog-content`);
    const holder = document.activeElement as HTMLElement | null;
    if (!content || content.contains(holder)) return;
    // The next key may be meant for what the customer has reached on the page.
    if (!this.isModal() && holder && holder.tabIndex >= 0) return;
    content.tabIndex = -1;
    content.focus();
    if (this.options.focusAnswer !== false) focusFirstField(content);
  }

  /** The library gives the focus back, but what had it may have gone with what was decided here. */
  private keepFocusOnPage(): void {
    const { activeElement } = document;
    const isKept = activeElement !== document.body && !activeElement?.closest(`#${this.id}`);
    if (!isKept) focusFirstHeading();
  }

  /** The library writes to what a class's constructor then replaces. */
  private bindToController(element: HTMLElement, ngDialogData: unknown): void {
    const controller = angular.element(element).data("$ngDialogControllerController") as object;
    const closeThisDialog = (value?: unknown) => this.close(value);
    Object.assign(controller, { ngDialogId: this.id, ngDialogData, closeThisDialog });
  }

  private setShown(shown: boolean): void {
    const classes = document.getElementById(this.id)?.classList;
    classes?.toggle("ngdialog", shown);
    classes?.toggle("dialog-hidden", !shown);
  }
}

/** Hands the focus on from the dialog itself to its first field or answer, once there is one. */
function focusFirstField(content: HTMLElement): void {
  const attempt = () => {
    if (document.activeElement === content) {
      const field = nuvel.ui.findFields(content).find((field) => !field.matches(".ngdialog-close"));
      if (!field) return;
      field.focus();
    }
    observer.disconnect();
  };
  const observer = new MutationObserver(attempt);
  observer.observe(content, { childList: true, subtree: true, attributes: true });
  // What stands in a template as it is changes no more, but what stands before it may still be missing.
  queueMicrotask(attempt);
}
