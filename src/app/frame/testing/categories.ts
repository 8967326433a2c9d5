import { vi } from "vitest";

/** A category of the shop, as the menus see it. */
export const category = (name: string, ...subCategories: readonly object[]) => ({
  getName: () => name,
  getTitle: () => name,
  getSubCategories: () => (subCategories.length > 0 ? subCategories : null),
  open: vi.fn(),
});

export const posters = category("posters");
export const canvas = category("canvas", posters);
