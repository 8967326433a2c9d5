import { publicPath } from "./loadScript";

/**
 * Fetches what the other screens are made of, so that they open at once. Their scripts run only then: that takes a phone
 * longer than a customer who touches this screen should wait.
 */
export async function fetchScreens(): Promise<void> {
  const { connection } = navigator as { connection?: { saveData?: boolean } };
  // Whoever saves data may leave before any of them opens.
  if (connection?.saveData) return;
  const list = new URL(`${publicPath}screens.json`, document.baseURI);
  const files: readonly string[] = await (await fetch(list)).json();
  for (const file of files) {
    // One that doesn't come now is asked for again when its screen opens.
    const response = await fetch(new URL(file, list), { priority: "low" }).catch(() => null);
    await response?.blob().catch(() => null);
  }
}
