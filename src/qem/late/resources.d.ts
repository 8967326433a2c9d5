export * from "../resources";
export * from "./image-loaders";
