import { afterEach, expect, it, vi } from "vitest";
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

const box = { width: 10, height: 10 };

it("leaves a picture of 219 megapixels as it is", async () => {
  const file = png(14_801);
  expect(await createScaler().fit(file, box, [])).toHaveLength(file.length);
});

it("holds up nobody with a picture that comes to no end", async () => {
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  const scaler = createScaler();
  const endless = png(6001);
  const attempt = scaler.fit(endless, box, []);
  expect(await scaler.fit(png(100), box, [])).toEqual(Buffer.from([1, 2, 3]));
  await vi.advanceTimersByTimeAsync(60_000);
  expect(await attempt).toEqual(endless);
});
