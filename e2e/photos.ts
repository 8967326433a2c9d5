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

/** JPEG files that the page paints itself, each in a colour of its own and with its number on it. */
export async function paintPhotos(
  page: Page,
  count: number,
  size: PhotoSize = { width: 3000, height: 2000 },
): Promise<PhotoFile[]> {
  const urls = await page.evaluate(
    ({ count, width, height }) =>
      Array.from({ length: count }, (_, index) => {
        const canvas = Object.assign(document.createElement("canvas"), { width, height });
        const context = canvas.getContext("2d", { willReadFrequently: true })!;
        context.fillStyle = `hsl(${index * 47} 60% 55%)`;
        context.fillRect(0, 0, width, height);
        context.fillStyle = "#fff";
        context.font = `${height / 3}px sans-serif`;
        context.textAlign = "center";
        context.fillText(String(index + 1), width / 2, height * 0.62);
        return canvas.toDataURL("image/jpeg", 0.6);
      }),
    { count, ...size },
  );
  return urls.map((url, index) => ({
    name: `IMG_${1001 + index}.jpg`,
    mimeType: "image/jpeg",
    buffer: Buffer.from(url.split(",")[1], "base64"),
  }));
}
