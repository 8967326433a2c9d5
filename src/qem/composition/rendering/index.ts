export { Renderer } from "./renderer";
export { rendererConfig } from "./renderer-config";
