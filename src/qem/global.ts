import { toNamespace } from "@/nuvel/global";
import { requestCounter, setRequestCounter } from "./core/ajax";
import { baseUrl, localBaseUrl, setBaseUrl, setLocalBaseUrl } from "./core/urls";
import * as qem from "./index";

const namespace = toNamespace(qem);

/** The members that the application may assign; modules themselves can't be written to from outside. */
Object.defineProperties(namespace, {
  baseUrl: { enumerable: true, get: () => baseUrl, set: setBaseUrl },
  localBaseUrl: { enumerable: true, get: () => localBaseUrl, set: setLocalBaseUrl },
  requestCounter: { enumerable: true, get: () => requestCounter, set: setRequestCounter },
});

Object.assign(globalThis, { qem: namespace });
