import { encodeScene, type Quad, surface, type Vertex } from "./gltf";

const RADIUS = 41;
const WALL = 4;
const TOP = 49;
/** With its bleed, which a mug does not lose. */
const PRINT = { width: 204, height: 94 };
const SEGMENTS = 64;
const TURN = 2 * Math.PI;

/** A point of the mug's outline, and the angle of its normal: 0 is outwards, a quarter turn up. */
type Profile = (v: number) => readonly [radius: number, y: number, slope: number];

/** Turns an outline about the mug's axis. Angles count from the front, towards the right. */
function lathe(rows: number, profile: Profile, from = 0, to = TURN): Quad[] {
  return surface(SEGMENTS, rows, (u, v): Vertex => {
    const [radius, y, slope] = profile(v);
    const angle = from + u * (to - from);
    const [x, z] = [Math.sin(angle), -Math.cos(angle)];
    return {
      position: [radius * x, y, radius * z],
      normal: [Math.cos(slope) * x, Math.sin(slope), Math.cos(slope) * z],
      uv: [u, v],
    };
  });
}

/** Half a ring, on the side that the print leaves free. */
function handle(): Quad[] {
  return surface(24, 12, (u, v) => {
    const along = (u - 0.5) * Math.PI;
    const [out, x] = [Math.cos(v * TURN), Math.sin(v * TURN)];
    const reach = 29 + 4.5 * out;
    return {
      position: [7 * x, reach * Math.sin(along), RADIUS - 2 + reach * Math.cos(along)],
      normal: [x, out * Math.sin(along), out * Math.cos(along)],
    };
  });
}

/** A mug whose print runs around it, from one side of the handle to the other. */
export function mugScene(): Buffer {
  const half = PRINT.width / RADIUS / 2;
  const inner = RADIUS - WALL;
  const roughness = 0.2;
  const rim: Profile = (v) => [
    RADIUS - (WALL / 2) * (1 - Math.cos(v * Math.PI)),
    TOP + (WALL / 2) * Math.sin(v * Math.PI),
    v * Math.PI,
  ];
  return encodeScene([
    {
      name: "print",
      tag: "composition cameraAlpha=65 cameraBeta=-18 cameraRadius=210 cameraAutoRotation",
      quads: lathe(1, (v) => [RADIUS + 0.15, (0.5 - v) * PRINT.height, 0], -half, half),
      roughness,
      isPrinted: true,
    },
    {
      name: "glaze",
      quads: [
        ...lathe(1, (v) => [RADIUS, TOP * (1 - 2 * v), 0]),
        ...lathe(6, rim),
        ...lathe(1, (v) => [RADIUS * v, -TOP, -Math.PI / 2]),
      ],
      roughness,
    },
    {
      name: "inside",
      quads: [
        ...lathe(1, (v) => [inner, TOP * (1 - 2 * v), Math.PI]),
        ...lathe(1, (v) => [inner * v, WALL - TOP, Math.PI / 2]),
      ],
      roughness,
    },
    { name: "handle", quads: handle(), roughness },
  ]);
}
