/** The outlines of the default icons. Parts that run against the clock are holes. */

function disc(x: number, y: number, radius: number, isHole = false): string {
  // The last flag is the sweep: 1 runs clockwise on screen, 0 against the clock. Two half circles
  // are needed because SVG omits an arc that ends where it starts; a disc at (298, 86) of radius
  // 22 goes from x = 276 to 320 and back.
  const arc = `A${radius} ${radius} 0 0 ${isHole ? 0 : 1}`;
  return `M${x - radius} ${y}${arc} ${x + radius} ${y}${arc} ${x - radius} ${y}Z`;
}

function rays(x: number, y: number, from: number, to: number, halfWidth: number): string {
  // Corners of the ray that points right, as distances along and across it, in clockwise order so
  // that the rays are filled.
  const corners = [
    [from, -halfWidth],
    [to, -halfWidth],
    [to, halfWidth],
    [from, halfWidth],
  ];
  // Eight rays, 45 degrees apart. With (298, 86, 31, 48, 3.5) the first has the corners (329,
  // 82.5), (346, 82.5), (346, 89.5) and (329, 89.5).
  return Array.from({ length: 8 }, (_, index) => {
    const cos = Math.cos((index * Math.PI) / 4);
    const sin = Math.sin((index * Math.PI) / 4);
    const points = corners.map(([u, v]) =>
      [x + u * cos - v * sin, y + u * sin + v * cos].map((value) => value.toFixed(1)).join(" "),
    );
    return `M${points.join("L")}Z`;
  }).join("");
}

export const BROKEN_PICTURE =
  "M5 3H19A2 2 0 0 1 21 5V9L17.5 12.5L14 9L10 13L6.5 9.5L3 13V5A2 2 0 0 1 5 3Z" +
  "M3 16L6.5 12.5L10 16L14 12L17.5 15.5L21 12V19A2 2 0 0 1 19 21H5A2 2 0 0 1 3 19Z";

/**
 * The inner rectangle starts downwards, so against the clock, and leaves a border 14 wide. The
 * rays begin at 31, which keeps a gap of 9 around the disc of radius 22.
 */
export const LANDSCAPE_PICTURE = [
  "M0 0H397V266H0ZM14 14V252H383V14Z",
  "M34 232C80 130 130 96 176 140C214 176 236 190 274 178C310 167 340 190 363 232Z",
  disc(298, 86, 22),
  rays(298, 86, 31, 48, 3.5),
].join("");

/** 400 units high and centred on (200, 200): the settings describe its button in those terms. */
export const PICTURE_WITH_PLUS = [
  "M43 0H293A40 40 0 0 1 333 40V230.8A94 94 0 0 0 227.2 330H43A40 40 0 0 1 3 290V40A40 40 0 0 1 43 0Z",
  "M43 280H210Q218 248 246 228L204 168L166 220L116 146Z",
  disc(246, 86, 34, true),
  disc(321, 324, 76),
  "M311 280V314H277V334H311V368H331V334H365V314H331V280Z",
].join("");

export const SERIF_T =
  "M0 0H90V26H86Q83 8 68 8H54V86Q54 95 68 95V100H22V95Q36 95 36 86V8H22Q7 8 4 26H0Z";

export const CIRCULAR_ARROW =
  "M20.7 15.1A9.3 9.3 0 1 1 18.4 5.3L21 2.7V10H13.7L16.6 7.1A6.7 6.7 0 1 0 18.3 14.2Z";

export const FOUR_ARROWS =
  "M12 0L16.5 5H13.2V10.8H19V7.5L24 12L19 16.5V13.2H13.2V19H16.5L12 24L7.5 19H10.8V13.2H5V16.5" +
  "L0 12L5 7.5V10.8H10.8V5H7.5Z";

export const PENCIL = "M0 20L1.2 14.6L12.2 3.6L16.4 7.8L5.4 18.8ZM13.4 2.4L15.8 0L20 4.2L17.6 6.6Z";

/**
 * The bar runs down its left side first and the disc is asked for as a hole, so both are cut out
 * of the triangle.
 */
export const WARNING_TRIANGLE = [
  "M14.3 1A2 2 0 0 1 17.7 1L31.7 25.5A2 2 0 0 1 30 28.5H2A2 2 0 0 1 0.3 25.5Z",
  "M14.5 9L15.1 19H16.9L17.5 9Z",
  disc(16, 23.2, 1.5, true),
].join("");
