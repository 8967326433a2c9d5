export { NetworkConnectionClass } from "./container-runtime";
export { Runtime } from "./runtime";
