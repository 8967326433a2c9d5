export { AbstractPopupWindow } from "./abstract-popup-window";
export { DefaultPopupWindow } from "./default-popup-window";
