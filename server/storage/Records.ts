import { readFileSync } from "node:fs";
import { mkdir, readdir, rm } from "node:fs/promises";
import { join } from "node:path";
import { TEMPORARY, writeFileAtomically } from "./writeFileAtomically";

const ENDING = ".json";

/**
 * Small records by id, one file each, all in memory. Reading and `put` in one turn of the event
 * loop is safe against parallel requests; a record is on the disk once the promise of `put` is
 * fulfilled, and is taken back when it can't be written. Records are replaced, never changed in place.
 */
export class Records<T> {
  readonly #records = new Map<string, T>();
  /** What the disk holds of the records that are being written, to go back to when that fails. */
  readonly #stored = new Map<string, T | undefined>();
  readonly #writes = new Map<string, Promise<void>>();

  private constructor(private readonly folder: string) {}

  static async open<T>(folder: string): Promise<Records<T>> {
    await mkdir(folder, { recursive: true });
    const records = new Records<T>(folder);
    for (const name of (await readdir(folder)).sort()) {
      const path = join(folder, name);
      if (name.endsWith(TEMPORARY)) await rm(path);
      if (!name.endsWith(ENDING)) continue;
      try {
        const id = decodeURIComponent(name.slice(0, -ENDING.length));
        // One after another and without waiting: several times as fast for thousands of small files.
        records.#records.set(id, JSON.parse(readFileSync(path, "utf8")));
      } catch (cause) {
        throw new Error(`The record ${path} can't be read; move it away to go on without it`, {
          cause,
        });
      }
    }
    return records;
  }

  get(id: string): T | undefined {
    return this.#records.get(id);
  }

  values(): IterableIterator<T> {
    return this.#records.values();
  }

  async put(id: string, record: T): Promise<void> {
    await this.#change(id, record, () =>
      writeFileAtomically(this.#path(id), JSON.stringify(record)),
    );
  }

  async delete(id: string): Promise<void> {
    await this.#change(id, undefined, () => rm(this.#path(id), { force: true }));
  }

  /** Fulfilled when the record, as it is now, is on the disk. */
  async written(id: string): Promise<void> {
    await this.#writes.get(id);
  }

  /** Fulfilled when nothing is being written any more. */
  async settled(): Promise<void> {
    await Promise.allSettled(this.#writes.values());
  }

  #path(id: string): string {
    return join(this.folder, `${encodeURIComponent(id)}${ENDING}`);
  }

  #set(id: string, record: T | undefined): void {
    if (record === undefined) this.#records.delete(id);
    else this.#records.set(id, record);
  }

  /** Writes of one record follow each other, so that the newest is the last. */
  #change(id: string, record: T | undefined, write: () => Promise<void>): Promise<void> {
    const before = this.#writes.get(id);
    if (!before) this.#stored.set(id, this.#records.get(id));
    this.#set(id, record);
    const turn = Promise.allSettled([before]).then(async () => {
      try {
        await write();
        this.#stored.set(id, record);
      } finally {
        if (this.#writes.get(id) === turn) {
          this.#set(id, this.#stored.get(id));
          this.#stored.delete(id);
          this.#writes.delete(id);
        }
      }
    });
    this.#writes.set(id, turn);
    return turn;
  }
}
