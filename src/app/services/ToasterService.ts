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

  constructor(@Inject(qem.runtime.Runtime) runtime: Runtime) {
    this.toaster = runtime.getToaster();
  }

  showSimpleToast(
    ...toast: Parameters<Toaster["showSimpleToast"]>
  ): ReturnType<Toaster["showSimpleToast"]> {
    return this.toaster.showSimpleToast(...toast);
  }

  showFailureToast(message: string): ReturnType<Toaster["toast"]> {
    return this.toaster.toast("SIMPLE", { message, isFailure: true }, this.notificationLong);
  }
}
