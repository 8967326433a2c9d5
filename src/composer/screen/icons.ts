/*
 * Draws the editor's icons as SVG markup, with one shared root that sets the stroke and leaves
 * shapes unfilled.
 */
import { createSVG } from "../rendering/image/createSVG";

// The URLs of the editor's own pictures, each 70 by 70.

const FRAME = '<rect x="10" y="17" width="50" height="36"/>';

/**
 * The stroke is pasted into the attribute as it is, so it must be a valid SVG colour such as
 * "black".
 */
function draw(stroke: string, content: string): string {
  return createSVG(
    `<svg xmlns="http://www.w3.org/2000/svg" width="70" height="70" viewBox="0 0 70 70" fill="none" stroke="${stroke}" stroke-width="3">${content}</svg>`,
  );
}

export function collapsed(stroke = "black"): string {
  return draw(stroke, `${FRAME}<path d="M50 17v36"/>`);
}

export function edit(stroke = "black"): string {
  return draw(stroke, `${FRAME}<path d="M20 17v36"/>`);
}

export function expanded(stroke = "black"): string {
  return draw(stroke, '<path d="M17 12h36v46H17zM8 21h54v28H8z"/>');
}

export function preview(stroke = "black"): string {
  return draw(stroke, FRAME);
}

/**
 * The text reverses what it inherits from the root: it is filled and has no stroke, which would
 * thicken the letters.
 */
export function preview3D(stroke = "black"): string {
  const font = 'font-family="sans-serif" font-size="24" font-weight="bold" text-anchor="middle"';
  return draw(
    stroke,
    `${FRAME}<text x="35" y="44" ${font} fill="${stroke}" stroke="none">3D</text>`,
  );
}

/**
 * A quarter arc turns about the centre over a white ring. Radius 33.5 plus half the stroke of 3
 * makes 35, which just fits the picture.
 */
export function loading(): string {
  const turn =
    '<animateTransform attributeName="transform" type="rotate" from="0 35 35" to="360 35 35" dur="1.5s" repeatCount="indefinite"/>';
  return draw(
    "black",
    `<circle cx="35" cy="35" r="33.5" stroke="white"/><path d="M35 1.5A33.5 33.5 0 0 1 68.5 35">${turn}</path>`,
  );
}
