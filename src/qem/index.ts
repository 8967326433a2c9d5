export * as cart from "./cart";
export * as checkout from "./checkout";
export * as client from "./client";
export * as core from "./core";
export {
  ajax,
  clientVersion,
  del,
  get,
  onClientDisabled,
  onClientNeedUpdate,
  post,
  put,
  requestCounter,
} from "./core/ajax";
export { postViaIFrame } from "./core/frame-post";
export { addToLibraries, loadLateScript, loadLibraries } from "./core/late-script";
export { log } from "./core/log";
export {
  baseUrl,
  deproxifyUrl,
  getAbsoluteUrl,
  getApiVersion,
  getBaseUrl,
  getDeviceId,
  getPlatformId,
  getSecureBaseUrl,
  getThumbnailSize,
  localBaseUrl,
  proxifyUrl,
  setBaseUrl,
  setLocalBaseUrl,
} from "./core/urls";
export * as error from "./error";
export * as io from "./io";
export { imageCache } from "./io/image-cache";
export * as notification from "./notification";
export * as popupwindow from "./popupwindow";
export * as portfolio from "./portfolio";
export * as priceportfolio from "./portfolio/priceportfolio";
export * as shopportfolio from "./portfolio/shopportfolio";
export * as presentation from "./presentation";
export * as progress from "./progress";
export * as project from "./project";
export * as resources from "./resources";
export * as runtime from "./runtime";
export * as shadowcart from "./shadowcart";
export * as update from "./update";
export * as user from "./user";
