import { createEncodedImage } from "@/imaging";
import type { Bytes } from "@/imaging/Bytes";
import { JPEGImage } from "@/imaging/jpeg/JPEGImage";
import type { OptimizeOptions } from "@/imaging/workerFunctions";
import { UnsupportedOperationError } from "@/zirca/errors";
import { hasFileConstructor, readFileAsArrayBuffer } from "@/zirca/file";
import { closeBitmap, createImageBitmapLike, getImageSize } from "@/zirca/graphics";
import { ExifOrientation } from "@/zirca/math/ExifOrientation";
import { fromUTF8 } from "@/zirca/string";
import { createTimeUUID } from "@/zirca/uuid";
import { AbstractBlobPicture } from "./AbstractBlobPicture";
import { checkPixelCount, turnUpright } from "./images";
import { LocalPicture } from "./LocalPicture";
import { optimizeFile } from "./optimizeFile";
import { picture } from "./Picture";

/** The milliseconds that the steps of making pictures took, all pictures together. */
export interface PictureStatistics {
  fileLoading: number;
  metadataReading: number;
  checksumCalculation: number;
}

export interface Html5PictureOptions {
  /** Saves the time for a digest of the file, which otherwise becomes the picture's id. */
  readonly skipHash?: boolean;
  readonly statistics?: PictureStatistics;
}

interface ImageFacts {
  /** The picked one, unless its pixels had to be turned. */
  readonly file: File;
  readonly width: number;
  readonly height: number;
  readonly orientation: ExifOrientation;
  readonly date: Date | null;
  readonly isCutOff: boolean;
}

const idsOfFiles = new WeakMap<File, string>();

/** The same for the same file object. */
function getFileId(file: File): string {
  let id = idsOfFiles.get(file);
  if (id === undefined) {
    id = createTimeUUID();
    idsOfFiles.set(file, id);
  }
  return id;
}

interface Source {
  file: File;
  lastModified: number;
}

/** By the ids of photos. When a photo is chosen again, its file was moved: all its pictures read the new one. */
const sources = new Map<string, WeakRef<Source>>();

/** A file that the user picked in the browser's file chooser. */
@picture("html5")
export class Html5Picture extends AbstractBlobPicture {
  private source: Source;
  private cutOff = false;

  constructor(
    file: File,
    width: number,
    height: number,
    date: Date,
    lastModified: number,
    orientation: ExifOrientation,
    id: string | null = null,
  ) {
    const { name, size, type } = file;
    super(id ?? getFileId(file), name, size, width, height, date, type, orientation);
    this.source = { file, lastModified };
  }

  static async create(
    chosen: File,
    { skipHash = false, statistics }: Html5PictureOptions = {},
  ): Promise<Html5Picture> {
    const measure = async <T>(step: keyof PictureStatistics, work: () => Promise<T>) => {
      const start = performance.now();
      const result = await work();
      if (statistics) statistics[step] += performance.now() - start;
      return result;
    };
    const data = await measure(
      "fileLoading",
      async () => new Uint8Array(await readFileAsArrayBuffer(chosen)),
    );
    // Android's browsers may read a photo of an online drive only once. A copy then stands in for it.
    const file = await readFileAsArrayBuffer(chosen, { end: 1 }).then(
      () => chosen,
      () => new File([data], chosen.name, chosen),
    );
    const facts = await measure("metadataReading", () => readFacts(file, data));
    const hash = skipHash
      ? null
      : await measure("checksumCalculation", () => LocalPicture.createHash(data));
    const picture = new Html5Picture(
      facts.file,
      facts.width,
      facts.height,
      facts.date ?? new Date(file.lastModified || Date.now()),
      file.lastModified,
      facts.orientation,
      // The id of the picked file, also where its pixels had to be turned.
      hash ?? getFileId(file),
    );
    picture.cutOff = facts.isCutOff;
    if (hash !== null) picture.shareSource();
    return picture;
  }

  private shareSource(): void {
    const shared = sources.get(this.getId())?.deref();
    if (shared) this.source = Object.assign(shared, this.source);
    else sources.set(this.getId(), new WeakRef(this.source));
  }

  async update(): Promise<boolean> {
    const { file, lastModified } = this.source;
    if (file.lastModified !== lastModified) {
      throw new UnsupportedOperationError("Html5 file changes not implemented yet");
    }
    return false;
  }

  override async optimize(options: OptimizeOptions): Promise<void> {
    const { type } = this.getFile();
    if (type !== "image/jpeg") {
      console.log(`Not optimizing image type '${type}'`);
      return;
    }
    if (!hasFileConstructor()) {
      console.warn(
        "Not optimizing JPEG because platform doesn't support standard File constructor",
      );
      return;
    }
    const optimized = await optimizeFile(() => this.getBlob(), options);
    if (!optimized) return;
    this.source = { ...this.source, file: optimized };
    this.onChange.emit(this);
  }

  async getBlob(): Promise<File> {
    return this.getFile();
  }

  getFile(): File {
    return this.source.file;
  }

  /** Whether the file ended before its image did: what is missing prints black. */
  isCutOff(): boolean {
    return this.cutOff;
  }

  clone(): Html5Picture {
    const { file, lastModified } = this.source;
    const copy = new Html5Picture(
      file,
      this.getWidth(true),
      this.getHeight(true),
      this.getCreationDate(),
      lastModified,
      this.orientation,
      this.getId(),
    );
    copy.source = this.source;
    copy.cutOff = this.cutOff;
    return copy;
  }
}

async function readFacts(file: File, data: Bytes): Promise<ImageFacts> {
  if (isWebP(data)) {
    const image = await createImageBitmapLike(data);
    const size = getImageSize(image);
    closeBitmap(image);
    const [width, height] = [size.getWidth(), size.getHeight()];
    const orientation = ExifOrientation.UNDEFINED;
    return { file, width, height, orientation, date: null, isCutOff: false };
  }
  const image = createEncodedImage(data);
  checkPixelCount(file.name, image.getWidth(), image.getHeight());
  const upright = await turnUpright(image);
  return {
    file: upright === image ? file : upright.toFile(file.name, file.lastModified),
    width: upright.getWidth(),
    height: upright.getHeight(),
    orientation: upright.getExifOrientation(),
    date: image.getCreationDate(),
    isCutOff: image instanceof JPEGImage && image.isCutOff(),
  };
}

/** Browsers show more kinds of files, but the server takes no others than this and those we can read. */
function isWebP(data: Bytes): boolean {
  return fromUTF8(data, 0, 4) === "RIFF" && fromUTF8(data, 8, 4) === "WEBP";
}
