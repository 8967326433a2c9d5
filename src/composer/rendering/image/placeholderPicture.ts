/*
 * Turns a grey landscape icon, drawn as SVG text, into a URL and wraps that in a picture, which is
 * built on the first call and kept in a module variable.
 */
import { RemotePicture } from "@/picture/RemotePicture";
import { Thumbnails } from "@/picture/Thumbnails";
import { createSVG } from "./createSVG";

const WIDTH = 500;
const HEIGHT = 350;

const GRAPHIC = `<svg xmlns="http://www.w3.org/2000/svg" width="${WIDTH}" height="${HEIGHT}" viewBox="0 0 ${WIDTH} ${HEIGHT}">
<linearGradient id="ground" x2="0" y2="1"><stop stop-color="#e0e0e0"/><stop offset="1" stop-color="#b3b3b3"/></linearGradient>
<rect width="${WIDTH}" height="${HEIGHT}" fill="url(#ground)"/>
<g fill="none" stroke="#686868" stroke-width="9" stroke-linecap="round">
<rect x="162" y="110" width="179" height="131" rx="10"/>
<path d="M177 217L230 165L292 225M276 206L295 189L324 217"/>
<circle cx="271" cy="139" r="13"/>
</g></svg>`;

/**
 * Unset until the first call, so importing the module builds nothing. It is not cleared
 * afterwards, so the URL has to stay usable as long as the module lives.
 */
let placeholder: RemotePicture | undefined;

/** The grey picture that fills the slots of layout previews. All callers share one. */
export function createImagePlaceholderPicture(): RemotePicture {
  if (placeholder === undefined) {
    // The one URL serves both as the full image and as the thumbnail.
    const url = createSVG(GRAPHIC);
    placeholder = new RemotePicture(
      "image-placeholder",
      "Image Placeholder",
      url,
      WIDTH,
      HEIGHT,
      0,
      new Date(),
      "image/svg+xml",
      new Thumbnails([{ size: WIDTH, url }]),
    );
  }
  return placeholder;
}
