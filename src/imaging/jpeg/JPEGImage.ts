import { cacheResult, resetResultCache } from "@/zirca/cache";
import { IOError } from "@/zirca/errors";
import { fromUTF8, toUTF8 } from "@/zirca/string";
import { type BlockKey, matchesKey } from "../Block";
import type { Bytes } from "../Bytes";
import type { DecodedImage } from "../DecodedImage";
import { encodedImage } from "../EncodedImage";
import type { Endianness } from "../Endianness";
import { Exif, setThumbnailFactory } from "../exif/Exif";
import { ExifTagGroup } from "../exif/tags/ExifTagGroup";
import { ResolutionUnit } from "../exif/tags/ResolutionUnit";
import { ICCProfile } from "../icc/ICCProfile";
import { ImageSupport } from "../icc/ImageSupport";
import { remote } from "../remote";
import type { OptimizeOptions } from "../workerFunctions";
import { type DCTEncodingInfo, parseDCTEncodingInfo } from "./DCTEncodingInfo";
import { type FrameComponent, type FrameHeader, parseFrameHeader } from "./FrameHeader";
import { createICCSegments, ICC_IDENTIFIER, readICCSegments } from "./iccSegments";
import { JFIF } from "./JFIF";
import { JPEGMarker } from "./JPEGMarker";
import { JPEGSegment } from "./JPEGSegment";
import { JPEGSegmentImage } from "./JPEGSegmentImage";
import {
  estimateJPEGQuality,
  parseJPEGQuantizationTables,
  type QuantizationTables,
} from "./quality";

const MIME_TYPE = "image/jpeg";
const OPTIMIZED_COMMENT = "Optimized by composer/imaging";

const JFIF_IDENTIFIER = "JFIF";
/** With its terminating zero, the identifier of EXIF segments has two. */
const EXIF_IDENTIFIER = "Exif\0";
const ADOBE_IDENTIFIER = "Adobe";

const JFIF_OFFSET = 5;
const EXIF_OFFSET = 6;

/** A JPEG file, whose metadata are read and rewritten without touching the image. */
@encodedImage
export class JPEGImage extends JPEGSegmentImage {
  static async encode(image: DecodedImage, quality?: number): Promise<JPEGImage> {
    const options = { encoderType: MIME_TYPE, encoderOptions: quality };
    return new JPEGImage(await remote.encodeImage(image.getImageData(), options));
  }

  /** Shares the bytes, since no change touches an array in place. */
  clone(): JPEGImage {
    return new JPEGImage(this.data);
  }

  resetCaches(segment: JPEGSegment): void {
    if (segment.isSOF()) {
      resetResultCache(this.getFrameHeader, this);
    } else if (segment.is(JPEGMarker.DQT)) {
      resetResultCache(this.getQuantizationTables, this);
      resetResultCache(this.getQuality, this);
    } else if (segment.isJFIF()) {
      resetResultCache(this.getJFIF, this);
    } else if (segment.isExif()) {
      resetResultCache(this.getExif, this);
    } else if (segment.is(JPEGMarker.APP2, ICC_IDENTIFIER)) {
      resetResultCache(this.getICCProfile, this);
    } else if (segment.is(JPEGMarker.APP14, ADOBE_IDENTIFIER)) {
      resetResultCache(this.getDCTEncodingInfo, this);
    }
  }

  getMimeType(): string {
    return MIME_TYPE;
  }

  @cacheResult
  getFrameHeader(): FrameHeader {
    return parseFrameHeader(this.getFrameSegment());
  }

  private getFrameSegment(): JPEGSegment {
    const segment = this.find((candidate) => candidate.isSOF());
    if (segment === null) throw new IOError("No SOF segment found in JPEG");
    return segment;
  }

  /**
   * Whether the file ends before its image does. The way through the segments would fail at a damaged scan, which
   * decoders get over.
   */
  isCutOff(): boolean {
    const { data } = this;
    // The end marker of an embedded thumbnail lies before the frame.
    const start = this.getFrameSegment().getNextOffset();
    let end = data.lastIndexOf(JPEGMarker.EOI);
    while (end > start && data[end - 1] !== 0xff) end = data.lastIndexOf(JPEGMarker.EOI, end - 1);
    return end <= start;
  }

  getWidth(): number {
    return this.getFrameHeader().width;
  }

  getHeight(): number {
    return this.getFrameHeader().height;
  }

