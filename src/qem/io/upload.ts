import { promiseCallbacks } from "@/nuvel/core/async/cancelable-promise";
import { register } from "@/nuvel/core/registry";
import { get, type OnFailure, type OnSuccess, post } from "../core/ajax";
import { paths } from "../core/paths";
import type { UploadRegistrationRecord } from "../records/pictures";
import { Picture } from "./picture";

/** A text of a design that was drawn on the device and lies on the server. */
export class ServerTextImage {
  constructor(private readonly id: string) {}

  /** Designs tell by the beginning of the id that the image is one of the server's. */
  getId(): string {
    return this.id;
  }
}

/** The server's permission to send one file, and afterwards the way to what it made of the file. */
export class Upload {
  static {
    register(this, "qem.io.Upload");
  }

  constructor(
    private readonly token: string,
    private readonly uploadUrl: string,
  ) {}

  static register(onSuccess?: OnSuccess<Upload>, onFailure?: OnFailure): Promise<Upload> {
    const registration = post(paths.pictures.register, null, {
      map: ({ token, uploadUrl }: UploadRegistrationRecord) => new Upload(token, uploadUrl ?? ""),
    });
    return promiseCallbacks(registration, onSuccess, onFailure);
  }

  getToken(): string {
    return this.token;
  }

  /** Empty for the server's usual URL. */
  getUploadUrl(): string {
    return this.uploadUrl;
  }

  loadPicture(): Promise<Picture> {
    return get(paths.pictures.uploadedPicture(this.token), { map: Picture.fromObject });
  }

  loadTextImage(): Promise<ServerTextImage> {
    return get(paths.pictures.uploadedTextImage(this.token), {
      map: ({ id }: { readonly id: string }) => new ServerTextImage(id),
    });
  }
}
