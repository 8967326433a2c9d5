import { mkdir, writeFile } from "node:fs/promises";
import { loadSources } from "./loadSources.mjs";
import { root } from "./setup.mjs";

/** Draws the samples that the picture editor shows for its preset effects, with the filters themselves. */
const [WIDTH, HEIGHT] = [192, 144];

// All that the filters use of the toolkit, which does not run outside a browser.
globalThis.nuvel = {
  Object: class {},
  math: { clamp: (value, min, max) => Math.min(Math.max(value, min), max) },
};
const [{ Filters }, { codecs }] = await loadSources(
  "/src/qem/picedit/filters/filters.ts",
  "/server/pictures/codecs.ts",
);
const jpeg = await codecs["image/jpeg"]();

const mix = (from, to, share) =>
  from.map((value, index) => value + (to[index] - value) * nuvel.math.clamp(share, 0, 1));

/** Hills under a sun. Each shape comes with the distance of a point from its edge, in pixels. */
function colorAt(x, y) {
  const shapes = [
    [[255, 226, 140], 18 - Math.hypot(x - 142, y - 40)],
    [[196, 104, 78], y - 48 - Math.min(0.8 * Math.abs(x - 56), 20 + 0.6 * Math.abs(x - 132))],
    [[92, 150, 84], y - 104 - 9 * Math.sin(x / 30)],
    [[34, 92, 76], y - 126 + 7 * Math.sin(x / 38)],
  ];
  const sky = mix([84, 156, 214], [226, 232, 224], y / 100);
  return shapes.reduce((below, [color, distance]) => mix(below, color, distance), sky);
}

const folder = `${root}src/app/public/images/photoeditor/photoeffectpreview`;
await mkdir(folder, { recursive: true });
for (const [title, filters] of Object.entries(new Filters().defaultFilters)) {
  const image = { width: WIDTH, height: HEIGHT, data: new Uint8ClampedArray(WIDTH * HEIGHT * 4) };
  for (let pixel = 0; pixel < WIDTH * HEIGHT; pixel++) {
    image.data.set([...colorAt(pixel % WIDTH, Math.floor(pixel / WIDTH)), 255], pixel * 4);
  }
  for (const filter of filters) filter.execute(image);
  const name = title.replace(/\s/g, "").toLowerCase();
  await writeFile(`${folder}/${name}.jpg`, Buffer.from(await jpeg.encode(image)));
}
