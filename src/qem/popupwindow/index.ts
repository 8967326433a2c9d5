export { AbstractPopupWindow } from "./abstract-popup-window";
export { getWindowArea } from "./bounds";
export { DefaultPopupWindow } from "./default-popup-window";
export type { PopupTriggers } from "./popup-window";
export { getMatchPattern, getSuccessPattern } from "./triggers";
