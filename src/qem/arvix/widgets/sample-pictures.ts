import type { Page } from "../../composition/page/page";

/** Sky, mountains and meadow. */
const palettes = [
  ["#bfe0e5", "#5f97a5", "#2f6d66"],
  ["#f6d6b6", "#d98d5f", "#8a4b45"],
  ["#dfe6c3", "#92b06a", "#4f7a4c"],
];

function createLandscape([sky, mountains, meadow]: readonly string[]): nuvel.io.Picture {
  // Large enough that no frame warns of its resolution.
  const size = new nuvel.Dimension(4800, 3600);
  const svg =
    '<svg xmlns="http://www.w3.org/2000/svg" width="1200" height="900" viewBox="0 0 120 90">' +
    `<path fill="${sky}" d="M0 0h120v90H0z"/><circle cx="84" cy="22" r="9" fill="#fff" opacity=".8"/>` +
    `<path fill="${mountains}" d="M0 62l28-28 20 22 26-28 46 38v24H0z"/>` +
    `<path fill="${meadow}" d="M0 74q30-12 62 0t58-4v20H0z"/></svg>`;
  const url = `data:image/svg+xml,${encodeURIComponent(svg)}`;
  return new nuvel.io.URLPicture(url, size, "image/svg+xml");
}

/** Puts drawn landscapes into the frames: empty ones tell little of a theme. */
export function fillWithSamples(pages: readonly Page[]): void {
  const frames = pages.flatMap((page) => page.getPictureElements());
  frames.forEach((frame, i) => {
    frame.setPicture(createLandscape(palettes[i % palettes.length]));
  });
}
