import type { Fonts } from "../../text/Fonts";
import { landscape, type Palette } from "./landscape";
import { lettering, svg } from "./svg";

const PAPER = 'fill="#fff" stroke="#e3dfd7"';
const GREEN = "#1f6f5c";

const shadow = (x: number, y: number, width: number) =>
  `<ellipse cx="${x}" cy="${y}" rx="${width / 2}" ry="8" fill="#24302c" opacity=".12"/>`;

/** A sheet with a picture and an even white border, turned about its middle. */
const sheet = (
  palette: Palette,
  [x, y, width, height]: readonly [number, number, number, number],
  angle: number,
  border = 7,
) =>
  `<g transform="rotate(${angle} ${x + width / 2} ${y + height / 2})"><path ${PAPER} d="M${x} ${y}h${width}v${height}h${-width}z"/>${landscape(palette, x + border, y + border, width - 2 * border, height - 2 * border)}</g>`;

const wallPicture = (x: number, y: number, width: number, height: number, palette: Palette) =>
  `<path fill="#24302c" opacity=".16" d="M${x + 5} ${y + 7}h${width}v${height}h${-width}z"/>${landscape(palette, x, y, width, height)}`;

const shelf = '<rect x="40" y="196" width="240" height="6" rx="3" fill="#d9d3c8"/>';

/** One landscape over three panels. */
const triptych = (width: number, height: number) =>
  [-1, 0, 1]
    .map((panel) => {
      const [x, y] = [160 + panel * (width + 10) - width / 2, 100 - height / 2];
      return `<path fill="#24302c" opacity=".16" d="M${x + 5} ${y + 7}h${width}v${height}h${-width}z"/><svg x="${x}" y="${y}" width="${width}" height="${height}" viewBox="${108 + panel * 100} 0 92 200" preserveAspectRatio="xMidYMid slice">${landscape("sea", 0, 0, 300, 200)}</svg>`;
    })
    .join("") + shelf;

const openBook = (left: string, right: string) =>
  `${shadow(160, 194, 240)}<path ${PAPER} d="M40 44q60-16 120 2v140q-60-18-120-2zM280 44q-60-16-120 2v140q60-18 120-2z"/>${left}${right}`;

const closedBook = (cover: string) =>
  `${shadow(164, 196, 190)}<path fill="#d9d3c8" d="M84 34h160l6 6v152H90z"/><path ${PAPER} d="M76 28h162v160H76z"/>${cover}<path fill="#24302c" opacity=".1" d="M76 28h9v160h-9z"/>`;

const calendarDays = (x: number, y: number, marked: number) =>
  Array.from({ length: 28 }, (_, day) => {
    const [column, row] = [day % 7, Math.floor(day / 7)];
    const fill = day === marked ? GREEN : "#cfcabf";
    return `<circle cx="${x + column * 19}" cy="${y + row * 15}" r="3" fill="${fill}"/>`;
  }).join("");

const puzzle = () => {
  const cuts = [1, 2, 3].map((i) => {
    const [x, y] = [70 + i * 45, 40 + i * 32.5];
    const down = [0, 1, 2, 3].map((row) => `v10q${row % 2 ? -14 : 14} 6 0 12v10.5`).join("");
    const across = [0, 1, 2, 3].map((row) => `h15q7 ${row % 2 ? -14 : 14} 14 0h16`).join("");
    return `M${x} 40${down}M70 ${y}${across}`;
  });
  return `${shadow(164, 190, 190)}${landscape("meadow", 70, 40, 180, 130)}<path fill="none" stroke="#fff" stroke-width="2" d="${cuts.join("")}"/>`;
};

/** A sun on the fold shows best what becomes of a picture's border. The front starts at 0. */
const foldedPicture = `${landscape("evening", -40, 0, 220, 140)}<circle cx="10" cy="44" r="24" fill="#c4432f"/>`;

/** A canvas seen from the left; `transform` takes the picture to its side, which is 40 wide. */
const stretched = (transform: string) =>
  `${shadow(166, 204, 230)}<svg x="88" y="34" width="180" height="140">${foldedPicture}</svg><g transform="translate(48 52.6) skewY(-25)"><svg width="40" height="140"><g transform="${transform}">${foldedPicture}</g><path fill="#24302c" opacity=".18" d="M0 0h40v140H0z"/></svg></g>`;

type Drawing = (fonts: Fonts) => string;

