/** Sky, far hills, near hills. */
export const palettes = {
  sea: ["#bfe0e6", "#5d98a4", "#2f6d66"],
  evening: ["#f7d9b9", "#d98e5f", "#8a4b45"],
  meadow: ["#dfe7c6", "#93b06a", "#4f7a4c"],
  dusk: ["#d7d3ea", "#8f86bd", "#4e4a7d"],
} as const;

export type Palette = keyof typeof palettes;

/** The shop's own "photo", cut to the given box. */
export function landscape(
  palette: Palette,
  x: number,
  y: number,
  width: number,
  height: number,
): string {
  const [sky, far, near] = palettes[palette];
  return `<svg x="${x}" y="${y}" width="${width}" height="${height}" viewBox="0 0 300 200" preserveAspectRatio="xMidYMid slice"><path fill="${sky}" d="M0 0h300v200H0z"/><circle cx="222" cy="58" r="24" fill="#fff" opacity=".8"/><path fill="${far}" d="M0 150 70 84l50 48 56-62 124 100v30H0z"/><path fill="${near}" d="M0 176q90-36 170-8t130-10v42H0z"/></svg>`;
}
