import { Inject, Injectable } from "@angular/core";
import {
  type ContainerProjectStorage,
  OFFLINE_PROJECT_STORAGE_TOKEN,
  type ResponseData,
  type ResponseDataType,
} from "./ContainerProjectStorage";

/** The application's way to the files of the device's project store. */
@Injectable()
export class StorageService {
  constructor(
    @Inject(OFFLINE_PROJECT_STORAGE_TOKEN) private readonly storage: ContainerProjectStorage,
  ) {}

  async readBlob(blob: Blob): Promise<Uint8Array<ArrayBuffer>> {
    return new Uint8Array(await blob.arrayBuffer());
  }

  async listFiles(path = "", extension?: string): Promise<string[]> {
    const files: unknown = JSON.parse(await this.storage.listFiles(path, extension))?.files;
    if (!Array.isArray(files)) throw new Error("listFiles didn't return an array of file names");
    return files;
  }

  load<Type extends ResponseDataType>(path: string, type: Type): Promise<ResponseData[Type]> {
    return this.storage.load(path, type);
  }

  /** Returns the path under which the store keeps the file, perhaps with a leading slash. */
  async save(path: string, blob: Blob, overwrite: boolean): Promise<string> {
    const answer = await this.storage.save(path, await this.readBlob(blob), overwrite);
    return answer.split("?", 1)[0];
  }

  fileExists(path: string): Promise<boolean> {
    return this.storage.fileExists(path);
  }

  delete(path: string): Promise<void> {
    return this.storage.delete(path);
  }

  rename(path: string, newPath: string): Promise<string> {
    return this.storage.rename(path, newPath);
  }
}
