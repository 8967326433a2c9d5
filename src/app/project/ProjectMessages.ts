import { Injectable, inject } from "@angular/core";
import { ConfirmService } from "../services/dialog/ConfirmService";
import { ToasterService } from "../services/ToasterService";
import { describeFailure } from "../shared/pages/forms";

/** Tells and asks the user, by message key. */
@Injectable({ providedIn: "root" })
export class ProjectMessages {
  private readonly toaster = inject(ToasterService);
  private readonly confirms = inject(ConfirmService);

  toast(key: string): void {
    this.toaster.showSimpleToast(nuvel.message(key));
  }

  longToast(key: string, ...args: readonly unknown[]): void {
    this.toaster.showSimpleToast(nuvel.message(key, ...args), this.toaster.notificationLong);
  }

  failureToast(key: string, ...args: readonly unknown[]): void {
    this.toaster.showFailureToast(nuvel.message(key, ...args));
  }

  /** With the server's own reason, where it has given one. */
  showFailure(reason: unknown, fallbackKey: string): void {
    this.toaster.showFailureToast(describeFailure(reason, fallbackKey));
  }

  /** Resolves when the alert is gone, however it was closed. */
  async alert(key: string, ...args: readonly unknown[]): Promise<void> {
    await this.confirms.alert(nuvel.message(key, ...args)).catch(() => {});
  }

  confirm(key: string, answerKey: string, ...args: readonly unknown[]): Promise<boolean> {
    const question = nuvel.message(key, ...args);
    return this.confirms.confirm(question, undefined, nuvel.message(answerKey)).catch(() => false);
  }
}