const tray = (rim: string) =>
  `<rect x="44" y="34" width="232" height="156" rx="22" fill="#24302c" opacity=".12"/><rect x="40" y="28" width="232" height="156" rx="22" fill="${rim}"/>${landscape("dusk", 68, 44, 176, 124)}<path stroke="#24302c" stroke-opacity=".3" stroke-width="8" stroke-linecap="round" d="M54 86v40m204-40v40"/>`;

/** The colour is that of the handle and the inside. */
const mug = (color: string) =>
  `${shadow(160, 190, 160)}<path d="M222 84q44 0 40 40t-46 34" fill="none" stroke="${color}" stroke-width="14"/><path ${PAPER} d="M96 56v112q0 18 18 18h96q18 0 18-18V56z"/><ellipse cx="162" cy="56" rx="66" ry="10" ${PAPER}/><ellipse cx="162" cy="56" rx="60" ry="7" fill="${color}"/>${landscape("evening", 96, 78, 132, 82)}`;

/** Drawings of the products by their names, all 320 by 220. */
const drawings: Readonly<Record<string, Drawing>> = {
  book: () => openBook(landscape("sea", 52, 74, 96, 72), landscape("evening", 172, 74, 96, 72)),
  "book-cover": (fonts) =>
    closedBook(
      landscape("sea", 92, 44, 130, 98) +
        lettering(fonts, "Été en Bretagne", {
          family: "Playfair Display",
          size: 15,
          x: 157,
          y: 168,
          fill: "#24302c",
        }),
    ),
  "classic-book": (fonts) =>
    closedBook(
      `<path fill="${GREEN}" d="M76 28h162v160H76z"/><path fill="none" stroke="#e4f0ec" d="M98 44h126v128H98z"/>${lettering(
        fonts,
        "Notre famille",
        { family: "Playfair Display", italic: true, size: 18, x: 161, y: 112, fill: "#fff" },
      )}`,
    ),
  "prestige-book": () =>
    `${shadow(160, 186, 280)}<path fill="#cdbfa6" d="M22 42h276v138H22z"/><path ${PAPER} d="M26 38h268v138H26z"/>${landscape("sea", 26, 38, 268, 134)}<path stroke="#24302c" opacity=".18" d="M160 38v138"/>`,
  "cover-designable": () => closedBook(landscape("evening", 76, 28, 162, 160)),
  "cover-linen": () =>
    closedBook(
      '<defs><pattern id="l" width="3" height="3" patternUnits="userSpaceOnUse"><path fill="#cdbfa6" d="M0 0h3v3H0z"/><path stroke="#e2d8c5" stroke-width=".7" d="M0 1h3M1 0v3"/></pattern></defs><path fill="url(#l)" d="M76 28h162v160H76z"/>',
    ),
  "edgeType-wrap": () => stretched("translate(40)"),
  "edgeType-mirror": () => stretched("matrix(-1 0 0 1 40 0)"),
  "edgeType-stretch": () => stretched("scale(400 1)"),
  "express-book": () =>
    openBook(landscape("dusk", 52, 56, 96, 112), landscape("sea", 160, 50, 114, 124)),
  booklet: () =>
    `${shadow(164, 180, 150)}<path fill="#d9d3c8" d="M102 52h124v124H102z"/><path ${PAPER} d="M98 48h124v124H98z"/>${landscape("meadow", 110, 60, 100, 100)}`,
  canvas: () =>
    `${wallPicture(60, 34, 200, 130, "dusk")}<path fill="none" stroke="#fff" stroke-width="3" d="M60 34h200v130H60z"/>${shelf}`,
  "canvas-triptych": () => triptych(88, 59),
  "canvas-triptych-portrait": () => triptych(80, 120),
  poster: () =>
    `${wallPicture(96, 22, 128, 164, "evening")}<path fill="#24302c" d="M90 17h140v6H90zM90 184h140v6H90z"/><path fill="none" stroke="#24302c" d="m110 17 50-14 50 14"/>`,
  collage: () =>
    `<path fill="#24302c" opacity=".12" d="M64 31h200v164H64z"/><path ${PAPER} d="M58 24h200v164H58z"/>${[
      landscape("sea", 68, 34, 112, 84),
      landscape("evening", 186, 34, 62, 84),
      landscape("meadow", 68, 124, 62, 54),
      landscape("dusk", 136, 124, 112, 54),
    ].join("")}`,
  prints: () => sheet("meadow", [56, 50, 140, 104], -9) + sheet("evening", [124, 66, 140, 104], 7),
  "large-prints": () => sheet("dusk", [64, 34, 190, 140], -5) + sheet("sea", [74, 52, 190, 140], 4),
  cards: (fonts) =>
    `<g transform="rotate(-5 120 110)"><rect x="60" y="40" width="104" height="146" rx="3" ${PAPER}/>${landscape("sea", 68, 48, 88, 84)}${lettering(
      fonts,
      "Merci !",
      { family: "Playfair Display", italic: true, size: 19, x: 112, y: 164, fill: GREEN },
    )}</g><g transform="rotate(6 210 110)"><rect x="160" y="48" width="104" height="146" rx="3" fill="${GREEN}"/><path fill="none" stroke="#e4f0ec" d="M170 58h84v126h-84z"/>${[
      "Réservez",
      "la date",
    ]
      .map((line, i) =>
        lettering(fonts, line, {
          family: "Playfair Display",
          size: 16,
          x: 212,
          y: 118 + i * 20,
          fill: "#fff",
        }),
      )
      .join("")}</g>`,
  "greeting-card": (fonts) =>
    `${shadow(164, 194, 120)}<path ${PAPER} d="M108 36h104v150H108z"/>${landscape("dusk", 116, 44, 88, 90)}${lettering(
      fonts,
      "Merci !",
      { family: "Playfair Display", italic: true, size: 18, x: 160, y: 164, fill: "#4e4a7d" },
    )}`,
  "photo-grid": () =>
    `<path ${PAPER} d="M88 20h144v180H88z"/>${(["sea", "evening", "meadow", "dusk"] as const)
      .flatMap((palette, row, all) =>
        [0, 1, 2].map((column) =>
          landscape(all[(row + column) % 4] ?? palette, 96 + column * 44, 28 + row * 42, 40, 38),
        ),
      )
      .join("")}`,
  calendar: () =>
    `<rect x="84" y="26" width="152" height="176" rx="3" ${PAPER}/>${landscape("dusk", 92, 36, 136, 84)}${calendarDays(103, 138, 16)}`,
  mug: () => mug("#d9d3c8"),
  "mug-green": () => mug(GREEN),
  "mug-red": () => mug("#a82633"),
  puzzle,
  tray: () => tray("#fff"),
  "tray-wood": () => tray("#dcb988"),
  placemat: () =>
    `<rect x="46" y="40" width="228" height="144" rx="10" fill="#24302c" opacity=".12"/><rect x="42" y="34" width="228" height="144" rx="10" ${PAPER}/>${landscape("meadow", 52, 44, 208, 124)}<circle cx="156" cy="106" r="46" fill="#fff" opacity=".85"/><circle cx="156" cy="106" r="30" fill="none" stroke="#e3dfd7" stroke-width="2"/>`,
  "gift-card": (fonts) =>
    `<g transform="rotate(-6 160 110)"><rect x="70" y="54" width="190" height="118" rx="10" fill="#24302c" opacity=".14"/><rect x="64" y="46" width="190" height="118" rx="10" fill="${GREEN}"/><path fill="#e4f0ec" d="M196 46h14v118h-14z"/><path fill="none" stroke="#e4f0ec" stroke-width="5" d="M203 100c-26-26-40 2 0 0 40 2 26-26 0 0l-14 22m14-22 14 22"/>${lettering(
      fonts,
      "Carte cadeau",
      { family: "Playfair Display", size: 17, x: 128, y: 146, fill: "#fff" },
    )}</g>`,
};

/** The picture behind the start page's greeting: dark on the left, where the page writes. */
const teaser = () =>
  svg(
    2560,
    800,
    `<defs><linearGradient id="g"><stop stop-color="#14332b" stop-opacity=".88"/><stop offset=".75" stop-color="#14332b" stop-opacity="0"/></linearGradient></defs>${landscape("sea", 0, 0, 2560, 800)}<path fill="url(#g)" d="M0 0h2560v800H0z"/>`,
  );

export function draw(id: string, fonts: Fonts): string | undefined {
  if (id === "teaser") return teaser();
  const drawing = Object.hasOwn(drawings, id) ? drawings[id] : undefined;
  return drawing && svg(320, 220, drawing(fonts));
}
