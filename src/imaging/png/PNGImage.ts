import { cacheResult, resetResultCache } from "@/zirca/cache";
import { ExtendedDataView } from "@/zirca/ExtendedDataView";
import { IOError } from "@/zirca/errors";
import { type BlockKey, matchesKey } from "../Block";
import { BlockImage, type BlockImageMessages, type BlockSelector } from "../BlockImage";
import type { Bytes } from "../Bytes";
import { DecodedImage } from "../DecodedImage";
import { encodedImage } from "../EncodedImage";
import type { Endianness } from "../Endianness";
import { Exif } from "../exif/Exif";
import { ResolutionUnit } from "../exif/tags/ResolutionUnit";
import { ICCProfile } from "../icc/ICCProfile";
import { ImageSupport } from "../icc/ImageSupport";
import { remote } from "../remote";
import type { DecodeOptions } from "../workerFunctions";
import { COMPRESSION_METHOD, PNGChunk, type PNGText, RAW_EXIF_KEYWORD } from "./PNGChunk";
import { PNGChunkType } from "./PNGChunkType";
import { PNGColorType } from "./PNGColorType";
import { parseRawProfile } from "./parseRawProfile";
import { deflate, inflate } from "./zlib";
// Reads the thumbnails of EXIF blocks, and comes first when a kind is looked for.
import "../jpeg/JPEGImage";

const MIME_TYPE = "image/png";
const SIGNATURE = [137, 80, 78, 71, 13, 10, 26, 10];
const DEFAULT_PROFILE_NAME = "icm";
/** The block in a raw profile text stands behind the identifier that it has in JPEG files. */
const RAW_EXIF_OFFSET = 6;
/** Gamma and chromaticities are stored as whole numbers. */
const FIXED_POINT = 100000;

const MESSAGES: BlockImageMessages = {
  empty: "PNG data is empty",
  foreign: "Chunk doesn't belong to this image",
  foreignReference: "Reference chunk doesn't belong to this image",
};

export interface PNGHeader {
  readonly width: number;
  readonly height: number;
  /** Bits per sample. */
  readonly depth: number;
  readonly colorType: PNGColorType;
  readonly compressionMethod: number;
  readonly filterMethod: number;
  readonly interlaceMethod: number;
}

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

const SAMPLES_PER_PIXEL: Readonly<Record<PNGColorType, number>> = {
  [PNGColorType.GRAY]: 1,
  [PNGColorType.RGB]: 3,
  [PNGColorType.PALETTE]: 1,
  [PNGColorType.GRAY_ALPHA]: 2,
  [PNGColorType.RGBA]: 4,
};

const VALID_DEPTHS: Readonly<Record<PNGColorType, readonly number[]>> = {
  [PNGColorType.GRAY]: [1, 2, 4, 8, 16],
  [PNGColorType.RGB]: [8, 16],
  [PNGColorType.PALETTE]: [1, 2, 4, 8],
  [PNGColorType.GRAY_ALPHA]: [8, 16],
  [PNGColorType.RGBA]: [8, 16],
};

/** A PNG file, whose metadata are read and rewritten without touching the image. */
@encodedImage
export class PNGImage extends BlockImage<PNGChunk> {
  static accepts(data: Uint8Array): boolean {
    return SIGNATURE.every((byte, i) => data[i] === byte);
  }

  static async encode(image: DecodedImage, encoderOptions?: number): Promise<PNGImage> {
    const options = { encoderType: MIME_TYPE, encoderOptions };
    return new PNGImage(await remote.encodeImage(image.getImageData(), options));
  }

  clone(): PNGImage {
    return new PNGImage(this.data.slice());
  }

  readBlock(offset: number): PNGChunk | null {
    return PNGChunk.read(this, offset);
  }

  protected readFirst(): PNGChunk {
    const chunk = this.readBlock(SIGNATURE.length);
    if (chunk === null) throw new IOError(MESSAGES.empty);
    if (!chunk.is(PNGChunkType.IHDR)) {
      throw new IOError("PNG data does not start with IHDR chunk");
    }
    return chunk;
  }

