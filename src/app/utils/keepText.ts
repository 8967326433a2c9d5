/**
 * Keeps a text for later screens or the next start. A browser whose storage is full goes without: nothing that customers
 * do may depend on it.
 */
export function keepText(storage: Storage, key: string, text: string): void {
  try {
    storage.setItem(key, text);
  } catch (error) {
    console.warn(`No room to keep ${key}:`, error);
  }
}
