import type { Router } from "@angular/router";
import type { ConfirmationDialogData } from "./ConfirmationDialog";
import "./ConfirmationDialog";
import { inject, service } from "../../utils/bridge/marks";
import type { VistrelXApp } from "../../vrx/VistrelXApp";
import type { LoaderService } from "../LoaderService";
import { backButtonEvent } from "../platform/backButton";
import type { HistoryService } from "../routing/HistoryService";
import { Dialog } from "./Dialog";

type LibraryOptions = angular.dialog.IDialogOpenOptions;

export interface DialogOptions
  extends Omit<LibraryOptions, "scope" | "name" | "trapFocus" | "preCloseCallback"> {
  /** While a dialog is open, its name opens no other. Without one, the controller or the template names it. */
  readonly name?: string;
  /** A scope, or values for a new one. */
  readonly scope?: angular.IScope | object;
  readonly center?: boolean;
  readonly fullsize?: boolean;
  /** The close button and a tap beside the dialog only hide it. Whoever has opened it closes it in the end. */
  readonly hideOnClose?: boolean;
  /** False where the content takes the focus by itself, or where its only button stops the work. */
  readonly focusAnswer?: boolean;
  /** False for what lies beside the page: that stays in use, and the dialog waits for its answer on other screens, too. */
  readonly modal?: boolean;
  /** Is told the value, and keeps the dialog open by answering false. */
  readonly preCloseCallback?: (value: unknown) => unknown;
  /** What `openWithPromiseEx` answers when the dialog closes without a value. */
  readonly defaultCloseResult?: unknown;
}

/** What the library closes a dialog with when the user backs out of it. */
const dismissals: readonly unknown[] = ["$closeButton", "$document", "$escape"];

/** The part of the library that hears keys. */
interface KeyListener {
  readonly __PRIVATE__: { onDocumentKeydown(event: unknown): void };
}

/** Opens the dialogs above the screens, each only once at a time, and decides what the back button does. */
@service()
@inject("$rootScope", "ngDialog", "LoaderService", "$window", "vrxApp", "Router", "HistoryService")
export class DialogService {
  /** Those that can be seen, by name. */
  private readonly dialogs = new Map<string, Dialog>();

  constructor(
    private readonly rootScope: angular.IRootScopeService,
    private readonly library: angular.dialog.IDialogService,
    private readonly loader: Pick<LoaderService, "isVisible">,
    private readonly window: Window,
    vrxApp: Pick<VistrelXApp, "runtime">,
    private readonly router: Pick<Router, "url" | "currentNavigation">,
    private readonly history: Pick<HistoryService, "settle">,
  ) {
    // All keys come by the layers. It would look for a dialog that isn't in the page yet.
    (library as typeof library & KeyListener).__PRIVATE__.onDocumentKeydown = () => {};
    const text = (key: string) => nuvel.message(`app.dialog.unfinished.${key}`);
    nuvel.ui.layers.mayLoseWork = (ended) =>
      this.openConfirmationDialog(
        text("title"),
        text("message"),
        text("stay"),
        text("close"),
        ended,
      );
    // Its promise tells of the closing a moment later, in which another press would go astray.
    rootScope.$on("ngDialog.closing", (_event, element: JQuery) => {
      const closing = listDialogs().find(({ id }) => id === element[0].id);
      if (!closing) return;
      nuvel.ui.layers.remove(closing);
      for (const [name, dialog] of this.dialogs) if (dialog === closing) this.dialogs.delete(name);
    });
    if (vrxApp.runtime === "phone") {
      document.addEventListener(backButtonEvent, (event) => this.handleBackButton(event));
    }
  }

