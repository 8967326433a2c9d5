import { mkdir, readdir, readFile, rename, rm, stat } from "node:fs/promises";
import { dirname, join } from "node:path";
import { badRequest } from "../http/Failure";
import { isMissing } from "../storage/isMissing";
import { TEMPORARY, writeFileAtomically } from "../storage/writeFileAtomically";

/** One area of a device's files. Paths are relative to it; the empty one is its root. */
export class DeviceFiles {
  constructor(private readonly folder: string) {}

  /** Undefined when there is nothing. The root is a folder also before anything was written. */
  async stat(path: string): Promise<{ isFolder: boolean; modified: number } | undefined> {
    try {
      const found = await stat(this.#resolve(path));
      return { isFolder: found.isDirectory(), modified: Math.floor(found.mtimeMs) };
    } catch (error) {
      if (!isMissing(error)) throw error;
      return path === "" ? { isFolder: true, modified: 0 } : undefined;
    }
  }

  /** The names in a folder; with `recursive`, the paths of all that lies below it. */
  async list(path: string, recursive = false): Promise<string[]> {
    try {
      const names = await readdir(this.#resolve(path), { recursive });
      return names
        .filter((name) => !name.endsWith(TEMPORARY))
        .map((name) => name.replaceAll("\\", "/"))
        .sort();
    } catch (error) {
      if (!isMissing(error)) throw error;
      return [];
    }
  }

  async read(path: string): Promise<Buffer> {
    return await readFile(this.#resolve(path));
  }

  async write(path: string, bytes: Uint8Array): Promise<void> {
    await writeFileAtomically(await this.#prepare(path), bytes);
  }

  async rename(path: string, newPath: string): Promise<void> {
    await rename(this.#resolve(path), await this.#prepare(newPath));
  }

  /** A folder goes with everything in it. */
  async delete(path: string): Promise<void> {
    await rm(this.#resolve(path), { recursive: true, force: true });
  }

  async #prepare(path: string): Promise<string> {
    const target = this.#resolve(path);
    await mkdir(dirname(target), { recursive: true });
    return target;
  }

  #resolve(path: string): string {
    const segments = path.split("/");
    if (segments.includes("..") || /[\\\0]/.test(path)) throw badRequest(`"${path}" is no path`);
    return join(this.folder, ...segments);
  }
}
