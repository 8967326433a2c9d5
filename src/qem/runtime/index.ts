export { AbstractRuntime } from "./abstract-runtime";
export { BrowserRuntime, documentReady } from "./browser-runtime";
export { PublicClientInfo } from "./client-info";
export { type ContainerRuntime, NetworkConnectionClass } from "./container-runtime";
export type { LocalFont } from "./local-fonts";
export { Runtime } from "./runtime";
