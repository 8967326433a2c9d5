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
export * as runtime from "./runtime";