  /** Bits per pixel. */
  getDepth(): number {
    return this.getNumComponents() * this.getDataPrecision();
  }

  getDataPrecision(): number {
    return this.getFrameHeader().dataPrecision;
  }

  getNumComponents(): number {
    return this.getFrameHeader().numComponents;
  }

  getType(): number {
    return this.getFrameHeader().type;
  }

  getComponents(): readonly FrameComponent[] {
    return this.getFrameHeader().components;
  }

  hasAlphaChannel(): boolean {
    return false;
  }

  @cacheResult
  getDCTEncodingInfo(): DCTEncodingInfo | null {
    const segment = this.getSegment(JPEGMarker.APP14, ADOBE_IDENTIFIER);
    return segment && parseDCTEncodingInfo(segment);
  }

  /** The tables of the first segment that has any. */
  @cacheResult
  getQuantizationTables(): QuantizationTables {
    return this.getSegment(JPEGMarker.DQT)?.parse(parseJPEGQuantizationTables) ?? [];
  }

  /** An estimate from 0 to 1. */
  @cacheResult
  getQuality(): number {
    return estimateJPEGQuality(this.getQuantizationTables());
  }

  /** "CMYK", "GRAY", "RGB" or what the profile names. */
  getColorSpaceType(): string {
    const numComponents = this.getNumComponents();
    if (numComponents === 4 || this.getDCTEncodingInfo()?.colorTransform === 2) return "CMYK";
    if (numComponents === 1) return "GRAY";
    return this.getICCProfile()?.getHeader().dataSpace ?? "RGB";
  }

  getSupport(): ImageSupport {
    const type = this.getColorSpaceType();
    const profile = this.getICCProfile();
    const isDoubtful =
      type === "CMYK" ||
      (profile !== null && (type === "GRAY" || !profile.isSupportedInAllBrowsers()));
    return isDoubtful ? ImageSupport.MaybeWrongColors : ImageSupport.FullSupport;
  }

  @cacheResult
  getICCProfile(): ICCProfile | null {
    const data = readICCSegments(this.getSegments(JPEGMarker.APP2, ICC_IDENTIFIER));
    return data && new ICCProfile(data);
  }

  setICCProfile(profile: ICCProfile | null): this {
    const segments = profile === null ? [] : createICCSegments(profile.getData());
    return this.deleteSegments(JPEGMarker.APP2, ICC_IDENTIFIER).addSegments(segments);
  }

  getComment(): string | null {
    const segment = this.getSegment(JPEGMarker.COM);
    return segment && readComment(segment);
  }

  getComments(pattern?: RegExp): string[] {
    return this.getSegments(JPEGMarker.COM)
      .map(readComment)
      .filter((comment) => matchesKey(comment, pattern));
  }

  hasComment(comment: BlockKey): boolean {
    return this.getComments().some((other) => matchesKey(other, comment));
  }

  addComment(comment: string): this {
    return this.addSegment(createComment(comment));
  }

  /** Without an argument removes all comments. */
  removeComment(comment?: BlockKey): this {
    return this.deleteSegments(
      (segment) => segment.is(JPEGMarker.COM) && matchesKey(readComment(segment), comment),
    );
  }

  /** Replaces all comments. */
  setComment(comment: string): this {
    const segment = createComment(comment);
    return this.removeComment().addSegment(segment);
  }

  @cacheResult
  getJFIF(): JFIF | null {
    const segment = this.getSegment(JPEGMarker.APP0, JFIF_IDENTIFIER);
    return segment && JFIF.read(segment.getPayload(JFIF_OFFSET));
  }

  setJFIF(jfif: JFIF | null): this {
    const segment = jfif && JPEGSegment.create(JPEGMarker.APP0, jfif.write(), JFIF_IDENTIFIER);
    this.deleteSegments(JPEGMarker.APP0, JFIF_IDENTIFIER);
    return segment ? this.addSegment(segment) : this;
  }

  protected getExifBlock(): Bytes | null {
    // Behind the start of the scan nobody looks for it, and the way there leads through all pixels.
    let segment: JPEGSegment | null = this.getFirstSegment();
    while (segment !== null && !segment.is(JPEGMarker.APP1, EXIF_IDENTIFIER)) {
      if (this.data[segment.getNextOffset() + 1] === JPEGMarker.SOS) return null;
      segment = segment.getNext();
    }
    if (segment === null || segment.getPayloadSize() <= EXIF_OFFSET) return null;
    return segment.getPayload(EXIF_OFFSET);
  }

