/** The style sheet's values that a retailer may replace, and where the branding keeps them. */
const values = {
  "--accent": ["colors", "primary-color"],
  "--select": ["colors", "selection-color"],
  "--error": ["colors", "alert-color"],
  "--ground": ["body", "body-bg"],
  "--paper": ["body", "body-bg-lighter"],
  "--ink": ["body", "body-font-color"],
  "--ink-soft": ["body", "content-font-color"],
  "--line": ["controls", "box-border-color"],
  "--font": ["body", "body-font-family"],
  "--r-m": ["controls", "box-radius"],
  "--r-button": ["buttons", "button-radius"],
} as const;

/** By itself, since it belongs to the small script that shows the first pictures. */
export function applyBrandValues(lookUp: (path: readonly string[]) => unknown): void {
  const { style } = document.documentElement;
  for (const [name, path] of Object.entries(values)) {
    // An empty value leaves the style sheet's own in place.
    style.setProperty(name, String(lookUp(path) ?? ""));
  }
}
