/** The data URL of an SVG text, which must keep to Latin-1. */
export function createSVG(source: string): string {
  return `data:image/svg+xml;base64,${btoa(source)}`;
}
