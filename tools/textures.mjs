import { mkdir, writeFile } from "node:fs/promises";
import { loadSources } from "./loadSources.mjs";
import { root } from "./setup.mjs";

/** Draws the materials of covers and wall pictures, and the light of the 3D previews. */
const [{ codecs }] = await loadSources("/server/pictures/codecs.ts");
const jpeg = await codecs["image/jpeg"]();
const png = await codecs["image/png"]();
const folder = `${root}src/app/public/images`;

/** From -1 to 1, and the same for the same arguments. */
function hash(x, y) {
  let bits = Math.imul(x, 374761393) + Math.imul(y, 668265263);
  bits = Math.imul(bits ^ (bits >>> 13), 1274126177);
  return ((bits ^ (bits >>> 16)) >>> 0) / 2 ** 31 - 1;
}

/** Smooth noise with this many cells across and down. It repeats without a seam. */
function noise(u, v, columns, rows = columns) {
  const [x, y] = [Math.floor(u * columns), Math.floor(v * rows)];
  const mix = (a, b, t) => a + (b - a) * t * t * (3 - 2 * t);
  const along = (row) =>
    mix(hash(x % columns, row % rows), hash((x + 1) % columns, row % rows), u * columns - x);
  return mix(along(y), along(y + 1), v * rows - y);
}

/** Threads that run over and under each other, some thicker than others. */
function weave(u, v, threads) {
  const crossing = Math.sin(Math.PI * u * threads) * Math.sin(Math.PI * v * threads);
  return 0.5 * crossing + 0.4 * noise(u, v, threads, 6) + 0.4 * noise(u, v, 5, threads);
}

/** `shade` gives the grey level at fractions of the width and height. */
async function draw(name, size, shade) {
  const data = new Uint8ClampedArray(4 * size * size).fill(255);
  for (let i = 0; i < size * size; i++) {
    data.fill(shade((i % size) / size, Math.floor(i / size) / size), 4 * i, 4 * i + 3);
  }
  const codec = name.endsWith(".png") ? png : jpeg;
  const file = await codec.encode({ width: size, height: size, data });
  await writeFile(`${folder}/${name}`, Buffer.from(file));
}

/** Light that falls on a wall from above, large enough for a large screen: between two pixels no step shows. */
async function wall(width = 960, height = 640) {
  const [light, shade] = [
    [241, 238, 231],
    [222, 217, 206],
  ];
  const data = new Uint8ClampedArray(4 * width * height).fill(255);
  for (let i = 0; i < width * height; i++) {
    const [u, v] = [(i % width) / width - 0.5, Math.floor(i / width) / height - 0.3];
    const distance = Math.min(1, Math.hypot(u, v));
    data.set(
      light.map((value, channel) => value + (shade[channel] - value) * distance),
      4 * i,
    );
  }
  return Buffer.from(await png.encode({ width, height, data }));
}

/** The cut edge of a plate: its layers run down the left half, and across the right one. */
const plateEdge = (skin, core) => (u, v) =>
  Math.abs((u < 0.5 ? 2 * u : v) - 0.5) > 0.36 ? skin : core + 4 * noise(u, v, 32);

/**
 * A bright room with two windows, as a panorama of red, green, blue and exponent. The previews dim
 * it to 7 %, so that white paper needs about 14 from all sides.
 */
function room(width = 256, height = 128) {
  const panes = [
    [0.1, 0.36, 42],
    [0.62, 0.36, 30],
  ];
  const rows = Array.from({ length: height }, (_, y) => {
    const row = Buffer.alloc(4 * width);
    for (let x = 0; x < width; x++) {
      const [u, v] = [x / width, y / height];
      const daylight = panes.reduce((sum, [paneU, paneV, strength]) => {
        const distance = Math.max(Math.abs(u - paneU) / 0.055, Math.abs(v - paneV) / 0.11);
        return sum + strength * Math.min(1, Math.max(0, 4 * (1.1 - distance)));
      }, 0);
      const level = 10.5 + 4.5 * Math.cos(Math.PI * v) + daylight;
      const exponent = Math.floor(Math.log2(level)) + 1;
      for (let channel = 0; channel < 3; channel++) {
        row[channel * width + x] = level * 2 ** (8 - exponent);
      }
      row[3 * width + x] = 128 + exponent;
    }
    return [2, 2, width >> 8, width & 255, ...encodeRuns(row, width)];
  });
  const header = `#?RADIANCE\nFORMAT=32-bit_rle_rgbe\n\n-Y ${height} +X ${width}\n`;
  return Buffer.concat([Buffer.from(header), Buffer.from(rows.flat())]);
}

/** No run reaches from one channel into the next. */
function* encodeRuns(row, width) {
  for (let start = 0, end = 1; start < row.length; start = end++) {
    while (end % width !== 0 && end - start < 127 && row[end] === row[start]) end++;
    yield* [128 + end - start, row[start]];
  }
}

await mkdir(`${folder}/coverTypes`, { recursive: true });
await writeFile(`${folder}/kitchen.hdr`, room());
await writeFile(`${folder}/zodurazer/bgpattern.png`, await wall());
await draw("canvas-ambient.jpeg", 1024, (u, v) => 244 + 10 * weave(u, v, 256));
await draw("canvas-alu.jpeg", 1024, (u, v) => 170 + 45 * noise(u, v, 4, 512));
await draw("noise.png", 128, (u, v) => 208 + 32 * Math.round(hash(u * 128, v * 128)));
await draw("canvas-side-alu.png", 64, plateEdge(205, 35));
await draw("canvas-side-forex.png", 64, plateEdge(248, 238));
// Around middle grey, since a cover's colour is laid over these.
await draw("coverTypes/linen.jpeg", 512, (u, v) => 128 + 34 * weave(u, v, 96));
await draw(
  "coverTypes/felt.jpeg",
  512,
  (u, v) => 128 + 16 * noise(u, v, 256) + 6 * noise(u, v, 48),
);
await draw("coverTypes/leather.jpeg", 512, (u, v) => {
  const grain = Math.min(Math.abs(noise(u, v, 40)), Math.abs(noise(v, u, 53)), 0.2);
  return 108 + 130 * grain + 5 * noise(u, v, 8);
});
