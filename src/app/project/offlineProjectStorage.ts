import { InjectionToken, type Provider } from "@angular/core";
import { BehaviorSubject } from "rxjs";
import {
  ContainerProjectStorage,
  OFFLINE_PROJECT_STORAGE_TOKEN,
} from "@/load-save/ContainerProjectStorage";
import { StorageService } from "@/load-save/StorageService";
import { TenzoOfflineStorageService } from "./TenzoOfflineStorageService";

/** Whoever learns of another address of the store tells it here. */
export const OFFLINE_PROJECT_STORAGE_BASEURL_TOKEN = new InjectionToken<BehaviorSubject<string>>(
  "Container Project Storage base URL",
);

export const offlineProjectStorage: Provider[] = [
  StorageService,
  {
    provide: OFFLINE_PROJECT_STORAGE_BASEURL_TOKEN,
    useFactory: () => new BehaviorSubject(TenzoOfflineStorageService.DEFAULT_CONTAINER_BASE_URL),
  },
  {
    provide: OFFLINE_PROJECT_STORAGE_TOKEN,
    useFactory: (baseUrls: BehaviorSubject<string>) => new ContainerProjectStorage(baseUrls),
    deps: [OFFLINE_PROJECT_STORAGE_BASEURL_TOKEN],
  },
];
