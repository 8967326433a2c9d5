import { InjectionToken } from "@angular/core";
import type { Observable } from "rxjs";
import { FileAccessDeniedError, FileNotFoundError, HttpError, HttpStatusCode } from "./errors";

export const ResponseDataType = { Binary: 0, Blob: 1, Text: 2 } as const;
export type ResponseDataType = (typeof ResponseDataType)[keyof typeof ResponseDataType];

export interface ResponseData {
  [ResponseDataType.Binary]: Uint8Array;
  [ResponseDataType.Blob]: Blob;
  [ResponseDataType.Text]: string;
}

/**
 * The device's project store, which the container serves at a URL that may change while it runs. Paths
 * have no leading slash; the empty one is the root.
 */
export class ContainerProjectStorage {
  private baseUrl = "";

  constructor(baseUrls: Observable<string>) {
    baseUrls.subscribe((url) => {
      this.baseUrl = url;
    });
  }

  load<Type extends ResponseDataType>(path: string, type: Type): Promise<ResponseData[Type]>;
  async load(path: string, type: ResponseDataType): Promise<ResponseData[ResponseDataType]> {
    const response = await this.sendRequest("GET", encodePath(path)).catch(mapNotFound);
    switch (type) {
      case ResponseDataType.Binary:
        return new Uint8Array(await response.arrayBuffer());
      case ResponseDataType.Blob:
        return response.blob();
      case ResponseDataType.Text:
        return response.text();
    }
  }

  /** Returns the stored file's path, perhaps with a leading slash and a query. */
  async save(path: string, data: Uint8Array<ArrayBuffer>, overwrite: boolean): Promise<string> {
    const target = encodePath(path) + (overwrite ? "?overwrite=true" : "");
    const response = await this.sendRequest("POST", target, data).catch((error) =>
      mapRefusal(error, target),
    );
    return response.text();
  }

  /** Returns the listing as JSON text. */
  async listFiles(path: string, extension?: string): Promise<string> {
    const target = encodePath(path) + (extension ? `?ext=${extension}` : "");
    return (await this.sendRequest("GET", target)).text();
  }

  /** False, too, when the store can't be asked. */
  async fileExists(path: string): Promise<boolean> {
    try {
      await this.sendRequest("HEAD", encodePath(path));
      return true;
    } catch {
      return false;
    }
  }

  /** A folder goes with all that is in it. */
  async delete(path: string): Promise<void> {
    await this.sendRequest("DELETE", encodePath(path)).catch(mapRefusal);
  }

  async rename(path: string, newPath: string): Promise<string> {
    const target = `${encodePath(path)}?rename=${encodePath(newPath)}`;
    const response = await this.sendRequest("POST", target).catch(mapRefusal).catch(mapNotFound);
    return response.text();
  }

  private createUrl(target: string): string {
    return new URL(target, this.baseUrl).href;
  }

  private async sendRequest(method: string, target: string, body?: BodyInit): Promise<Response> {
    const response = await fetch(this.createUrl(target), { method, body });
    if (response.ok) return response;
    throw new HttpError(response.status, response.statusText, await response.text());
  }
}

function encodePath(path: string): string {
  return path.split("/").map(encodeURIComponent).join("/");
}

function mapNotFound(error: unknown): never {
  const isMissing = error instanceof HttpError && error.code === HttpStatusCode.NotFound;
  throw isMissing ? new FileNotFoundError(error.body) : error;
}

/** Without a path, the body of the answer names the file. */
function mapRefusal(error: unknown, path?: string): never {
  const isRefused = error instanceof HttpError && error.code === HttpStatusCode.MethodNotAllowed;
  throw isRefused ? new FileAccessDeniedError(path ?? error.body) : error;
}

export const OFFLINE_PROJECT_STORAGE_TOKEN = new InjectionToken<ContainerProjectStorage>(
  "Container Project Storage",
);
