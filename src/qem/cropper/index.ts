export { config } from "./config";
export { Cropper } from "./cropper";
export * as handles from "./handles";
export { HandleOperation } from "./handles";
