/** A copy of an element at its present size, to be carried above the page. Hit tests go through it. */
export function cloneAndAppendToBody(element: HTMLElement): HTMLElement {
  const { width, height } = element.getBoundingClientRect();
  const clone = element.cloneNode(true) as HTMLElement;
  Object.assign(clone.style, {
    position: "fixed",
    boxSizing: "border-box",
    width: `${width}px`,
    maxWidth: `${width}px`,
    height: `${height}px`,
    maxHeight: `${height}px`,
    pointerEvents: "none",
  });
  clone.inert = true;
  // A copied canvas is blank.
  const originals = findCanvases(element);
  for (const [index, canvas] of findCanvases(clone).entries()) {
    if (canvas.width > 0 && canvas.height > 0)
      canvas.getContext("2d")?.drawImage(originals[index], 0, 0);
  }
  return document.body.appendChild(clone);
}

function findCanvases(element: HTMLElement): HTMLCanvasElement[] {
  return element instanceof HTMLCanvasElement ? [element] : [...element.querySelectorAll("canvas")];
}
