import { preventSelection } from "../pointer/presses";

/** Keeps the browser from scrolling, selecting or starting a drag of its own, which would cancel the pointer. */
export function prepareForDragging(element: HTMLElement): void {
  element.style.touchAction = "none";
  element.style.setProperty("-webkit-touch-callout", "none");
  preventSelection(element);
  element.addEventListener("dragstart", (event) => event.preventDefault());
}
