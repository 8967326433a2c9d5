import type { DesignCategory } from "./designCategories";

interface Background {
  readonly name: string;
  readonly category: DesignCategory;
  readonly content: string;
}

const SIDE = 1000;

/** Repeats a tile over the whole sheet. */
const pattern = (ground: string, tile: number, content: string, angle = 0) =>
  `<defs><pattern id="p" width="${tile}" height="${tile}" patternUnits="userSpaceOnUse" patternTransform="rotate(${angle})">${content}</pattern></defs><path fill="${ground}" d="M0 0h${SIDE}v${SIDE}H0z"/><path fill="url(#p)" d="M0 0h${SIDE}v${SIDE}H0z"/>`;

const wash = (from: string, to: string, spots: string) =>
  `<defs><linearGradient id="w" x2="1" y2="1"><stop stop-color="${from}"/><stop offset="1" stop-color="${to}"/></linearGradient><filter id="b" x="-50%" y="-50%" width="200%" height="200%"><feGaussianBlur stdDeviation="60"/></filter></defs><path fill="url(#w)" d="M0 0h${SIDE}v${SIDE}H0z"/><g filter="url(#b)" opacity=".6">${spots}</g>`;

/** Quiet sheets: the customer's pictures stand on them. */
export const backgrounds: readonly Background[] = [
  {
    name: "pois",
    category: "party",
    content: pattern(
      "#fbf6ee",
      80,
      '<circle cx="20" cy="20" r="7" fill="#f5e6cb"/><circle cx="60" cy="60" r="7" fill="#f5e6cb"/>',
    ),
  },
  {
    name: "rayures",
    category: "party",
    content: pattern("#fdf3ef", 60, '<path fill="#f6dcd3" d="M0 0h30v60H0z"/>', 45),
  },
  {
    name: "paillettes",
    category: "party",
    content: pattern(
      "#fff",
      200,
      '<circle cx="30" cy="40" r="6" fill="#d9745f"/><rect x="110" y="24" width="18" height="7" rx="2" fill="#5d98a4" transform="rotate(30 119 27)"/><circle cx="170" cy="90" r="5" fill="#e8c98f"/><rect x="50" y="120" width="18" height="7" rx="2" fill="#1f6f5c" transform="rotate(-40 59 123)"/><circle cx="130" cy="160" r="6" fill="#8f86bd"/>',
    ),
  },
  {
    name: "carte-marine",
    category: "travel",
    content: pattern(
      "#e9f3f5",
      100,
      '<path fill="none" stroke="#cfe3e8" stroke-width="3" d="M0 25q25-20 50 0t50 0M0 75q25-20 50 0t50 0"/>',
    ),
  },
  {
    name: "kraft",
    category: "travel",
    content: pattern(
      "#d8bd95",
      50,
      '<path stroke="#c9ab80" stroke-width="2" d="m4 10 12 3m18 9 10-2M12 34l9 4m14 6 8-3"/>',
    ),
  },
  {
    name: "ciel",
    category: "travel",
    content: wash(
      "#bfe0e6",
      "#f3faf9",
      '<circle cx="240" cy="300" r="170" fill="#fff"/><circle cx="720" cy="620" r="220" fill="#fff"/><circle cx="760" cy="160" r="120" fill="#f7d9b9"/>',
    ),
  },
  {
    name: "feuillage",
    category: "nature",
    content: pattern(
      "#f2f5e8",
      160,
      '<g fill="#dfe7c6"><path d="M20 70q10-50 60-54-4 50-60 54z"/><path d="M100 150q-10-50-60-54 4 50 60 54z"/><path d="M96 60q44-24 56 18-44 20-56-18z"/></g>',
    ),
  },
  {
    name: "aquarelle",
    category: "nature",
    content: wash(
      "#dfe7c6",
      "#fbfaf3",
      '<circle cx="180" cy="200" r="200" fill="#93b06a"/><circle cx="820" cy="820" r="240" fill="#bfe0e6"/><circle cx="780" cy="200" r="130" fill="#fff"/>',
    ),
  },
  {
    name: "nuit",
    category: "nature",
    content: pattern(
      "#2f2c52",
      220,
      '<g fill="#fff"><circle cx="24" cy="40" r="3"/><circle cx="120" cy="22" r="2"/><circle cx="190" cy="96" r="4" opacity=".7"/><circle cx="70" cy="130" r="2"/><circle cx="148" cy="176" r="3" opacity=".8"/><circle cx="36" cy="200" r="2"/></g>',
    ),
  },
];

/** Makes the page of a theme plain again. The newer editors have colours for that. */
export const whiteSheet = {
  name: "blanc",
  content: `<path fill="#fff" d="M0 0h${SIDE}v${SIDE}H0z"/>`,
};
