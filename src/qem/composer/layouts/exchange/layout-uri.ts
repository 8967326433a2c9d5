/** A new URI for a layout of the user's own. */
export function createLayoutUri(folder: "" | "chained/" | "temporary/" = ""): string {
  return `local:/resources/customLayouts/${folder}${nuvel.UUID.randomUUID()}`;
}
