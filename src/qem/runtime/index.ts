export { AbstractRuntime } from "./abstract-runtime";
export { BrowserRuntime } from "./browser-runtime";
export { PublicClientInfo } from "./client-info";
export { type ContainerRuntime, NetworkConnectionClass } from "./container-runtime";
export { Runtime } from "./runtime";
