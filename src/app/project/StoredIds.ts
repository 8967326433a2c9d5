import { keepText } from "../utils/keepText";

/** A list of project ids in local storage. What can't be read counts as empty. */
export class StoredIds {
  constructor(private readonly key: string) {}

  read(): string[] {
    try {
      const ids: unknown = JSON.parse(localStorage.getItem(this.key) ?? "[]");
      return Array.isArray(ids) ? ids : [];
    } catch {
      return [];
    }
  }

  write(ids: Iterable<string>): void {
    keepText(localStorage, this.key, JSON.stringify([...ids]));
  }
}
