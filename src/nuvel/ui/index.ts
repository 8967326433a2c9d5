export {
  Component,
  createDOMListenerList,
  get,
  IllegalDataArgumentError,
} from "./component";
export { FileDragContext, NuvelDragContext } from "./drag";
export { registerElementClass } from "./element-classes";
export * as events from "./events";
export { Action } from "./form/action";
export { Button } from "./form/button";
export { FormComponent } from "./form/form-component";
export { TextField } from "./form/text-field";
export { ToggleButton } from "./form/toggle-button";
export * as gestures from "./gestures";
export { List } from "./list";
export { ListItem } from "./list-item";
export {
  UiDocument as Document,
  UiWindow as Window,
  uiDocument as document,
  uiWindow as window,
} from "./page";
export { RubberBand } from "./rubber-band";
export { SelectionMode } from "./selection-mode";
export { SizeMonitor, sizeMonitor } from "./size-monitor";
export { TransferMode } from "./transfer-mode";
