function handleTouchEnd(event: TouchEvent): void {
  if (event.cancelable) event.preventDefault();
}

/** Keeps a touch from becoming a click, which would land on whatever the tap has brought up. */
export function preventTouchClick(element: HTMLElement): void {
  element.addEventListener("touchend", handleTouchEnd);
}

export function allowTouchClick(element: HTMLElement): void {
  element.removeEventListener("touchend", handleTouchEnd);
}
