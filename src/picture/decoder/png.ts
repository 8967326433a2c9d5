import type { Bytes } from "@/imaging/Bytes";
import { ImageSupport } from "@/imaging/icc/ImageSupport";
import { PNGChunkType } from "@/imaging/png/PNGChunkType";
import {
  getPNGColorSpace,
  hasAlphaChannel,
  isDefaultGrayGamma,
  type PNGColorType,
} from "@/imaging/png/PNGColorType";
import { hasPNGSignature, PNG_SIGNATURE_SIZE } from "@/imaging/png/PNGHeader";
import { inflate } from "@/imaging/png/zlib";
import { ExifOrientation } from "@/zirca/math/ExifOrientation";
import { GenericImageDecoder } from "./GenericImageDecoder";
import { type ImageDecoder, type ImageInfo, imageDecoder } from "./ImageDecoder";
import { ColorType, getIccInfo, type IccInfo, isIccSupportedInAllBrowsers } from "./icc";

export { isDefaultGrayGamma };

const MAX_PROFILE_NAME_LENGTH = 79;

interface PngMetaData {
  readonly width: number;
  readonly height: number;
  readonly bitDepth: number;
  readonly colorType: PNGColorType;
  readonly compressionMethod: number;
  readonly filterMethod: number;
  readonly interlaceMethod: number;
  readonly icc?: { readonly name: string; readonly data: Bytes };
  readonly gamma?: number;
  readonly chroma?: ImageInfo["chromaticities"];
  readonly renderingIntent?: number;
}

@imageDecoder(10)
export class PngImageDecoder extends GenericImageDecoder {
  static override create(data: Bytes): ImageDecoder | null {
    return hasPNGSignature(data) ? new PngImageDecoder(data) : null;
  }

  override async readInfo(): Promise<ImageInfo> {
    const metaData = this.readPngMetaData();
    const { width, height, gamma, chroma, renderingIntent, icc } = metaData;
    const iccInfo = icc && getIccInfo(icc.data);
    const { colorType, alphaChannel } = getColorFacts(metaData);
    return {
      type: "image/png",
      width,
      height,
      orientation: ExifOrientation.UNDEFINED,
      thumbnailOrientation: ExifOrientation.UNDEFINED,
      colorType,
      alphaChannel,
      gamma,
      chromaticities: chroma,
      sRgbRenderingIntent: renderingIntent,
      iccInfo,
      support: hasDoubtfulColors(colorType, iccInfo, gamma)
        ? ImageSupport.MaybeWrongColors
        : ImageSupport.FullSupport,
    };
  }

  /** Walks over all chunks, whose checksums are not tested. */
  readPngMetaData(): PngMetaData {
    const view = this.dataView;
    let position = PNG_SIGNATURE_SIZE;
    if (view.getUint32(position + 4) !== PNGChunkType.IHDR) {
      throw new Error("First chunk must be IHDR chunk");
    }
    let metaData = this.readHeader(position + 8);
    let profile: Bytes | null = null;
    let hasImage = false;
    for (;;) {
      const length = view.getUint32(position);
      const type: PNGChunkType = view.getUint32(position + 4);
      const start = position + 8;
      if (type === PNGChunkType.IEND) break;
      if (type === PNGChunkType.IDAT) {
        hasImage = true;
      } else if (type === PNGChunkType.iCCP) {
        profile = this.data.subarray(start, start + length);
      } else if (type === PNGChunkType.gAMA) {
        metaData = { ...metaData, gamma: this.readFraction(start) };
      } else if (type === PNGChunkType.cHRM) {
        metaData = { ...metaData, chroma: this.readChromaticities(start) };
      } else if (type === PNGChunkType.sRGB) {
        metaData = { ...metaData, renderingIntent: view.getUint8(start) };
      }
      position += length + 12;
    }
    if (!hasImage) throw new Error("Missing IDAT chunk");
    // Only now, since unfolding takes long and a later profile replaces an earlier one.
    return profile ? { ...metaData, icc: parseProfile(profile) } : metaData;
  }

  private readHeader(start: number): PngMetaData {
    const [bitDepth, colorType, compressionMethod, filterMethod, interlaceMethod] =
      this.dataView.getUint8Array(start + 8, 5);
    return {
      width: this.dataView.getUint32(start),
      height: this.dataView.getUint32(start + 4),
      bitDepth,
      colorType,
      compressionMethod,
      filterMethod,
      interlaceMethod,
    };
  }

  private readFraction(offset: number): number {
    return this.dataView.getUint32(offset) / 100_000;
  }

  private readChromaticities(start: number): ImageInfo["chromaticities"] {
    const read = (index: number) => ({
      x: this.readFraction(start + 8 * index),
      y: this.readFraction(start + 8 * index + 4),
    });
    return { white: read(0), red: read(1), green: read(2), blue: read(3) };
  }
}

function parseProfile(chunk: Bytes): { readonly name: string; readonly data: Bytes } {
  let name = "";
  let end = 0;
  for (; end < MAX_PROFILE_NAME_LENGTH; end++) {
    const code = chunk[end];
    if (code === 0 && end > 0) break;
    if ((code >= 32 && code <= 126) || code >= 161) name += String.fromCharCode(code);
  }
  if (chunk[end + 1] !== 0) throw new Error("Invalid ICC chunk compression method");
  return { name, data: inflate(chunk.subarray(end + 2)) };
}

function getColorFacts({
  colorType,
  bitDepth,
}: PngMetaData): Pick<ImageInfo, "alphaChannel"> & { readonly colorType: ColorType } {
  const colorSpace = getPNGColorSpace(colorType, bitDepth);
  if (colorSpace === "Other") return { colorType: ColorType.OTHER };
  return {
    colorType: colorSpace === "GRAY" ? ColorType.GRAY : ColorType.RGB,
    alphaChannel: hasAlphaChannel(colorType),
  };
}

function hasDoubtfulColors(
  colorType: ColorType,
  iccInfo: IccInfo | undefined,
  gamma: number | undefined,
): boolean {
  switch (colorType) {
    case ColorType.RGB:
      return iccInfo !== undefined && !isIccSupportedInAllBrowsers(iccInfo);
    case ColorType.GRAY:
      return iccInfo !== undefined || (gamma !== undefined && !isDefaultGrayGamma(gamma));
    default:
      return true;
  }
}
