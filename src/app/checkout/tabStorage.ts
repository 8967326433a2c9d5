/** What a tab still knows after a reload. Where the browser's storage takes nothing, it knows it until then. */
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
  try {
    if (value === null) sessionStorage.removeItem(key);
    else sessionStorage.setItem(key, JSON.stringify(value));
  } catch (error) {
    console.warn(`"${key}" will be forgotten by a reload:`, error);
  }
}
