/** The border between two rectangles, as an outline with a hole. */
export const border = (width: number, height: number, from: number, to: number) =>
  `M${from} ${from}h${width - 2 * from}v${height - 2 * from}H${from}zM${to} ${to}v${height - 2 * to}h${width - 2 * to}V${to}z`;

const ring = (fill: string, from: number, to: number) =>
  `<path fill="${fill}" fill-rule="evenodd" d="${border(400, 400, from, to)}"/>`;

const HEART =
  "M300 540C90 390 40 280 62 196 90 90 232 74 300 190 368 74 510 90 538 196c22 84-28 194-238 344z";

/** Pictures of frames by file name. Masks are opaque where the customer's picture shows. */
export const framePictures: Readonly<
  Record<string, readonly [width: number, height: number, content: string]>
> = {
  "passe-partout.svg": [
    400,
    400,
    ring("#24302c", 0, 8) + ring("#fff", 8, 56) + ring("#d9d3c8", 53, 56),
  ],
  "bois.svg": [400, 400, ring("#a97b4f", 0, 44) + ring("#c39a6b", 6, 30) + ring("#8a6039", 36, 44)],
  "filet.svg": [400, 400, ring("#1f6f5c", 0, 6) + ring("#1f6f5c", 12, 15)],
  "coins.svg": [
    400,
    400,
    '<path fill="#24302c" d="M0 0h84L0 84zM400 0v84L316 0zM0 400v-84l84 84zM400 400h-84l84-84z"/>',
  ],
  "arrondi-masque.svg": [400, 400, '<rect width="400" height="400" rx="60"/>'],
  "instantane.svg": [
    600,
    720,
    '<path fill="#fff" fill-rule="evenodd" d="M0 0h600v720H0zM36 36v540h528V36z"/><path fill="none" stroke="#e3dfd7" stroke-width="2" d="M1 1h598v718H1zM36 36h528v540H36z"/>',
  ],
  "rond-masque.svg": [600, 600, '<circle cx="300" cy="300" r="298"/>'],
  "rond.svg": [
    600,
    600,
    '<circle cx="300" cy="300" r="288" fill="none" stroke="#fff" stroke-width="22"/>',
  ],
  "ovale-paysage-masque.svg": [600, 450, '<ellipse cx="300" cy="225" rx="298" ry="223"/>'],
  "ovale-portrait-masque.svg": [450, 600, '<ellipse cx="225" cy="300" rx="223" ry="298"/>'],
  "coeur-masque.svg": [600, 600, `<path d="${HEART}"/>`],
};
