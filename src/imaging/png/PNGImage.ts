import { cacheResult, resetResultCache } from "@/zirca/cache";
import { ExtendedDataView } from "@/zirca/ExtendedDataView";
import { IOError } from "@/zirca/errors";
import { type BlockKey, matchesKey } from "../Block";
import type { Bytes } from "../Bytes";
import type { DecodedImage } from "../DecodedImage";
import { encodedImage } from "../EncodedImage";
import type { Endianness } from "../Endianness";
import { Exif } from "../exif/Exif";
import { ResolutionUnit } from "../exif/tags/ResolutionUnit";
import { ICCProfile } from "../icc/ICCProfile";
import { ImageSupport } from "../icc/ImageSupport";
import { remote } from "../remote";
import { COMPRESSION_METHOD, PNGChunk, type PNGText, RAW_EXIF_KEYWORD } from "./PNGChunk";
import { PNGChunkImage } from "./PNGChunkImage";
import { PNGChunkType } from "./PNGChunkType";
import {
  getBitsPerPixel,
  getPNGColorSpace,
  hasAlphaChannel,
  isDefaultGrayGamma,
} from "./PNGColorType";
import { type PNGHeader, parsePNGHeader } from "./PNGHeader";
import { parseRawProfile } from "./parseRawProfile";
import { deflate, inflate } from "./zlib";
// Reads the thumbnails of EXIF blocks, and comes first when a kind is looked for.
import "../jpeg/JPEGImage";

const MIME_TYPE = "image/png";
const DEFAULT_PROFILE_NAME = "icm";
/** The block in a raw profile text stands behind the identifier that it has in JPEG files. */
const RAW_EXIF_OFFSET = 6;
/** Gamma and chromaticities are stored as whole numbers. */
const FIXED_POINT = 100000;

export interface PNGResolution {
  readonly pixelsPerUnitX: number;
  readonly pixelsPerUnitY: number;
  readonly unit: ResolutionUnit;
}

export interface Chromaticity {
  readonly x: number;
  readonly y: number;
}

export interface Chromaticities {
  readonly white: Chromaticity;
  readonly red: Chromaticity;
  readonly green: Chromaticity;
  readonly blue: Chromaticity;
}

/** A PNG file, whose metadata are read and rewritten without touching the image. */
@encodedImage
export class PNGImage extends PNGChunkImage {
  static async encode(image: DecodedImage, encoderOptions?: number): Promise<PNGImage> {
    const options = { encoderType: MIME_TYPE, encoderOptions };
    return new PNGImage(await remote.encodeImage(image.getImageData(), options));
  }

  clone(): PNGImage {
    return new PNGImage(this.data.slice());
  }

  resetCaches(chunk: PNGChunk): void {
    const getter = this.getGetter(chunk);
    if (getter !== null) resetResultCache(getter, this);
  }

  /** The method that remembers what a chunk of this kind says. */
  private getGetter(chunk: PNGChunk): (() => unknown) | null {
    if (chunk.isExif()) return this.getExif;
    switch (chunk.getType()) {
      case PNGChunkType.IHDR:
        return this.getHeader;
      case PNGChunkType.iCCP:
        return this.getICCProfile;
      case PNGChunkType.gAMA:
        return this.getGamma;
      case PNGChunkType.cHRM:
        return this.getChromaticities;
      case PNGChunkType.sRGB:
        return this.getRenderingIntent;
      case PNGChunkType.pHYs:
        return this.getResolution;
      default:
        return null;
    }
  }

  getMimeType(): string {
    return MIME_TYPE;
  }

  @cacheResult
  getHeader(): PNGHeader {
    const header = this.read(PNGChunkType.IHDR, parsePNGHeader);
    if (header === null) throw new IOError("No IHDR chunk found in PNG");
    return header;
  }

  getWidth(): number {
    return this.getHeader().width;
  }

  getHeight(): number {
    return this.getHeader().height;
  }

  /** Bits per pixel. */
  getDepth(): number {
    const { colorType, depth } = this.getHeader();
    return getBitsPerPixel(colorType, depth);
  }

  hasAlphaChannel(): boolean {
    return hasAlphaChannel(this.getHeader().colorType);
  }

  getColorSpaceType(): "GRAY" | "RGB" | "Other" {
    const { colorType, depth } = this.getHeader();
    return getPNGColorSpace(colorType, depth);
  }

  getSupport(): ImageSupport {
    return this.hasReliableColors() ? ImageSupport.FullSupport : ImageSupport.MaybeWrongColors;
  }

  private hasReliableColors(): boolean {
    const profile = this.getICCProfile();
    switch (this.getColorSpaceType()) {
      case "RGB":
        return profile?.isSupportedInAllBrowsers() ?? true;
      case "GRAY": {
        const gamma = this.getGamma();
        return profile === null && (gamma === null || isDefaultGrayGamma(gamma));
      }
      case "Other":
        return false;
    }
  }

  @cacheResult
  getICCProfile(): ICCProfile | null {
    const chunk = this.getChunk(PNGChunkType.iCCP);
    if (chunk === null) return null;
    const name = chunk.getKeyword();
    const method = chunk.parse((view) => view.getUint8(0), name.length + 1);
    if (method !== COMPRESSION_METHOD) {
      throw new IOError(`Unsupported ICC profile compression method: ${method}`);
    }
    return new ICCProfile(inflate(chunk.getPayload(name.length + 2)), name);
  }

  setICCProfile(profile: ICCProfile | null): this {
    return this.replace(
      PNGChunkType.iCCP,
      profile && deflate(profile.getData()),
      // The second zero byte is the compression method.
      `${profile?.getName() || DEFAULT_PROFILE_NAME}\0`,
    );
  }

