export { type ContainerRuntime, NetworkConnectionClass } from "../core/container-runtime";
export { Runtime } from "../core/runtime";
export { AbstractRuntime } from "./abstract-runtime";
export { BrowserRuntime, documentReady } from "./browser-runtime";
export { PublicClientInfo } from "./client-info";
export type { LocalFont } from "./local-fonts";
