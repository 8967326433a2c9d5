import { InjectionToken, type Provider } from "@angular/core";
import { BehaviorSubject } from "rxjs";
import {
  ContainerProjectStorage,
  OFFLINE_PROJECT_STORAGE_TOKEN,
} from "@/load-save/ContainerProjectStorage";
import { StorageService } from "@/load-save/StorageService";

/** The container's name for its project store; nothing outside the device answers to it. */
export const DEFAULT_CONTAINER_BASE = "projects.localhost/";
export const DEFAULT_CONTAINER_BASE_URL = `http://${DEFAULT_CONTAINER_BASE}`;

/** Whoever learns of another URL of the store tells it here. */
export const OFFLINE_PROJECT_STORAGE_BASEURL_TOKEN = new InjectionToken<BehaviorSubject<string>>(
  "Container Project Storage base URL",
);

function containerProjectStorageFactory(baseUrls: BehaviorSubject<string>) {
  return new ContainerProjectStorage(baseUrls);
}

export const offlineProjectStorage: Provider[] = [
  StorageService,
  {
    provide: OFFLINE_PROJECT_STORAGE_BASEURL_TOKEN,
    useFactory: () => new BehaviorSubject(DEFAULT_CONTAINER_BASE_URL),
  },
  {
    provide: OFFLINE_PROJECT_STORAGE_TOKEN,
    useFactory: containerProjectStorageFactory,
    deps: [OFFLINE_PROJECT_STORAGE_BASEURL_TOKEN],
  },
];
