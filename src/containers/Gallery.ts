import { Disk, encodePath, Note, request } from "./Disk";
import type { StoredPhoto } from "./records";
import { createSamplePhotos } from "./samplePhotos";

export interface Folder {
  /** Its path. */
  readonly id: string;
  readonly name: string;
  /** The empty text for a root folder. */
  readonly parentId: string;
  readonly photos: readonly StoredPhoto[];
}

/** Pictures that stand in no folder, and live only as long as they are reserved. */
const KEPT = ".kept/";

const parentOf = (path: string) => path.slice(0, Math.max(0, path.lastIndexOf("/")));

/** The device's photos, and the reservations of the application. */
export class Gallery {
  readonly disk: Disk;
  /** The ids of pictures by context. */
  private readonly reservations: Note<Readonly<Record<string, readonly string[]>>>;
  private filled: Promise<void> | null = null;

  constructor(
    private readonly deviceUrl: string,
    system: Disk,
  ) {
    this.disk = new Disk(`${deviceUrl}photos/`);
    this.reservations = new Note(system, "reservations.json", {});
  }

  async getFolders(): Promise<Folder[]> {
    this.filled ??= this.fill().catch((error) => {
      this.filled = null;
      throw error;
    });
    await this.filled;
    const photos: StoredPhoto[] = await (await request(`${this.deviceUrl}gallery`)).json();
    const ids = new Set<string>();
    for (const photo of photos) {
      for (let id = parentOf(photo.id); id !== ""; id = parentOf(id)) ids.add(id);
    }
    return [...ids].map((id) => ({
      id,
      name: id.slice(id.lastIndexOf("/") + 1),
      parentId: parentOf(id),
      photos: photos.filter((photo) => parentOf(photo.id) === id),
    }));
  }

  /** The empty id stands for the root level. */
  async getChildren(id: string): Promise<{ folders: Folder[]; photos: readonly StoredPhoto[] }> {
    const all = await this.getFolders();
    const photos = all.find((folder) => folder.id === id)?.photos ?? [];
    return { folders: all.filter(({ parentId }) => parentId === id), photos };
  }

  private async fill(): Promise<void> {
    if ((await this.disk.list("")).some((name) => !name.startsWith("."))) return;
    await Promise.all(
      (await createSamplePhotos()).map(([path, file]) => this.disk.write(path, file)),
    );
  }

  async getPhoto(id: string): Promise<StoredPhoto> {
    return (await request(`${this.deviceUrl}gallery/${encodePath(id)}`)).json();
  }

  /** The pixels as they are stored. */
  getImageUrl(id: string, size: number): string {
    return `${this.deviceUrl}gallery/${encodePath(id)}?size=${Math.ceil(size)}`;
  }

  /** The file itself, or a smaller one that keeps the orientation. */
  getUploadUrl(id: string, size?: number | null): string {
    return size ? `${this.getImageUrl(id, size)}&upload` : this.disk.getUrl(id);
  }

  /** Named by its content, so that it has the same id on every device. */
  async keep(file: Blob, context: string): Promise<StoredPhoto> {
    const digest = new Uint8Array(await crypto.subtle.digest("SHA-1", await file.arrayBuffer()));
    const id = KEPT + Array.from(digest, (byte) => byte.toString(16).padStart(2, "0")).join("");
    await this.reserve(context, [id]);
    await this.disk.write(id, file);
    return this.getPhoto(id);
  }

  reserve(context: string, ids: readonly string[]): Promise<void> {
    return this.reservations.change((all) => ({
      ...all,
      [context]: [...new Set([...(all[context] ?? []), ...ids])],
    }));
  }

  /** Without ids, all of the context. */
  release(context: string, ids?: readonly string[]): Promise<void> {
    return this.reservations.change(async ({ [context]: held = [], ...others }) => {
      const left = ids ? held.filter((id) => !ids.includes(id)) : [];
      const needed = new Set([...left, ...Object.values(others).flat()]);
      for (const id of held.filter((other) => other.startsWith(KEPT) && !needed.has(other))) {
        if (await this.disk.exists(id)) await this.disk.remove(id);
      }
      return left.length > 0 ? { ...others, [context]: left } : others;
    });
  }
}
