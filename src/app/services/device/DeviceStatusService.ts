import { Inject, Injectable } from "@angular/core";
import { downgradeInjectable } from "../../utils/bridge/marks";
import type { Runtime } from "../platform/RuntimeService";

/** Tells whether the device is online. A screen that waits for it gives its scope, and the wait ends with that. */
@downgradeInjectable()
@Injectable({ providedIn: "root" })
export class DeviceStatusService {
  constructor(
    @Inject(qem.runtime.Runtime) private readonly runtime: Runtime,
    @Inject("$rootScope") rootScope: angular.IRootScopeService,
  ) {
    runtime.onOnlineStateChange().add((online) => {
      if (online) qem.core.session.update().catch(reportFailedUpdate);
      rootScope.$applyAsync();
    });
  }

  getDeviceOnline(): boolean {
    return this.runtime.isOnline();
  }

  /** Rejects with false when the scope ends first. */
  waitDeviceOnline(scope?: angular.IScope): Promise<true> {
    if (this.getDeviceOnline()) return Promise.resolve(true);
    return new Promise((resolve, reject) => {
      const listener = (online: boolean) => {
        if (!online) return;
        this.removeOnlineListener(listener);
        resolve(true);
      };
      this.addOnlineListener(listener, undefined, scope);
      scope?.$on("$destroy", () => reject(false));
    });
  }

  addOnlineListener(
    callback: (online: boolean) => void,
    context?: unknown,
    scope?: angular.IScope,
  ): void {
    this.runtime.onOnlineStateChange().add(callback, context);
    scope?.$on("$destroy", () => this.removeOnlineListener(callback, context));
  }

  removeOnlineListener(callback: (online: boolean) => void, context?: unknown): void {
    this.runtime.onOnlineStateChange().remove(callback, context);
  }
}

/** The next request to the server finds out for itself. */
function reportFailedUpdate(error: unknown): void {
  console.warn("The session could not be updated after the device came online:", error);
}
