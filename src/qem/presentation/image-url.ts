import { ImageScale } from "@/nuvel/core/images/thumbnails";
import { getAbsoluteUrl } from "../core/urls";

/** Asks for a picture that fits into this many pixels; the URL stays relative. */
export function fillImageUrl(url: string, width: number, height = width): string {
  return url
    .replaceAll("%WIDTH%", String(width))
    .replaceAll("%HEIGHT%", String(height))
    .replaceAll("%SCALE%", ImageScale.CONTAIN);
}

/** Where such a picture lies among the offline data, or without any, on the server. */
export function getImageUrl(url: string, width: number, height = width): string {
  return getAbsoluteUrl(fillImageUrl(url, width, height), true);
}
