/** In millimetres as the preview sees them: x to the right, y upwards, z away from the viewer. */
export type Vector = readonly [x: number, y: number, z: number];

export interface Vertex {
  readonly position: Vector;
  readonly normal: Vector;
  /** From the top left corner of the texture. */
  readonly uv?: readonly [u: number, v: number];
}

/** Its corners run around it, either way. */
export type Quad = readonly [Vertex, Vertex, Vertex, Vertex];

export interface Part {
  /** Also that of its material. */
  readonly name: string;
  /** What the preview does with the part, such as "composition" or "resize". */
  readonly tag?: string;
  readonly quads: readonly Quad[];
  readonly color?: Vector;
  readonly roughness: number;
  /** Only a material with a texture takes the print. */
  readonly isPrinted?: boolean;
}

const WHITE_PIXEL =
  "iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAAC0lEQVR4nGP4DwQACfsD/fteaysAAAAASUVORK5CYII=";
const FLOAT = 5126;
const UNSIGNED_SHORT = 5123;
const CLAMP_TO_EDGE = 33071;

/** Loading a glTF file turns its x axis round. */
const toFile = ([x, y, z]: Vector) => [-x, y, z];

/** The quads of a surface that is given by a function of two fractions. */
export function surface(
  columns: number,
  rows: number,
  at: (u: number, v: number) => Vertex,
): Quad[] {
  return Array.from({ length: columns * rows }, (_, index) => {
    const corner = (right: number, down: number) =>
      at(((index % columns) + right) / columns, (Math.floor(index / columns) + down) / rows);
    return [corner(0, 0), corner(1, 0), corner(1, 1), corner(0, 1)];
  });
}

/** A binary glTF file with one node, mesh and material for each part. */
export function encodeScene(parts: readonly Part[]): Buffer {
  const blocks: Buffer[] = [];
  const accessors: object[] = [];
  const addBlock = (bytes: Buffer) => blocks.push(bytes) - 1;
  const addAccessor = (values: Float32Array | Uint16Array, size: number, more = {}) =>
    accessors.push({
      bufferView: addBlock(Buffer.from(values.buffer)),
      componentType: values instanceof Float32Array ? FLOAT : UNSIGNED_SHORT,
      type: size === 1 ? "SCALAR" : `VEC${size}`,
      count: values.length / size,
      ...more,
    }) - 1;

  const meshes = parts.map(({ quads }, material) => {
    const vertices = quads.flat();
    const points = vertices.map(({ position }) => toFile(position).map(Math.fround));
    const extreme = (pick: (...values: number[]) => number) =>
      [0, 1, 2].map((axis) => pick(...points.map((point) => point[axis]!)));
    const bounds = { min: extreme(Math.min), max: extreme(Math.max) };
    const attributes = {
      POSITION: addAccessor(new Float32Array(points.flat()), 3, bounds),
      NORMAL: addAccessor(new Float32Array(vertices.flatMap(({ normal }) => toFile(normal))), 3),
      TEXCOORD_0: addAccessor(new Float32Array(vertices.flatMap(({ uv }) => uv ?? [0, 0])), 2),
    };
    const indices = addAccessor(new Uint16Array(quads.flatMap(triangulate)), 1);
    return { primitives: [{ attributes, indices, material }] };
  });
  const image = addBlock(Buffer.from(WHITE_PIXEL, "base64"));

  let byteLength = 0;
  const bufferViews = blocks.map((block) => {
    const view = { buffer: 0, byteOffset: byteLength, byteLength: block.length };
    byteLength += pad(block).length;
    return view;
  });
  const json = {
    asset: { version: "2.0" },
    scene: 0,
    scenes: [{ nodes: parts.map((_, index) => index) }],
    nodes: parts.map(({ name, tag }, mesh) => ({ name, mesh, extras: { tag } })),
    meshes,
    materials: parts.map(({ name, color = [1, 1, 1], roughness, isPrinted }) => ({
      name,
      pbrMetallicRoughness: {
        baseColorFactor: [...color, 1],
        baseColorTexture: isPrinted ? { index: 0 } : undefined,
        metallicFactor: 0,
        roughnessFactor: roughness,
      },
    })),
    textures: [{ source: 0, sampler: 0 }],
    samplers: [{ wrapS: CLAMP_TO_EDGE, wrapT: CLAMP_TO_EDGE }],
    images: [{ bufferView: image, mimeType: "image/png" }],
    accessors,
    bufferViews,
    buffers: [{ byteLength }],
  };

  const content = Buffer.concat([
    chunk("JSON", pad(Buffer.from(JSON.stringify(json)), " ")),
    chunk("BIN\0", Buffer.concat(blocks.map((block) => pad(block)))),
  ]);
  return Buffer.concat([Buffer.from("glTF"), uint32(2), uint32(12 + content.length), content]);
}

/** Two triangles whose fronts face the way of the quad's normals. */
function triangulate(quad: Quad, index: number): number[] {
  const [a, b, c, d] = quad.map(({ position }) => toFile(position));
  const normal = toFile(quad[0].normal);
  const first = (axis: number) => c![axis % 3]! - a![axis % 3]!;
  const second = (axis: number) => d![axis % 3]! - b![axis % 3]!;
  const facing = normal.reduce(
    (sum, value, i) => sum + value * (first(i + 1) * second(i + 2) - first(i + 2) * second(i + 1)),
    0,
  );
  return (facing > 0 ? [0, 1, 2, 0, 2, 3] : [0, 2, 1, 0, 3, 2]).map((corner) => 4 * index + corner);
}

function pad(bytes: Buffer, filler = "\0"): Buffer {
  return Buffer.concat([bytes, Buffer.alloc((4 - (bytes.length % 4)) % 4, filler)]);
}

function uint32(value: number): Buffer {
  const bytes = Buffer.alloc(4);
  bytes.writeUInt32LE(value);
  return bytes;
}

function chunk(type: string, data: Buffer): Buffer {
  return Buffer.concat([uint32(data.length), Buffer.from(type), data]);
}
