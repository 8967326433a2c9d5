/** Long enough to be read out. */
const STAY = 5000;

let region: HTMLElement | undefined;
let timer: number | undefined;

/**
 * The application's one region for what screen readers say, and no text shows. They read only what comes into a region
 * that they know, so whoever has something to say opens it before.
 */
export function openLiveRegion(): HTMLElement {
  if (region?.isConnected) return region;
  region = document.createElement("p");
  region.className = "unseen";
  region.setAttribute("role", "status");
  // Below the page it would make the window scroll.
  document.body.prepend(region);
  return region;
}

/** The text goes again, so that the next one may be the same, and nobody comes upon it later. */
export function say(text: string): void {
  const words = document.createElement("span");
  words.textContent = text;
  openLiveRegion().replaceChildren(words);
  clearTimeout(timer);
  timer = window.setTimeout(() => words.remove(), STAY);
}
