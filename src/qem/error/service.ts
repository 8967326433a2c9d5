import { config } from "@/nuvel/core/config";
import { ConfigurationError, RuntimeException } from "@/nuvel/core/errors";
import { type ListenerList, listOf } from "@/nuvel/core/listener-list";
import { NuvelObject } from "@/nuvel/core/object";
import { register } from "@/nuvel/core/registry";
import { getLocale } from "@/nuvel/core/text/messages";
import { StoredRecord } from "../core/stored-record";
import { baseUrl, getApiVersion, localBaseUrl } from "../core/urls";
import { type ContainerRuntime, PublicClientInfo, Runtime } from "../runtime";
import { TorvaLogServer } from "./torva";
import { type ClientFacts, UncaughtError, type UncaughtErrorRecord } from "./uncaught-error";

const settings = config.getSubConfig("qem.error");

/** Catches what nobody has handled, tells the application and passes reports on to the log server. */
export class ErrorService extends NuvelObject {
  static {
    register(this, "qem.error.ErrorService");
  }

  /** One fault often brings many errors after it: further ones are only logged. */
  static readonly MAX_HANDLED_ERRORS = 20;
  static readonly MAX_STORED_ERRORS = 10;
  /** After this many failures a report is dropped. */
  static readonly MAX_SEND_ATTEMPTS = 5;
  static readonly SAVED_UNCOUGHT_ERRORS_KEY = "qem.error.savedUncaughtErrors";

  private runtime: ContainerRuntime | null = null;
  private errorCount = 0;
  private started = false;
  private previousHandler: OnErrorEventHandler = null;

  constructor(private readonly logServer: Pick<TorvaLogServer, "sendErrors">) {
    super();
    if (Runtime.has()) this.setRuntime(Runtime.get());
    else {
      const handleReady = (event: Event) =>
        this.setRuntime((event as CustomEvent<{ runtime: ContainerRuntime }>).detail.runtime);
      document.addEventListener("qemRuntimeReady", handleReady, { once: true });
    }
    if (document.readyState === "loading") {
      document.addEventListener("DOMContentLoaded", () => this.handleDocumentReady());
    } else this.handleDocumentReady();
  }

  private setRuntime(runtime: ContainerRuntime): void {
    this.runtime = runtime;
    runtime.onOnlineStateChange().add(this.sendSavedErrors, this);
    this.sendSavedErrors();
  }

  private handleDocumentReady(): void {
    this.sendSavedErrors();
    if (settings.getBoolean("autoStartErrorHandler", false)) this.startErrorHandler();
  }

  /** Triggered with every error that the user should hear of. */
  onError(): ListenerList<UncaughtError> {
    return listOf(this, "onError");
  }

  canSendErrors(): boolean {
    return settings.getBoolean("sendErrorsAllowed", false);
  }

  canSaveErrors(): boolean {
    return settings.getBoolean("saveErrorsAllowed", false);
  }

  startErrorHandler(): void {
    if (this.started) return;
    this.started = true;
    this.previousHandler = window.onerror;
    window.onerror = (...args) => this.handleGlobalErrors(...args);
  }

  /** The application has dealt with an error and wants to hear of the next ones again. */
  resetErrorHandler(): void {
    this.errorCount = 0;
  }

  /** Returns true, by which the web view does not report the error itself. */
  handleGlobalErrors(
    message: string | Event,
    url?: string,
    line?: number,
    column?: number,
    error?: Error,
  ): true {
    const time = Date.now();
    const text = typeof message === "string" ? message : "";
    try {
      this.previousHandler?.call(window, message, url, line, column, error);
      this.getClientInfo().done((clientInfo) => {
        const context = settings.getString("context", "");
        this.handleError(
          new UncaughtError(
            text,
            url ?? "",
            line ?? 0,
            column ?? 0,
            error ?? null,
            time,
            clientInfo,
            context,
          ),
        );
      });
    } catch (failure) {
      const description = `An error occurred in the errorhandler (Original Message: ${text}) `;
      console.error(description, failure);
      this.onError().trigger(new UncaughtError(description, "", 0, 0, failure, time));
    }
    return true;
  }

  private handleError(error: UncaughtError): void {
    if (++this.errorCount > ErrorService.MAX_HANDLED_ERRORS) {
      console.warn("An unhandled error occurred. ", error);
      return;
    }
    if (!this.isOnline() || !this.canSendErrors()) this.saveError(error);
    else if (settings.getBoolean("sendOnError", false)) {
      this.sendError(error).catch((failure) => console.warn("Unable to send errors", failure));
    }
    const cause = error.getCause();
    console.error("An error occurred", error, cause);
    if (!isInternalArrangementError(cause)) this.onError().trigger(error);
  }

  private isOnline(): boolean {
    return this.runtime?.isOnline() ?? navigator.onLine;
  }

  sendError(error: UncaughtError): Promise<void> {
    return this.sendErrors([error]);
  }

  /** Reports that can't be sent are kept for later. */
  async sendErrors(errors: readonly UncaughtError[]): Promise<void> {
    if (!this.canSendErrors()) throw new ConfigurationError("Send errors is not allowed");
    try {
      await this.logServer.sendErrors(errors);
    } catch (failure) {
      for (const error of errors) error.incFailedXHRCount();
      const { MAX_SEND_ATTEMPTS } = ErrorService;
      this.saveErrors(errors.filter((error) => error.getFailedXHRCount() < MAX_SEND_ATTEMPTS));
      throw failure;
    }
  }

  saveError(error: UncaughtError): void {
    this.saveErrors([error]);
  }

  saveErrors(errors: readonly UncaughtError[]): void {
    if (!this.canSaveErrors()) return;
    const newest = [...this.getSavedErrors(), ...errors].slice(-ErrorService.MAX_STORED_ERRORS);
    savedErrors.write(newest.map((error) => error.toObject()));
  }

  getSavedErrors(): UncaughtError[] {
    try {
      return (savedErrors.read() ?? []).map(UncaughtError.fromObject);
    } catch (failure) {
      console.warn("The stored error reports can't be read", failure);
      return [];
    }
  }

  private sendSavedErrors(): void {
    if (!this.isOnline() || !this.canSendErrors()) return;
    const errors = this.getSavedErrors();
    if (errors.length === 0) return;
    // Out of the store first: what fails comes back into it, and nobody else sends the same meanwhile.
    savedErrors.remove();
    this.sendErrors(errors).catch((failure) => console.warn("Unable to send errors", failure));
  }

  async getClientInfo(): Promise<ClientFacts> {
    const info = await this.runtime?.getPublicClientInfo().catch(() => null);
    return {
      qemBaseUrl: baseUrl,
      qemLocalBaseUrl: localBaseUrl,
      qemApiVersion: getApiVersion(),
      nuvelLocale: getLocale(),
      ...(info ?? new PublicClientInfo()).toObject(),
    };
  }
}

const savedErrors = new StoredRecord<readonly UncaughtErrorRecord[]>(
  ErrorService.SAVED_UNCOUGHT_ERRORS_KEY,
);

/** Automatic arrangements that fail are tried in another way; the user needn't know. */
function isInternalArrangementError(cause: unknown): boolean {
  return (
    cause instanceof RuntimeException &&
    cause.getClassName() === "qem.arvix.InternalArrangementError"
  );
}

export const errorService = new ErrorService(new TorvaLogServer());
