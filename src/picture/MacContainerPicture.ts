import { createEncodedImage } from "@/imaging";
import { decodeBase64 } from "@/zirca/base64";
import type { ExifOrientation } from "@/zirca/math/ExifOrientation";
import { AbstractBlobPicture } from "./AbstractBlobPicture";
import { turnUpright } from "./images";

/** A file that the user chose in the container's dialog. */
export interface MacContainerFile {
  readonly name: string;
  /** In bytes. */
  readonly size: number;
  /** The media type. */
  readonly type: string;
  readonly path: string;
  /** In milliseconds. */
  readonly lastModified: number;
}

/** Reads a file of the container as Base64. */
export type MacContainerFileReader = (path: string) => Promise<string>;

/** What the macOS container offers for files. */
interface MacContainerFileSystem {
  openFileSelection?(
    extensions: readonly string[],
    multiple: boolean,
    success: (files?: readonly MacContainerFile[] | null) => void,
    failure: (code: number) => void,
  ): void;
  readBinary(
    path: string,
    success: (text: string) => void,
    failure: (error: unknown) => void,
  ): void;
}

interface MacContainerWindow {
  readonly _osx?: { readonly file?: MacContainerFileSystem };
  readonly vrxApp?: { readonly platform?: string };
}

function getFileSystem(): MacContainerFileSystem | undefined {
  return (globalThis as MacContainerWindow)._osx?.file;
}

export function macContainerPictureAvailable(): boolean {
  const { vrxApp } = globalThis as MacContainerWindow;
  return typeof getFileSystem()?.openFileSelection === "function" && vrxApp?.platform === "osx";
}

/** Opens the container's dialog. Closing it chooses nothing. */
export function selectMacContainerFiles(multiple = false): Promise<readonly MacContainerFile[]> {
  return new Promise((resolve, reject) => {
    const fileSystem = getFileSystem();
    if (!fileSystem?.openFileSelection) {
      throw new Error("No MacContainer file implementation available");
    }
    fileSystem.openFileSelection(
      ["png", "jpg", "jpeg"],
      multiple,
      (files) => resolve(files ?? []),
      (code) => {
        if (code > 0) reject(new Error(`Could not read MacContainer file. Error code: ${code}`));
        else resolve([]);
      },
    );
  });
}

function readNatively(path: string): Promise<string> {
  return new Promise((resolve, reject) => {
    const fileSystem = getFileSystem();
    if (!fileSystem) throw new Error("No MacContainer file implementation available");
    fileSystem.readBinary(path, resolve, reject);
  });
}

/** A file outside the browser's reach, which the macOS container reads anew at each use. */
export class MacContainerPicture extends AbstractBlobPicture {
  constructor(
    name: string,
    size: number,
    width: number,
    height: number,
    date: Date,
    orientation: ExifOrientation,
    mimeType: string,
    private readonly path: string,
    private readonly fileReader: MacContainerFileReader | null = null,
  ) {
    super(path, name, size, width, height, date, mimeType, orientation);
  }

  static async create(
    file: MacContainerFile,
    customFileReader: MacContainerFileReader | null = null,
  ): Promise<MacContainerPicture> {
    const { name, size, type, path, lastModified } = file;
    const text = await (customFileReader ?? readNatively)(path);
    const image = createEncodedImage(MacContainerPicture.convertBase64ToBinary(text));
    const upright = await turnUpright(image);
    return new MacContainerPicture(
      name,
      size,
      upright.getWidth(),
      upright.getHeight(),
      image.getCreationDate() ?? new Date(lastModified || Date.now()),
      upright.getExifOrientation(),
      type,
      path,
      customFileReader,
    );
  }

  static convertBase64ToBinary(text: string): Uint8Array<ArrayBuffer> {
    return decodeBase64(text);
  }

  async readFile(): Promise<Uint8Array<ArrayBuffer>> {
    const text = await (this.fileReader ?? readNatively)(this.path);
    return MacContainerPicture.convertBase64ToBinary(text);
  }

  /** A file, so that an upload names it. */
  async getBlob(): Promise<File> {
    const image = await turnUpright(createEncodedImage(await this.readFile()));
    return new File([image.getData()], this.getName(), { type: this.getMimeType() });
  }

  async update(): Promise<boolean> {
    return false;
  }

  clone(): MacContainerPicture {
    return new MacContainerPicture(
      this.getName(),
      this.getFileSize(),
      this.getWidth(true),
      this.getHeight(true),
      this.getCreationDate(),
      this.orientation,
      this.getMimeType(),
      this.path,
      this.fileReader,
    );
  }
}
