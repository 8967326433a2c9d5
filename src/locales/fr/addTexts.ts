import { keepTogether } from "./keepTogether";

/**
 * Adds texts by message key. Each subject has a file of its own. A retailer's page may have set texts of its own before
 * the later ones come.
 */
export function addTexts(subjects: readonly Readonly<Record<string, string>>[]): void {
  nuvel.localizedMessages["fr"] ??= {};
  const messages = nuvel.localizedMessages["fr"];
  // One table is filled key by key: spreading one into another takes a phone three times as long.
  for (const texts of subjects) {
    for (const [key, text] of Object.entries(texts)) messages[key] ??= keepTogether(text);
  }
}
