/** How the decoration is sorted for customers. */
export const designCategories = { party: "Fêtes", travel: "Voyages", nature: "Nature" } as const;

export type DesignCategory = keyof typeof designCategories;
