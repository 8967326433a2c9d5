import { keepTogether } from "./keepTogether";

/** Adds texts by message key. Each subject has a file of its own. */
export function addTexts(subjects: readonly Readonly<Record<string, string>>[]): void {
  nuvel.localizedMessages["fr"] ??= {};
  const messages = nuvel.localizedMessages["fr"];
  // One table is filled key by key: spreading one into another takes a phone three times as long.
  for (const texts of subjects) {
    for (const [key, text] of Object.entries(texts)) messages[key] = keepTogether(text);
  }
}
