import "@/nuvel/start";
import { publish } from "@/nuvel/publish";
import { Cart } from "./cart/cart";
import { setNewerModelLoader } from "./cart/items/design-models";
import * as core from "./core";
import {
  get,
  onClientDisabled,
  onClientNeedUpdate,
  post,
  requestCounter,
  setRequestCounter,
} from "./core/ajax";
import { setFontLoader } from "./core/composition-model";
import { addToLibraries, loadLateScript, loadLibraries } from "./core/late-script";
import {
  baseUrl,
  getAbsoluteUrl,
  getBaseUrl,
  getPlatformId,
  getSecureBaseUrl,
  localBaseUrl,
  setBaseUrl,
  setLocalBaseUrl,
} from "./core/urls";
import { errorService } from "./error";
import { imageCache } from "./io/image-cache";
import * as portfolio from "./portfolio";
import * as priceportfolio from "./portfolio/priceportfolio";
import * as shopportfolio from "./portfolio/shopportfolio";
import * as presentation from "./presentation";
import { workflowRetriever } from "./resources/model/workflows";
import { NetworkConnectionClass, Runtime } from "./runtime";
import * as user from "./user";

// What the first screen needs of the platform client: the session, the catalogue, an empty cart and the browser. The
// rest comes right behind that screen, and all other screens find it.

/** The members that the application may assign; modules themselves can't be written to from outside. */
Object.defineProperties(publish("qem", {}), {
  baseUrl: { enumerable: true, get: () => baseUrl, set: setBaseUrl },
  localBaseUrl: { enumerable: true, get: () => localBaseUrl, set: setLocalBaseUrl },
  requestCounter: { enumerable: true, get: () => requestCounter, set: setRequestCounter },
});
publish("qem", {
  addToLibraries,
  core,
  get,
  getAbsoluteUrl,
  getBaseUrl,
  getPlatformId,
  getSecureBaseUrl,
  imageCache,
  loadLateScript,
  loadLibraries,
  onClientDisabled,
  onClientNeedUpdate,
  post,
  presentation,
  priceportfolio,
  setBaseUrl,
  setLocalBaseUrl,
  shopportfolio,
  user,
} satisfies Partial<typeof qem>);
publish("qem.portfolio", portfolio);
publish("qem.cart", {
  Cart,
  setFontLoader,
  setNewerModelLoader,
} satisfies Partial<typeof qem.cart>);
publish("qem.error", { errorService } satisfies Partial<typeof qem.error>);
publish("qem.resources", { workflowRetriever } satisfies Partial<typeof qem.resources>);
publish("qem.runtime", {
  NetworkConnectionClass,
  Runtime,
} satisfies Partial<typeof qem.runtime>);
