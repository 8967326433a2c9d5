import { config } from "@/nuvel/core/config";
import type { Dimension } from "@/nuvel/core/geometry";
import type { Picture } from "@/nuvel/io/files";
import { getPictureAsTaken } from "../../io/hybrid";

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

/** The pixels that the print needs of each one that the picture has, at most 1. */
export function getResizeFactor(
  resolution: number,
  ...[croppingSize, areaSize, pageSize, constant = 0, relative = 0]: ResizeArguments
): number {
  if (!croppingSize || !areaSize || croppingSize.isEmpty() || areaSize.isEmpty()) return 1;
  const scale = Math.max(
    areaSize.getWidth() / croppingSize.getWidth(),
    areaSize.getHeight() / croppingSize.getHeight(),
  );
  const factor = (scale * resolution) / 1000;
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

/** Pixels that rounding may have taken from a picture on its way to the server. */
const TOLERANCE = 2;

/** A copy on the server does, unless it was made for a smaller product. */
export function isUploadNeeded(picture: Picture, size: Dimension): boolean {
  if (picture.isLocal()) return true;
  const isTooSmall = picture.getDimension().getWidth() < size.getWidth() - TOLERANCE;
  return getPictureAsTaken(picture).isLocal() && isTooSmall;
}

export function isResizeLogged(): boolean {
  return config.getBoolean("qem.upload.picture.resize.logging", false);
}

/** How many times larger the area could be printed from the same pixels at the full resolution. */
export function getPrintScale(
  resolution: number,
  croppingSize: Dimension,
  areaSize: Dimension,
): number {
  return Math.min(
    (croppingSize.getWidth() * 1000) / (areaSize.getWidth() * resolution),
    (croppingSize.getHeight() * 1000) / (areaSize.getHeight() * resolution),
  );
}
