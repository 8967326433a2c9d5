/** A record in local storage. A damaged or refused one only costs the time to load it again. */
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

  write(record: T): void {
    try {
      localStorage.setItem(this.key, JSON.stringify(record));
    } catch (error) {
      console.warn(`Unable to store the record ${this.key}:`, error);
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
