export {
  Component,
  createDOMListenerList,
  get,
  IllegalDataArgumentError,
} from "./component";
export { registerElementClass } from "./element-classes";
export * as events from "./events";
export * as gestures from "./gestures";
export {
  UiDocument as Document,
  UiWindow as Window,
  uiDocument as document,
  uiWindow as window,
} from "./page";
export { SizeMonitor, sizeMonitor } from "./size-monitor";
