import { uri } from "./uri";

/** All tile sets are drawn on a square of three by three patches of this many units, each 4 mm in print. */
const PATCH = 48;

const tiles = (tileUsage: number) => ({
  originalBitmapDimension: { width: 3 * PATCH, height: 3 * PATCH },
  topHeight: 1 / 3,
  leftWidth: 1 / 3,
  bottomHeight: 1 / 3,
  rightWidth: 1 / 3,
  tileUsage,
});

const [BORDER, WHOLE] = [3, 7];

const insets = (length: number) => ({ top: length, right: length, bottom: length, left: length });

const effect = (id: string, members: object) => ({
  uri: uri("decoeffects", id),
  tags: [],
  groupId: id,
  ...members,
});

const shadow = { ...tiles(WHOLE), shiftX: 0.5, shiftY: 0.9, opacity: 0.45 };

export const effects = [
  effect("filet", { colorizationSupported: true, hairline: { color: "#24302c", width: 0.5 } }),
  effect("ombre", { shadow, absolutePadding: insets(1.5) }),
  effect("arrondi", { shadow, cutmask: tiles(WHOLE), absolutePadding: insets(1.5) }),
  effect("tirage", { shadow, overlay: tiles(BORDER), absolutePadding: insets(3.8) }),
];

const drawings: Readonly<Record<string, string>> = {
  shadow:
    '<filter id="f" x="-1" y="-1" width="3" height="3"><feGaussianBlur stdDeviation="8"/></filter>' +
    '<rect x="20" y="20" width="104" height="104" rx="16" filter="url(#f)"/>',
  cutmask: '<rect width="144" height="144" rx="48"/>',
  overlay: '<path fill="#fff" fill-rule="evenodd" d="M16 16h112v112H16zM47 47h50v50H47z"/>',
};

/** One patch of a tile set, by the end of its URL, such as "shadow/NW". */
export function drawTile(address: string): string | undefined {
  const [, kind, suffix] =
    /\/decoeffects\/\w+\/(shadow|cutmask|overlay)\/([NSWEC]{1,2})$/.exec(address) ?? [];
  if (!kind) return undefined;
  const place = (first: string, last: string) =>
    suffix.includes(first) ? 0 : suffix.includes(last) ? 2 * PATCH : PATCH;
  const box = `${place("W", "E")} ${place("N", "S")} ${PATCH} ${PATCH}`;
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${PATCH}" height="${PATCH}" viewBox="${box}" preserveAspectRatio="none">${drawings[kind]}</svg>`;
}
