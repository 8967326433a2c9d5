import { createEncodedImage } from "@/imaging";
import type { Bytes } from "@/imaging/Bytes";
import type { OptimizeOptions } from "@/imaging/workerFunctions";
import { UnsupportedOperationError } from "@/zirca/errors";
import { hasFileConstructor, readFileAsArrayBuffer } from "@/zirca/file";
import { createImageBitmapLike, getImageSize } from "@/zirca/graphics";
import { ExifOrientation } from "@/zirca/math/ExifOrientation";
import { createTimeUUID } from "@/zirca/uuid";
import { AbstractBlobPicture } from "./AbstractBlobPicture";
import { release } from "./images";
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
  /** Saves the time for a digest of the file, which else becomes the picture's id. */
  readonly skipHash?: boolean;
  readonly statistics?: PictureStatistics;
}

interface ImageFacts {
  readonly width: number;
  readonly height: number;
  readonly orientation: ExifOrientation;
  readonly date: Date | null;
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

/** A file that the user picked in the browser's file chooser. */
@picture("html5")
export class Html5Picture extends AbstractBlobPicture {
  constructor(
    private file: File,
    width: number,
    height: number,
    date: Date,
    private readonly lastModified: number,
    orientation: ExifOrientation,
    id: string | null = null,
  ) {
    const { name, size, type } = file;
    super(id ?? getFileId(file), name, size, width, height, date, type, orientation);
  }

  static async create(
    file: File,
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
      async () => new Uint8Array(await readFileAsArrayBuffer(file)),
    );
    const facts = await measure("metadataReading", () => readFacts(data));
    const id = skipHash
      ? null
      : await measure("checksumCalculation", () => LocalPicture.createHash(data));
    const { width, height, orientation } = facts;
    const date = facts.date ?? new Date(file.lastModified || Date.now());
    return new Html5Picture(file, width, height, date, file.lastModified, orientation, id);
  }

  async update(): Promise<boolean> {
    if (this.file.lastModified !== this.lastModified) {
      throw new UnsupportedOperationError("Html5 file changes not implemented yet");
    }
    return false;
  }

  override async optimize(options: OptimizeOptions): Promise<void> {
    const { type } = this.file;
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
    this.file = optimized;
    this.onChange.emit(this);
  }

  async getBlob(): Promise<File> {
    return this.file;
  }

  getFile(): File {
    return this.file;
  }

  clone(): Html5Picture {
    return new Html5Picture(
      this.file,
      this.getWidth(true),
      this.getHeight(true),
      this.getCreationDate(),
      this.lastModified,
      this.orientation,
      this.getId(),
    );
  }
}

async function readFacts(data: Bytes): Promise<ImageFacts> {
  try {
    const image = createEncodedImage(data);
    return {
      width: image.getWidth(),
      height: image.getHeight(),
      orientation: image.getExifOrientation(),
      date: image.getCreationDate(),
    };
  } catch (error) {
    // The browser shows more kinds of files than we can read, upright already.
    const image = await createImageBitmapLike(data).catch(() => {
      throw error;
    });
    const size = getImageSize(image);
    release(image);
    const [width, height] = [size.getWidth(), size.getHeight()];
    return { width, height, orientation: ExifOrientation.UNDEFINED, date: null };
  }
}
