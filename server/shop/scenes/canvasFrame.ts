import { encodeScene, type Quad, type Vertex } from "./gltf";

/** The print that the frame is modelled for; the preview stretches it to others. */
const WIDTH = 300;
const HEIGHT = 200;
/** How far the moulding reaches beyond the print. */
const OVERHANG = 15;

/** The cut through the moulding: how far outside the print's edge, and how far behind its front. */
const PROFILE = [
  [-5, 0],
  [-5, -3],
  [-1, -8],
  [OVERHANG - 2, -8],
  [OVERHANG, -6],
  [OVERHANG, 40],
  [0.5, 40],
  [0.5, 0],
] as const;

/** Which way each bar lies from the centre. */
const BARS = [
  [1, 0],
  [-1, 0],
  [0, 1],
  [0, -1],
] as const;

/** An oak frame of four mitred bars. */
export function canvasFrameScene(): Buffer {
  const quads = BARS.flatMap(([dx, dy]) =>
    PROFILE.slice(1).map((to, index): Quad => {
      const from = PROFILE[index]!;
      const length = Math.hypot(to[0] - from[0], to[1] - from[1]);
      const outwards = (to[1] - from[1]) / length;
      const corner = ([offset, z]: readonly [number, number], end: number): Vertex => ({
        position: [(dx || end) * (WIDTH / 2 + offset), (dy || end) * (HEIGHT / 2 + offset), z],
        normal: [dx * outwards, dy * outwards, (from[0] - to[0]) / length],
      });
      return [corner(from, -1), corner(from, 1), corner(to, 1), corner(to, -1)];
    }),
  );
  const tag = `resize printWidth=${WIDTH} printHeight=${HEIGHT}`;
  return encodeScene([{ name: "frame", tag, quads, color: [0.55, 0.36, 0.17], roughness: 0.6 }]);
}
