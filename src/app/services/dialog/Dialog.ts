type DialogLibrary = angular.dialog.IDialogService;

/** A dialog of the library that can also be hidden for a while, and closed before it has appeared. */
export class Dialog implements angular.dialog.IDialogOpenResult {
  /** Also the id of its element. */
  readonly id: string;
  readonly closePromise: angular.IPromise<angular.dialog.IDialogClosePromise>;
  private readonly closeNow: (value?: unknown) => void;
  private readonly appeared: Promise<void>;
  private readonly opener = document.activeElement as HTMLElement | null;

  constructor(library: DialogLibrary, options: angular.dialog.IDialogOpenOptions) {
    let resolveAppeared!: () => void;
    this.appeared = new Promise((resolve) => {
      resolveAppeared = resolve;
    });
    const onOpenCallback = () => {
      const element = document.getElementById(this.id)!;
      element.ariaModal = "true";
      const closeButton = element.querySelector(".ngdialog-close");
      if (closeButton) closeButton.ariaLabel = nuvel.message("app.dialog.close.text");
      if (options.bindToController) this.bindToController(element, options.data);
      // The library finds nothing to focus in a component whose template is still on its way.
      this.takeFocus();
      resolveAppeared();
    };
    const optionsWithCallback = { ...options, onOpenCallback };
    const { id, closePromise, close } = library.open(optionsWithCallback);
    this.id = id;
    this.closePromise = closePromise;
    this.closeNow = close;
  }

  close(value?: unknown): void {
    this.appeared.then(() => this.closeNow(value));
  }

  hide(): void {
    if (document.getElementById(this.id)?.classList.contains("dialog-hidden")) return;
    this.setShown(false);
    this.opener?.focus();
  }

  show(): void {
    this.setShown(true);
    this.takeFocus();
  }

  private takeFocus(): void {
    const content = document.querySelector<HTMLElement>(`#${this.id} > .ngdialog-content`);
    if (!content || content.contains(document.activeElement)) return;
    content.tabIndex = -1;
    content.focus();
  }

  /** The library writes to what a class's constructor then replaces. */
  private bindToController(element: HTMLElement, ngDialogData: unknown): void {
    const controller = angular.element(element).data("$ngDialogControllerController") as object;
    const closeThisDialog = (value?: unknown) => this.close(value);
    Object.assign(controller, { ngDialogId: this.id, ngDialogData, closeThisDialog });
  }

  private setShown(shown: boolean): void {
    const classes = document.getElementById(this.id)?.classList;
    // The library keeps the focus inside the last element of its class, whether it can be seen or not.
    classes?.toggle("ngdialog", shown);
    classes?.toggle("dialog-hidden", !shown);
  }
}
