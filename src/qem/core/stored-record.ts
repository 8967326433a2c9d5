/** A record in local storage. A damaged one counts as none. */
export class StoredRecord<T> {
  constructor(private readonly key: string) {}

  read(): T | null {
    try {
      return JSON.parse(localStorage.getItem(this.key) ?? "null");
    } catch (error) {
      console.warn(`Ignoring the stored record ${this.key}:`, error);
      return null;
    }
  }

  /** Returns whether there was room for it. */
  write(record: T): boolean {
    try {
      localStorage.setItem(this.key, JSON.stringify(record));
      return true;
    } catch (error) {
      console.warn(`Unable to store the record ${this.key}:`, error);
      return false;
    }
  }

  remove(): void {
    try {
      localStorage.removeItem(this.key);
    } catch (error) {
      console.warn(`Unable to remove the record ${this.key}:`, error);
    }
  }
}
