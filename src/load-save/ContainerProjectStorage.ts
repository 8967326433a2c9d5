import { InjectionToken } from "@angular/core";
import type { Observable } from "rxjs";

/** The device's project store, which the container serves at an address that may change while it runs. */
export class ContainerProjectStorage {
  protected baseUrl = "";

  constructor(baseUrls: Observable<string>) {
    baseUrls.subscribe((url) => {
      this.baseUrl = url;
    });
  }
}

export const OFFLINE_PROJECT_STORAGE_TOKEN = new InjectionToken<ContainerProjectStorage>(
  "Container Project Storage",
);
