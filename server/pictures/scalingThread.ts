import { parentPort, workerData } from "node:worker_threads";
import { codecs, type Pixels } from "./codecs";
import { colourFilters } from "./colourFilters";
import type { ScalingTask } from "./PictureScaler";
import { shrink } from "./shrink";

const { file, mimeType, size, filters } = workerData as ScalingTask;

const codec = await codecs[mimeType]();
const side = Math.max(size.width, size.height);
const picture = await codec.decode(new Uint8Array(file).buffer, side).catch(() => null);
parentPort?.postMessage(picture && (await scale(picture)));

async function scale(picture: Pixels): Promise<Uint8Array> {
  const pixels = shrink(picture, size.width, size.height);
  for (const name of filters) colourFilters.get(name)?.(pixels.data);
  return new Uint8Array(await codec.encode(pixels));
}