  /** The first text with a matching keyword and value. */
  getText(keyword: BlockKey, value?: BlockKey): PNGText | null {
    const chunk = this.find((candidate) => isTextOf(candidate, keyword, value));
    return chunk?.parseText() ?? null;
  }

  getTexts(keyword?: BlockKey): PNGText[] {
    return this.select((chunk) => chunk.isText(keyword)).map((chunk) => chunk.parseText());
  }

  hasText(keyword: BlockKey, value?: BlockKey): boolean {
    return this.getText(keyword, value) !== null;
  }

  addText(keyword: string, value: string, language?: string, translatedKeyword?: string): this {
    return this.addChunk(PNGChunk.createText(keyword, value, language, translatedKeyword));
  }

  /** Without arguments removes all texts. */
  removeText(keyword?: BlockKey, value?: BlockKey): this {
    return this.deleteChunks((chunk) => isTextOf(chunk, keyword, value));
  }

  /** Replaces all texts with the keyword. */
  setText(keyword: string, value: string, language?: string, translatedKeyword?: string): this {
    const chunk = PNGChunk.createText(keyword, value, language, translatedKeyword);
    return this.removeText(keyword).addChunk(chunk);
  }

  @cacheResult
  getResolution(): PNGResolution | null {
    return this.read(PNGChunkType.pHYs, (view) => ({
      pixelsPerUnitX: view.getUint32(0),
      pixelsPerUnitY: view.getUint32(4),
      unit: toResolutionUnit(view.getUint8(8)),
    }));
  }

  override getResolutionX(): number {
    const resolution = this.getResolution();
    return resolution === null
      ? (this.getExifResolution(Exif.Image.XResolution) ?? super.getResolutionX())
      : ResolutionUnit.toDPM(resolution.pixelsPerUnitX, resolution.unit, super.getResolutionX());
  }

  override getResolutionY(): number {
    const resolution = this.getResolution();
    return resolution === null
      ? (this.getExifResolution(Exif.Image.YResolution) ?? super.getResolutionY())
      : ResolutionUnit.toDPM(resolution.pixelsPerUnitY, resolution.unit, super.getResolutionY());
  }

  protected getExifBlock(): Bytes | null {
    const chunk = this.getChunk(PNGChunkType.eXIf);
    if (chunk !== null) return chunk.getPayload();
    const text = this.getText(RAW_EXIF_KEYWORD);
    return text && this.parseRawProfile(text.value, "exif").subarray(RAW_EXIF_OFFSET);
  }

  @cacheResult
  getExif(): Exif | null {
    const block = this.getExifBlock();
    return block && Exif.read(block);
  }

  setExif(exif: Exif | null, endianness?: Endianness): this {
    const chunk = exif && PNGChunk.create(PNGChunkType.eXIf, exif.write(endianness));
    this.deleteChunks((other) => other.isExif());
    return chunk ? this.addChunk(chunk) : this;
  }

  @cacheResult
  getGamma(): number | null {
    return this.read(PNGChunkType.gAMA, (view) => view.getUint32(0) / FIXED_POINT);
  }

  setGamma(gamma: number | null): this {
    return this.replace(PNGChunkType.gAMA, gamma === null ? null : toFixedPoint([gamma]));
  }

  @cacheResult
  getChromaticities(): Chromaticities | null {
    return this.read(PNGChunkType.cHRM, (view) => {
      const readPoint = (offset: number) => ({
        x: view.getUint32(offset) / FIXED_POINT,
        y: view.getUint32(offset + 4) / FIXED_POINT,
      });
      return { white: readPoint(0), red: readPoint(8), green: readPoint(16), blue: readPoint(24) };
    });
  }

  setChromaticities(chromaticities: Chromaticities | null): this {
    if (chromaticities === null) return this.replace(PNGChunkType.cHRM, null);
    const { white, red, green, blue } = chromaticities;
    const values = [white, red, green, blue].flatMap(({ x, y }) => [x, y]);
    return this.replace(PNGChunkType.cHRM, toFixedPoint(values));
  }

  @cacheResult
  getRenderingIntent(): number | null {
    return this.read(PNGChunkType.sRGB, (view) => view.getUint8(0));
  }

  setRenderingIntent(intent: number | null): this {
    return this.replace(PNGChunkType.sRGB, intent === null ? null : Uint8Array.of(intent));
  }

  parseRawProfile(text: string, type: string): Bytes {
    return parseRawProfile(text, type);
  }

  /** What the first chunk of a type says, or null without one. */
  private read<Value>(type: PNGChunkType, parser: (view: ExtendedDataView) => Value): Value | null {
    return this.getChunk(type)?.parse(parser) ?? null;
  }

  /** Replaces all chunks of a type by one, or by none. */
  private replace(type: PNGChunkType, payload: Uint8Array | null, keyword?: string): this {
    const chunk = payload && PNGChunk.create(type, payload, keyword);
    this.deleteChunks(type);
    return chunk ? this.addChunk(chunk) : this;
  }
}

function isTextOf(chunk: PNGChunk, keyword?: BlockKey, value?: BlockKey): boolean {
  return (
    chunk.isText(keyword) && (value === undefined || matchesKey(chunk.parseText().value, value))
  );
}

function toResolutionUnit(unit: number): ResolutionUnit {
  if (unit > 1) throw new IOError(`Unknown resolution unit: ${unit}`);
  return unit === 1 ? ResolutionUnit.M : ResolutionUnit.NONE;
}

function toFixedPoint(values: readonly number[]): Bytes {
  const bytes = new Uint8Array(4 * values.length);
  const numbers = values.map((value) => value * FIXED_POINT);
  new ExtendedDataView(bytes).setUint32Array(0, numbers);
  return bytes;
}
