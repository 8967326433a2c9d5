import type { Page } from "@playwright/test";

export interface PhotoFile {
  readonly name: string;
  readonly mimeType: string;
  readonly buffer: Buffer;
}

export interface PhotoSize {
  readonly width: number;
  readonly height: number;
}

/** All photos of a folder on a container's device. */
export interface PhotoFolder {
  readonly folder: string;
  readonly length: number;
}

/** A number stands for that many large ones. */
export type Photos = number | PhotoFile[] | PhotoFolder;

export const isFolder = (photos: Photos): photos is PhotoFolder =>
  typeof photos === "object" && "folder" in photos;

export const countOf = (photos: Photos) => (typeof photos === "number" ? photos : photos.length);

/** Red, green and blue of a painted photo; no two of the first hundred are alike. */
export const colourOf = (index: number) =>
  [67, 101, 43].map((step) => 40 + ((step * (index + 1)) % 180));

/** JPEG files that the page paints itself, each in a colour of its own and with its number on it. */
export async function paintPhotos(
  page: Page,
  count: number,
  size: PhotoSize = { width: 3000, height: 2000 },
): Promise<PhotoFile[]> {
  const urls = await page.evaluate(
    ({ colours, width, height }) => {
      const canvas = Object.assign(document.createElement("canvas"), { width, height });
      const context = canvas.getContext("2d", { willReadFrequently: true })!;
      context.font = `${height / 3}px sans-serif`;
      context.textAlign = "center";
      return colours.map((colour, index) => {
        context.fillStyle = `rgb(${colour.join(" ")})`;
        context.fillRect(0, 0, width, height);
        context.fillStyle = "#fff";
        context.fillText(String(index + 1), width / 2, height * 0.62);
        return canvas.toDataURL("image/jpeg", 0.6);
      });
    },
    { colours: Array.from({ length: count }, (_, index) => colourOf(index)), ...size },
  );
  return urls.map((url, index) => ({
    name: `IMG_${1001 + index}.jpg`,
    mimeType: "image/jpeg",
    buffer: Buffer.from(url.split(",")[1], "base64"),
  }));
}
