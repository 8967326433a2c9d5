import { createRemoteFunctions } from "@/zirca/worker/remoteFunctions";
import { workerFunctions } from "./workerFunctions";

const OFFSCREEN_CANVAS = ["offscreen-canvas"];

/** The imaging functions: they run in the imaging worker while one is connected, else right here. */
export const remote = createRemoteFunctions(workerFunctions, {
  ping: [],
  decodeImage: OFFSCREEN_CANVAS,
  encodeImage: OFFSCREEN_CANVAS,
  orientImage: [],
  resizeImage: OFFSCREEN_CANVAS,
  optimizeJPEG: OFFSCREEN_CANVAS,
});
