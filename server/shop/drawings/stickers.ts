import type { Fonts } from "../../text/Fonts";
import type { DesignCategory } from "./designCategories";
import { lettering } from "./svg";

const GREEN = "#1f6f5c";
const SAND = "#e8c98f";
const CORAL = "#d9745f";
const BLUE = "#5d98a4";
const NIGHT = "#4e4a7d";

const around = (count: number, shape: string, middle = 200) =>
  Array.from(
    { length: count },
    (_, i) => `<g transform="rotate(${(360 / count) * i} ${middle} ${middle})">${shape}</g>`,
  ).join("");

const star = (x: number, y: number, radius: number) => {
  const corners = Array.from({ length: 10 }, (_, i) => {
    const [angle, length] = [(Math.PI / 5) * i, i % 2 ? radius * 0.48 : radius];
    return `${(x + length * Math.sin(angle)).toFixed(1)} ${(y - length * Math.cos(angle)).toFixed(1)}`;
  });
  return `M${corners.join("L")}z`;
};

const banner = (text: string, fill: string) => (fonts: Fonts) =>
  `<path fill="#24302c" opacity=".25" d="m70 232-60 18 22-44-22-44 70 8zM530 232l60 18-22-44 22-44-70 8z"/><path fill="${fill}" d="M60 130q240-50 480 0v108q-240-50-480 0z"/>${lettering(
    fonts,
    text,
    {
      family: "Playfair Display",
      italic: true,
      size: text.length > 12 ? 50 : 62,
      x: 300,
      y: 188,
      fill: "#fff",
    },
  )}`;

export interface Sticker {
  readonly name: string;
  readonly category: DesignCategory;
  readonly width: number;
  readonly height: number;
  readonly draw: (fonts: Fonts) => string;
}

const square = (name: string, category: Sticker["category"], content: string): Sticker => ({
  name,
  category,
  width: 400,
  height: 400,
  draw: () => content,
});

