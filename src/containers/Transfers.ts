import type { Controls } from "./Controls";
import { request } from "./Disk";
import type { Gallery } from "./Gallery";
import type { StoredPhoto } from "./records";

/** Bytes. */
export type OnProgress = (done: number, total: number) => void;

/** A transfer that is ready to start. */
export type Transfer<Result = unknown> = (
  onProgress: OnProgress,
  signal?: AbortSignal,
) => Promise<Result>;

/** Uploads and downloads, as real requests. */
export class Transfers {
  constructor(
    private readonly controls: Controls,
    private readonly gallery: Gallery,
  ) {}

  /** A multipart POST of the fields, and of the file at that URL as "file". */
  upload(fileUrl: string, url: string, fields: Readonly<Record<string, string>>): Transfer<string> {
    return async (onProgress, signal) => {
      const name = fileUrl.startsWith("data:")
        ? "text.png"
        : decodeURIComponent(new URL(fileUrl).pathname.split("/").at(-1) ?? "");
      const answer = await fetch(fileUrl, { signal });
      if (!answer.ok) throw new Error(`La photo « ${name} » n’est plus sur l’appareil.`);
      const file = await answer.blob();
      onProgress(0, file.size);
      await this.controls.pass("transfer", signal);
      const form = new FormData();
      for (const [name, value] of Object.entries(fields)) form.set(name, value);
      form.set("file", file, name);

      return new Promise((resolve, reject) => {
        const post = new XMLHttpRequest();
        post.open("POST", url);
        post.upload.onprogress = ({ loaded }) => onProgress(Math.min(loaded, file.size), file.size);
        post.onloadend = () => {
          if (post.status === 200) resolve(post.responseText);
          else reject(signal?.reason ?? new Error("L’appareil n’a pas pu envoyer le fichier."));
        };
        signal?.addEventListener("abort", () => post.abort());
        post.send(form);
      });
    };
  }

  download(url: string, context: string): Transfer<StoredPhoto> {
    return async (onProgress, signal) => {
      await this.controls.pass("transfer", signal);
      const file = await (await request(url, { signal })).blob();
      onProgress(file.size, file.size);
      return this.gallery.keep(file, context);
    };
  }
}

/** Things by the handles that a container gives out for them. */
export class Handles<T> {
  private readonly things = new Map<string, T>();

  add(thing: T): string {
    const handle = crypto.randomUUID();
    this.things.set(handle, thing);
    return handle;
  }

  find(handle: string): T | undefined {
    return this.things.get(handle);
  }

  get(handle: string): T {
    const thing = this.find(handle);
    if (thing === undefined) throw new Error(`Unknown handle ${handle}`);
    return thing;
  }
}