  protected getMessages(): BlockImageMessages {
    return MESSAGES;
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

  getFirstChunk(): PNGChunk {
    return this.getFirst();
  }

  getLastChunk(): PNGChunk {
    return this.getLast();
  }

  /** The callback may remove the chunk that it is given. */
  forEachChunk(callback: (chunk: PNGChunk) => void): this {
    return this.forEach(callback);
  }

  getChunks(type?: PNGChunkType, keyword?: BlockKey): PNGChunk[] {
    return this.select(type, keyword);
  }

  getChunk(type: PNGChunkType, keyword?: BlockKey): PNGChunk | null {
    return this.find((chunk) => chunk.is(type, keyword));
  }

  findChunk(predicate: (chunk: PNGChunk) => boolean): PNGChunk | null {
    return this.find(predicate);
  }

  /** Walks backwards from the last chunk. */
  findLastChunk(predicate: (chunk: PNGChunk) => boolean): PNGChunk | null {
    return this.findLast(predicate);
  }

  /** Takes a chunk out, so that it can be put elsewhere. */
  removeChunk(chunk: PNGChunk): this {
    return this.unlink(chunk, false);
  }

  removeChunks(selector: BlockSelector<PNGChunk>, keyword?: BlockKey): this {
    return this.unlinkAll(false, selector, keyword);
  }

  /** Takes a chunk out for good. */
  deleteChunk(chunk: PNGChunk): this {
    return this.unlink(chunk, true);
  }

  deleteChunks(selector: BlockSelector<PNGChunk>, keyword?: BlockKey): this {
    return this.unlinkAll(true, selector, keyword);
  }

  unlinkChunk(chunk: PNGChunk, destroy: boolean): this {
    return this.unlink(chunk, destroy);
  }

  insertChunkAfter(chunk: PNGChunk, reference: PNGChunk): this {
    return this.insertAfter(chunk, reference);
  }

  insertChunkBefore(chunk: PNGChunk, reference: PNGChunk): this {
    return this.insertBefore(chunk, reference);
  }

  /** Puts a chunk behind the last of its kind; a new kind goes before the palette and the image. */
  addChunk(chunk: PNGChunk): this {
    const isSameKind = chunk.isText()
      ? (other: PNGChunk) => other.isText()
      : (other: PNGChunk) => other.getType() === chunk.getType();
    return this.insertAfter(chunk, this.findLast(isSameKind) ?? this.getFirst());
  }

  addChunks(chunks: Iterable<PNGChunk>): this {
    for (const chunk of chunks) this.addChunk(chunk);
    return this;
  }

  getMimeType(): string {
    return MIME_TYPE;
  }

  @cacheResult
  getHeader(): PNGHeader {
    const header = this.read(PNGChunkType.IHDR, (view) => ({
      width: view.getUint32(0),
      height: view.getUint32(4),
      depth: view.getUint8(8),
      colorType: view.getUint8(9),
      compressionMethod: view.getUint8(10),
      filterMethod: view.getUint8(11),
      interlaceMethod: view.getUint8(12),
    }));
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
    const samples = SAMPLES_PER_PIXEL[colorType];
    if (samples === undefined) throw new IOError(`Unsupported color type: ${colorType}`);
    return samples * depth;
  }

  /** A palette with transparent colours doesn't count. */
  hasAlphaChannel(): boolean {
    const { colorType } = this.getHeader();
    return colorType === PNGColorType.RGBA || colorType === PNGColorType.GRAY_ALPHA;
  }

  getColorSpaceType(): "GRAY" | "RGB" | "Other" {
    const { colorType, depth } = this.getHeader();
    if (!VALID_DEPTHS[colorType]?.includes(depth)) return "Other";
    return colorType === PNGColorType.GRAY || colorType === PNGColorType.GRAY_ALPHA
      ? "GRAY"
      : "RGB";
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
        // Browsers show grey images as they are, which is right only near the usual gamma.
        const gamma = this.getGamma() ?? 0.45455;
        return profile === null && gamma > 0.430294751460931 && gamma < 0.4805857759049462;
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

  @cacheResult
  getExif(): Exif | null {
    const chunk = this.getChunk(PNGChunkType.eXIf);
    if (chunk !== null) return Exif.read(chunk.getPayload());
    const text = this.getText(RAW_EXIF_KEYWORD);
    return text && Exif.read(this.parseRawProfile(text.value, "exif").subarray(RAW_EXIF_OFFSET));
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

  async decode(options: DecodeOptions = {}): Promise<DecodedImage> {
    const size = { width: this.getWidth(), height: this.getHeight() };
    return new DecodedImage(await remote.decodeImage(this.data, { ...options, ...size }));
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
