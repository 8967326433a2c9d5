import { readdirSync, readFileSync } from "node:fs";
import { join } from "node:path";
import type { Page } from "@playwright/test";
import { type PhotoFile, paintPhotos } from "../../e2e/photos";

/** From the folder that PHOTOS names, else painted ones, whose files are far smaller than a camera's. */
export async function getPhotos(page: Page, count: number): Promise<PhotoFile[]> {
  const folder = process.env.PHOTOS;
  if (!folder) return paintPhotos(page, count);
  const names = readdirSync(folder);
  return Array.from({ length: count }, (_, index) => {
    const lap = Math.floor(index / names.length);
    const file = readFileSync(join(folder, names[index % names.length]));
    // Bytes behind the image's end make another photo of it.
    const buffer = lap === 0 ? file : Buffer.concat([file, Buffer.from([lap])]);
    return { name: `${lap}-${names[index % names.length]}`, mimeType: "image/jpeg", buffer };
  });
}
