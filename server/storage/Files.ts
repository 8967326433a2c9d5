/*
 * Keeps each content as one file in a folder, written through writeFileAtomically and found again
 * by its encoded name. Instances come from open, which prepares the folder first.
 */
import { mkdir, readdir, readFile, rm } from "node:fs/promises";
import { join } from "node:path";
import { TEMPORARY, writeFileAtomically } from "./writeFileAtomically";

/** Large contents by name; the records that refer to them are written after them. */
export class Files {
  private constructor(private readonly folder: string) {}

  static async open(folder: string): Promise<Files> {
    await mkdir(folder, { recursive: true });
    for (const name of await readdir(folder)) {
      // Left over from writes that were cut short. Opening the folder while another instance
      // writes to it would remove that one's unfinished file.
      if (name.endsWith(TEMPORARY)) await rm(join(folder, name));
    }
    return new Files(folder);
  }

  async write(name: string, data: string | Uint8Array): Promise<void> {
    await writeFileAtomically(this.#path(name), data);
  }

  async read(name: string): Promise<Buffer> {
    return await readFile(this.#path(name));
  }

  async readJson(name: string): Promise<unknown> {
    return JSON.parse((await this.read(name)).toString("utf8"));
  }

  async delete(name: string): Promise<void> {
    await rm(this.#path(name), { force: true });
  }

  #path(name: string): string {
    // A slash becomes %2F, so it doesn't lead into a subfolder.
    return join(this.folder, encodeURIComponent(name));
  }
}
