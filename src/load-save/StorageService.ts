import { Inject, Injectable } from "@angular/core";
import {
  type ContainerProjectStorage,
  OFFLINE_PROJECT_STORAGE_TOKEN,
} from "./ContainerProjectStorage";

/** The application's way to the files of the device's project store. */
@Injectable()
export class StorageService {
  constructor(
    @Inject(OFFLINE_PROJECT_STORAGE_TOKEN) protected readonly storage: ContainerProjectStorage,
  ) {}
}