  open(options: DialogOptions): Dialog {
    const name = getName(options);
    const existing = this.dialogs.get(name);
    if (existing) return existing;

    const { className, center, fullsize, hideOnClose, modal } = options;
    const scope = isScope(options.scope)
      ? options.scope
      : Object.assign(this.rootScope.$new(), options.scope);
    const hide = () => {
      dialog.hide();
      this.release(name, dialog);
    };
    const hideInstead = (value: unknown) => {
      if (value !== "$closeButton" && value !== "$document") return true;
      hide();
      return false;
    };
    const dialog = new Dialog(this.library, {
      // Before anything can be seen, the library would take every dialog for a warning.
      ariaRole: "dialog",
      ...options,
      scope: Object.assign(scope, { hideThisDialog: hide }),
      overlay: modal !== false,
      className: [
        className,
        center && "dialog-center",
        fullsize && "dialog-fullsize",
        modal === false && "dialog-aside",
      ]
        .filter(Boolean)
        .join(" "),
      ...(hideOnClose && { preCloseCallback: hideInstead }),
    });

    this.dialogs.set(name, dialog);
    dialog.closePromise.then(() => {
      this.release(name, dialog);
      if (scope !== options.scope) scope.$destroy();
    });
    return dialog;
  }

  /** Rejects with the library's record of the closing when the user refused or backed out. */
  async openWithPromise<Result = true>(options: DialogOptions): Promise<Result> {
    const record = await this.open(options).closePromise;
    const { value } = record;
    if (value == null || value === false || dismissals.includes(value)) throw record;
    return value;
  }

  async openWithPromiseEx<Result>(options: DialogOptions): Promise<Result> {
    const { value } = await this.open(options).closePromise;
    // After Back has closed it, the router steps back to the screen, and would drop a step that the answer leads to.
    if (!this.router.currentNavigation()) await this.history.settle();
    return value && !dismissals.includes(value) ? value : (options.defaultCloseResult as Result);
  }

  /** What it asks about may end by itself, and the question goes with it. */
  async openConfirmationDialog(
    title: string,
    message: string,
    cancelText = "Cancel",
    confirmText = "Confirm",
    ended?: PromiseLike<unknown>,
  ): Promise<boolean> {
    const data: ConfirmationDialogData = { title, message, cancelText, confirmText };
    const question = this.openComponent("confirmation-dialog", {
      data,
      name: `confirmation-dialog ${message}`,
    });
    ended?.then(() => question.close());
    const { value } = await question.closePromise;
    return value === true;
  }

  /** It comes when the customer may be about to press something else. */
  openCookieDialog(): void {
    this.openComponent("cookie-consent-dialog", { showClose: false, modal: false });
  }

  /** Hidden dialogs don't count. */
  hasOpenDialogs(includeNuvelDialogsAndLoader = false): boolean {
    if (!includeNuvelDialogsAndLoader) return listDialogs().length > 0;
    return nuvel.ui.layers.getModalLayers().length > 0 || this.loader.isVisible();
  }

  /** The library looks for a title to name the dialog by before the component has drawn its own. */
  private openComponent(tag: string, options: Partial<DialogOptions>): Dialog {
    return this.open({
      ...options,
      template: `<${tag}></${tag}>`,
      plain: true,
      center: true,
      ariaLabelledById: `${tag}-title`,
    });
  }

  /** A hidden dialog's name may belong to its successor by now. */
  private release(name: string, dialog: Dialog): void {
    if (this.dialogs.get(name) === dialog) this.dialogs.delete(name);
  }

  private handleBackButton(event: Event): void {
    const isHeld = this.hasOpenDialogs(true) || this.router.url.includes("initialUpdate");
    // Below the first screen the history has no step that would end a layer.
    if (isHeld || nuvel.ui.layers.end("back")) event.preventDefault();
    else this.window.history.back();
  }
}

function getName({ name, controller, template }: DialogOptions): string {
  return name || (typeof controller === "string" ? controller : controller?.name) || template;
}

const listDialogs = () => nuvel.ui.layers.getLayers().filter((layer) => layer instanceof Dialog);

function isScope(scope: object | undefined): scope is angular.IScope {
  return scope !== undefined && "$new" in scope;
}
