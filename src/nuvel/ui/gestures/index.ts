export { detectDoubleTap, detectDrag, detectHold, detectTap } from "./detect";
export { PinchContext, PinchGesture } from "./pinch-gesture";
export { ScrollGesture } from "./scroll-gesture";
