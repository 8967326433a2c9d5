/** Holds in memory what was asked for last, up to a limit of bytes. */
export class RecentBytes {
  /** The one that was asked for last stands at the end. */
  readonly #entries = new Map<string, Uint8Array>();
  #length = 0;

  constructor(private readonly limit: number) {}

  get(key: string): Uint8Array | undefined {
    const bytes = this.#entries.get(key);
    if (bytes) {
      this.#entries.delete(key);
      this.#entries.set(key, bytes);
    }
    return bytes;
  }

  set(key: string, bytes: Uint8Array): void {
    this.#delete(key);
    this.#entries.set(key, bytes);
    this.#length += bytes.length;
    for (const oldest of this.#entries.keys()) {
      if (this.#length <= this.limit) break;
      this.#delete(oldest);
    }
  }

  #delete(key: string): void {
    this.#length -= this.#entries.get(key)?.length ?? 0;
    this.#entries.delete(key);
  }
}
