export * from "../resources";
export * from "../resources/loaders";
