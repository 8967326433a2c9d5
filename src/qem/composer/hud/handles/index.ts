export { MoveHandle } from "./move-handle";
export { ResizeHandle } from "./resize-handle";
export { AntennaRotateHandle, RotateHandle } from "./rotate-handles";
