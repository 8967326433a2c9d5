import { keepText } from "./keepText";

/** What a tab still knows after a reload. */
export function readFromTab<T>(key: string): T | null {
  try {
    return JSON.parse(sessionStorage.getItem(key) ?? "null");
  } catch (error) {
    console.warn(`"${key}" can't be read:`, error);
    return null;
  }
}

/** Null removes it. */
export function keepInTab(key: string, value: unknown): void {
  if (value === null) sessionStorage.removeItem(key);
  else keepText(sessionStorage, key, JSON.stringify(value));
}