export const stickers: readonly Sticker[] = [
  square(
    "soleil",
    "travel",
    `<circle cx="200" cy="200" r="92" fill="${SAND}"/>${around(12, `<rect x="190" y="28" width="20" height="54" rx="10" fill="${SAND}"/>`)}`,
  ),
  square(
    "avion",
    "travel",
    `<path fill="none" stroke="${BLUE}" stroke-width="8" stroke-dasharray="4 22" stroke-linecap="round" d="M24 356q60-150 170-150"/><path fill="${BLUE}" d="M376 36 60 172l96 40z"/><path fill="#3f7682" d="m376 36-220 176 16 108 46-76z"/><path fill="#8fbcc6" d="M376 36 218 244l92 52z"/>`,
  ),
  square(
    "vague",
    "travel",
    `<path fill="${BLUE}" d="M20 300C60 120 200 60 316 112c-60-6-96 30-88 76 8 44 66 62 152 52v100H20z"/><path fill="#fff" opacity=".85" d="M316 112c34 14 58 40 64 72-22-26-54-34-82-24 14-20 20-36 18-48zM20 320q45-30 90 0t90 0 90 0 90 0v22H20z"/>`,
  ),
  square(
    "appareil-photo",
    "travel",
    `<path fill="#24302c" d="M136 96h128l22 38h64q26 0 26 26v146q0 26-26 26H50q-26 0-26-26V160q0-26 26-26h64z"/><circle cx="200" cy="228" r="74" fill="#fff"/><circle cx="200" cy="228" r="56" fill="${BLUE}"/><path fill="#fff" opacity=".6" d="M166 216a38 38 0 0 1 30-26v16a24 24 0 0 0-16 12z"/><circle cx="334" cy="172" r="12" fill="${SAND}"/>`,
  ),
  {
    name: "bon-voyage",
    category: "travel",
    width: 600,
    height: 300,
    draw: banner("Bon voyage", BLUE),
  },
  square(
    "coeur",
    "party",
    `<path fill="${CORAL}" d="M200 350C60 250 30 180 44 126 62 58 156 48 200 122c44-74 138-64 156 4 14 54-16 124-156 224z"/><path fill="#fff" opacity=".35" d="M92 150c2-28 24-44 46-42-24 8-34 26-34 52z"/>`,
  ),
  square("etoile", "party", `<path fill="${SAND}" d="${star(200, 214, 188)}"/>`),
  square(
    "ballons",
    "party",
    `<path fill="none" stroke="#5a6661" stroke-width="4" d="M124 214q30 80 76 166M276 214q-30 80-76 166M200 176v204"/><ellipse cx="124" cy="136" rx="66" ry="80" fill="${CORAL}"/><ellipse cx="276" cy="136" rx="66" ry="80" fill="${BLUE}"/><ellipse cx="200" cy="96" rx="66" ry="80" fill="${SAND}"/><path fill="#fff" opacity=".5" d="M164 84q4-34 32-42-14 14-18 44z"/>`,
  ),
  square(
    "gateau",
    "party",
    `<path fill="${CORAL}" d="M64 224h272v112H64z"/><path fill="#fff" d="M64 224q0-40 40-40h192q40 0 40 40v20q-17 30-34 0t-34 0-34 0-34 0-34 0-34 0-34 0-34 0z"/><path fill="${GREEN}" d="M32 336h336v18H32z"/>${[
      132, 200, 268,
    ]
      .map(
        (x) =>
          `<path fill="${BLUE}" d="M${x - 7} 120h14v64h-14z"/><path fill="${SAND}" d="M${x} 72q24 30 0 44-24-14 0-44z"/>`,
      )
      .join("")}`,
  ),
  square(
    "confettis",
    "party",
    [CORAL, SAND, BLUE, GREEN, NIGHT]
      .map((fill, i) =>
        [0, 1, 2, 3]
          .map((j) => {
            const [x, y] = [(i * 83 + j * 131) % 350, (i * 149 + j * 97) % 360];
            return j % 2
              ? `<circle cx="${x + 25}" cy="${y + 20}" r="11" fill="${fill}"/>`
              : `<rect x="${x + 20}" y="${y + 14}" width="28" height="12" rx="3" fill="${fill}" transform="rotate(${i * 40 + j * 25} ${x + 34} ${y + 20})"/>`;
          })
          .join(""),
      )
      .join(""),
  ),
  {
    name: "joyeux-anniversaire",
    category: "party",
    width: 600,
    height: 300,
    draw: banner("Bon anniversaire", CORAL),
  },
  { name: "merci", category: "party", width: 600, height: 300, draw: banner("Merci !", GREEN) },
  square(
    "feuille",
    "nature",
    `<path fill="#4f7a4c" d="M352 40C160 36 40 132 62 300c150 34 276-72 290-260z"/><path fill="none" stroke="#dfe7c6" stroke-width="8" stroke-linecap="round" d="M36 364C108 250 196 156 300 92M128 252l-8-78m8 78 80 14m-22-80-6-62m6 62 74 12"/>`,
  ),
  square(
    "fleur",
    "nature",
    `${around(8, `<ellipse cx="200" cy="96" rx="42" ry="76" fill="${CORAL}" opacity=".88"/>`)}<circle cx="200" cy="200" r="46" fill="${SAND}"/>`,
  ),
  square(
    "sapin",
    "nature",
    `<path fill="#8a4b45" d="M180 320h40v56h-40z"/><path fill="#4f7a4c" d="m200 24 84 120h-42l70 90h-46l72 92H62l72-92H88l70-90h-42z"/><path fill="#fff" opacity=".5" d="m200 24 30 43q-30 20-60 0z"/>`,
  ),
  square(
    "flocon",
    "nature",
    around(
      6,
      '<path fill="none" stroke="#8f86bd" stroke-width="12" stroke-linecap="round" d="M200 200V32m0 60-34-30m34 30 34-30m-34 82-28-24m28 24 28-24"/>',
    ),
  ),
  square(
    "lune",
    "nature",
    `<path fill="${SAND}" d="M262 44a160 160 0 1 0 84 238A140 140 0 0 1 262 44z"/><path fill="${SAND}" d="${star(316, 120, 36)}${star(250, 190, 22)}"/>`,
  ),
];