  @cacheResult
  getExif(): Exif | null {
    const block = this.getExifBlock();
    return block && Exif.read(block);
  }

  setExif(exif: Exif | null, endianness?: Endianness): this {
    const segment =
      exif && JPEGSegment.create(JPEGMarker.APP1, exif.write(endianness), EXIF_IDENTIFIER);
    this.deleteSegments(JPEGMarker.APP1, EXIF_IDENTIFIER);
    return segment ? this.addSegment(segment) : this;
  }

  override getResolutionX(): number {
    return (
      this.getExifResolution(Exif.Image.XResolution) ??
      this.getJFIFResolution((jfif) => jfif.getDensityX()) ??
      super.getResolutionX()
    );
  }

  override getResolutionY(): number {
    return (
      this.getExifResolution(Exif.Image.YResolution) ??
      this.getJFIFResolution((jfif) => jfif.getDensityY()) ??
      super.getResolutionY()
    );
  }

  private getJFIFResolution(getDensity: (jfif: JFIF) => number): number | null {
    const jfif = this.getJFIF();
    return (
      jfif &&
      ResolutionUnit.toDPM(getDensity(jfif), jfif.getDensityUnit(), JPEGImage.DEFAULT_RESOLUTION)
    );
  }

  /**
   * A smaller file with the same metadata that looks the same, or this very image when there is
   * nothing to gain or its colours could suffer.
   */
  async optimize(options: OptimizeOptions = {}): Promise<JPEGImage> {
    if (this.getColorSpaceType() !== "RGB" || this.isStoredAsRGB()) return this;
    if (this.hasComment(/^Optimized by /i)) return this;

    // Without metadata, so that orientation and profile aren't applied to the pixels.
    const bare = this.clone();
    // A cut-off segment would swallow whatever follows it in the new file.
    const segments = bare.getSegments().filter((segment) => segment.isComplete());
    const metadata = segments.filter((segment) => segment.isAPP());
    const comments = segments.filter((segment) => segment.is(JPEGMarker.COM));
    bare.removeSegments((segment) => segment.isAPP());

    const data = await remote.optimizeJPEG(bare.getData(), {
      originalWidth: this.getWidth(),
      originalHeight: this.getHeight(),
      ...options,
    });
    if (data === null) return this;

    const optimized = new JPEGImage(data)
      .deleteSegments((segment) => segment.isAPP())
      .addSegments(metadata)
      .addSegments(comments);
    // A block with a flaw stays as it is, and with it the orientation.
    const exif = optimized.readExif((readable) => readable);
    if (exif && adaptExif(exif, optimized.getWidth(), optimized.getHeight())) {
      optimized.setExif(exif);
    }
    return optimized.addComment(OPTIMIZED_COMMENT);
  }

  /** An encoder would store YCbCr, which readers would then still take for RGB. */
  private isStoredAsRGB(): boolean {
    return this.getNumComponents() === 3 && this.getDCTEncodingInfo()?.colorTransform === 0;
  }
}

// EXIF blocks hold JPEG thumbnails, but their module cannot import this one, which builds on it.
setThumbnailFactory((data) => new JPEGImage(data));

function readComment(segment: JPEGSegment): string {
  return fromUTF8(segment.getPayload());
}

function createComment(comment: string): JPEGSegment {
  return JPEGSegment.create(JPEGMarker.COM, toUTF8(comment));
}

/** Makes a block fit an image with new pixels; returns whether that changed anything. */
function adaptExif(exif: Exif, width: number, height: number): boolean {
  const { PixelXDimension, PixelYDimension } = Exif.Photo;
  const { ImageWidth, ImageLength } = Exif.Image;
  let isChanged = false;
  for (const [widthTag, heightTag] of [
    [PixelXDimension, PixelYDimension],
    [ImageWidth, ImageLength],
  ]) {
    if (exif.getTag(widthTag) === null && exif.getTag(heightTag) === null) continue;
    for (const [tag, value] of [[widthTag, width] as const, [heightTag, height] as const]) {
      if (exif.getTagValue(tag) === value) continue;
      exif.setTagValue(tag, value);
      isChanged = true;
    }
  }
  if (exif.getThumbnail() !== null) {
    exif.setThumbnail(null).removeTags(ExifTagGroup.Thumbnail);
    isChanged = true;
  }
  return isChanged;
}
