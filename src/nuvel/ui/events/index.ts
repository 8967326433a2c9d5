export {
  ListItemTapEvent,
  PinchEvent,
  TapEvent,
  UiDragEvent as DragEvent,
} from "./gesture-events";
export {
  PointerCancelEvent,
  PointerDownEvent,
  PointerMoveEvent,
  PointerUpEvent,
  setDragContextFactory,
} from "./pointer-down-event";
export {
  PointerEnterEvent,
  PointerLeaveEvent,
  UiPointerEvent as PointerEvent,
} from "./pointer-event";
export { PointerContext } from "./pointers";
export { UiEvent as Event } from "./ui-event";
export { UiWheelEvent as WheelEvent } from "./wheel-event";
