import { createHash } from "node:crypto";
import type { Fonts } from "../../text/Fonts";
import { backgrounds, whiteSheet } from "../drawings/backgrounds";
import { designCategories } from "../drawings/designCategories";
import { framePictures } from "../drawings/frames";
import { stickers } from "../drawings/stickers";
import { svg } from "../drawings/svg";
import { frames } from "./frames";
import { designedLayouts } from "./layouts";
import { paintedBackgrounds, paintedStickers, toRecord } from "./paintings";
import { svgFile } from "./svgFile";

const BACKGROUND_SIZE = { width: 1000, height: 1000 };

const artifact = {
  accountId: "mervale",
  version: 1,
  designElements: {
    stickers: [
      ...stickers.map(({ name, category, width, height }) => ({
        id: name,
        type: "Sticker",
        locales: [],
        tags: [category],
        ...svgFile(`${name}.svg`),
        unicolor: false,
        originalSize: { width, height },
      })),
      ...paintedStickers.map((painting) => toRecord(painting, "Sticker")),
    ],
    backgrounds: [
      ...backgrounds.map(({ name, category }) => ({
        id: name,
        type: "BackgroundImage",
        locales: [],
        tags: [category],
        ...svgFile(`${name}.svg`),
        unicolor: false,
        originalSize: BACKGROUND_SIZE,
      })),
      ...paintedBackgrounds.map((painting) => toRecord(painting, "BackgroundImage")),
    ],
    frames,
  },
  layouts: designedLayouts.map(({ record }) => record),
  categories: Object.entries(designCategories).map(([id, title]) => {
    const isIn = ({ category }: { readonly category: string }) => category === id;
    return {
      id,
      status: "published",
      translations: { fr: title },
      content: {
        stickers: [...stickers, ...paintedStickers].filter(isIn).map(({ name }) => name),
        backgrounds: [...backgrounds, ...paintedBackgrounds].filter(isIn).map(({ name }) => name),
        frames: frames.map(({ id }) => id),
        layouts: designedLayouts.filter(isIn).map(({ record }) => record.id),
      },
    };
  }),
};

/** The decoration of the newer editors: stickers, backgrounds, frames and finished page layouts. */
export const designArtifact = JSON.stringify(artifact);

/** Part of the artifact's URL: clients keep what lies under one URL for ever. */
export const designRevision = Number.parseInt(
  createHash("sha256").update(designArtifact).digest("hex").slice(0, 8),
  16,
);

/** The files of all kinds lie side by side, so their names differ. */
export function drawDesignFile(fileName: string, fonts: Fonts): string | undefined {
  const frame = Object.hasOwn(framePictures, fileName) ? framePictures[fileName] : undefined;
  if (frame) return svg(...frame);
  const background = [whiteSheet, ...backgrounds].find(({ name }) => `${name}.svg` === fileName);
  if (background) {
    return svg(BACKGROUND_SIZE.width, BACKGROUND_SIZE.height, background.content);
  }
  const sticker = stickers.find(({ name }) => `${name}.svg` === fileName);
  return sticker && svg(sticker.width, sticker.height, sticker.draw(fonts));
}
