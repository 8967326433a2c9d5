import { config } from "@/nuvel/core/config";
import type { Dimension } from "@/nuvel/core/geometry";

/**
 * The part of the picture that is shown, in its pixels; the area that shows it and the area's page, in
 * millimetres; the reserves, as fractions.
 */
export type ResizeArguments = readonly [
  croppingSize: Dimension | null | undefined,
  areaSize: Dimension | null | undefined,
  pageSize?: Dimension | null,
  constantIncrease?: number,
  relativeIncrease?: number,
];

/** The pixels that the print needs for each one that the part has; above 1 it prints badly. */
export function getPrintFactor(resolution: number, part: Dimension, area: Dimension): number {
  const width = area.getWidth() / part.getWidth();
  const height = area.getHeight() / part.getHeight();
  return (Math.max(width, height) * resolution) / 1000;
}

/** How far the picture may shrink for the upload, with the reserves; at most 1. */
export function getResizeFactor(
  resolution: number,
  ...[croppingSize, areaSize, pageSize, constant = 0, relative = 0]: ResizeArguments
): number {
  if (!croppingSize || !areaSize || croppingSize.isEmpty() || areaSize.isEmpty()) return 1;
  const factor = getPrintFactor(resolution, croppingSize, areaSize);
  if (!pageSize) return Math.min(1, factor);
  const pageRatio =
    pageSize.getAspectRatio() >= areaSize.getAspectRatio()
      ? pageSize.getHeight() / areaSize.getHeight()
      : pageSize.getWidth() / areaSize.getWidth();
  return Math.min(1, factor * (1 + Math.max(constant, Math.max(0, relative * (pageRatio - 1)))));
}

export function getResizeSize(
  resolution: number,
  pictureSize: Dimension,
  ...sizes: ResizeArguments
): Dimension {
  const [croppingSize, areaSize, pageSize, constant = 0, relative = 0] = sizes;
  const getSize = (constantIncrease: number, relativeIncrease: number) =>
    pictureSize
      .scale(
        getResizeFactor(
          resolution,
          croppingSize,
          areaSize,
          pageSize,
          constantIncrease,
          relativeIncrease,
        ),
      )
      .ceil();
  const size = getSize(constant, relative);
  if (isResizeLogged()) {
    const alternatives = [
      ["constant safety size", getSize(constant, 0)],
      ["relative safety size", getSize(0, relative)],
      ["no safety size", getSize(0, 0)],
    ] as const;
    const different = alternatives.filter(([, other]) => !other.equals(size));
    console.debug(
      `Resize before upload: area = ${areaSize} [mm], page = ${pageSize} [mm], ` +
        `cropping = ${croppingSize} [pxl], picture = ${pictureSize} [pxl], resized = ${size} [pxl], ` +
        `factor = ${getResizeFactor(resolution, ...sizes)}` +
        different.map(([name, other]) => `, ${name} = ${other}`).join(""),
    );
  }
  return size;
}

export function isResizeLogged(): boolean {
  return config.getBoolean("qem.upload.picture.resize.logging", false);
}
