import { Inject, Injectable } from "@angular/core";
import { downgradeInjectable } from "../utils/bridge/marks";
import type { Runtime } from "./platform/RuntimeService";

type Toaster = ReturnType<Runtime["getToaster"]>;

/** Short messages that leave by themselves, shown as the current container shows them. */
@downgradeInjectable()
@Injectable({ providedIn: "root" })
export class ToasterService {
  readonly notificationShort = 0;
  readonly notificationLong = 1;
  private readonly toaster: Toaster;
  private lastToast: ReturnType<Toaster["showSimpleToast"]> = Promise.resolve();
  private lastCount = this.lastToast;

  constructor(@Inject(qem.runtime.Runtime) runtime: Runtime) {
    this.toaster = runtime.getToaster();
  }

  showSimpleToast(
    ...toast: Parameters<Toaster["showSimpleToast"]>
  ): ReturnType<Toaster["showSimpleToast"]> {
    this.lastToast = this.toaster.showSimpleToast(...toast);
    return this.lastToast;
  }

  /** Of what was just done, in place of the count before: photos that are added one by one would be told of long after. */
  async showCount(message: string): Promise<void> {
    const former = this.lastCount;
    this.lastCount = this.showSimpleToast(message, this.notificationShort);
    const toast = await former;
    if (toast instanceof nuvel.ui.Toast) toast.hide();
  }

  /** Says it in the last toast, while that is there: one of its own would come when the user has gone on. */
  async addToToast(message: string): Promise<void> {
    const toast = await this.lastToast;
    if (toast instanceof nuvel.ui.Toast && toast.isVisible()) {
      toast.setText(`${toast.element.textContent} ${message}`);
    } else {
      this.showSimpleToast(message, this.notificationLong);
    }
  }

  showFailureToast(message: string): ReturnType<Toaster["toast"]> {
    return this.toaster.toast("SIMPLE", { message, isFailure: true }, this.notificationLong);
  }
}
