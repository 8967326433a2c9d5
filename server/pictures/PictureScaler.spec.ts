import { afterEach, expect, it, vi } from "vitest";
import { photo } from "../testing/photo";
import { PictureScaler } from "./PictureScaler";

afterEach(() => vi.useRealTimers());

/** In place of the decoder: comes to no end with a picture whose width has its lowest bit set. */
const script = `import { parentPort, workerData } from "node:worker_threads";
while (workerData.file[19] & 1);
parentPort.postMessage(new Uint8Array([1, 2, 3]));`;

const createScaler = () =>
  new PictureScaler(new URL(`data:text/javascript,${encodeURIComponent(script)}`));

/** As far as the header goes. */
function png(side: number): Buffer {
  const file = Buffer.alloc(45);
  file.write("\x89PNG", "latin1");
  file.writeUInt32BE(13, 8);
  file.writeUInt32BE(side, 16);
  file.writeUInt32BE(side, 20);
  file.write("IDAT", 37);
  return file;
}

function progressiveJpeg(scans: number): Buffer {
  const file = Buffer.from(photo);
  file[file.indexOf(Buffer.from([0xff, 0xc0])) + 1] = 0xc2;
  return Buffer.concat([file, Buffer.alloc(scans * 2, "ffda", "hex")]);
}

const box = { width: 10, height: 10 };

it.each([
  ["of 219 megapixels", png(14_801)],
  ["of hundreds of scans", progressiveJpeg(200)],
])("leaves a picture %s as it is", async (_, file) => {
  const scaled = await createScaler().fit(file, box, []);
  expect(scaled).toHaveLength(file.length);
});

it("holds up nobody with pictures that come to no end, and tries each once", async () => {
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  const scaler = createScaler();
  const endless = png(6001);
  const attempts = Promise.all([1, 2, 3, 4, 5].map(() => scaler.fit(endless, box, [])));
  expect(await scaler.fit(png(100), box, [])).toEqual(Buffer.from([1, 2, 3]));
  await vi.advanceTimersByTimeAsync(60_000);
  expect(await attempts).toEqual(Array(5).fill(endless));
});
