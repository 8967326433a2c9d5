import { randomBytes } from "node:crypto";
import { crc32 } from "node:zlib";
import { isDecodableSize } from "../../src/nuvel/io/pixel-limit";
import { paths } from "../../src/qem/core/paths";
import { PictureLocation, type ServerPictureRecord } from "../../src/qem/records/pictures";
import { ServerErrorType } from "../../src/qem/records/session";
import type { SizeRecord } from "../../src/qem/records/values";
import { badRequest, Failure, notFound } from "../http/Failure";
import type { Files } from "../storage/Files";
import { RecentBytes } from "../storage/RecentBytes";
import type { Records } from "../storage/Records";
import type { PictureScaler } from "./PictureScaler";
import { type PictureInfo, readPictureInfo } from "./readPictureInfo";

export interface StoredPicture {
  /** Not guessable: whoever knows it may see the picture. */
  readonly id: string;
  readonly title: string;
  readonly mimeType: PictureInfo["mimeType"];
  readonly fileSize: number;
  readonly size: SizeRecord;
  readonly orientation?: number;
  readonly exifDate?: number;
  readonly uploaded: number;
  /** Of the upload that brought it: the client asks for the picture by it. */
  readonly token: string;
}

const newId = () => randomBytes(18).toString("base64url");

/** Tokens that nothing was uploaded to are forgotten after this time. */
const TOKEN_LIFETIME = 24 * 60 * 60 * 1000;

export class Pictures {
  /** Tokens without a file, by the time of their making. A restart forgets them; clients register anew. */
  readonly #open = new Map<string, number>();
  readonly #idsByToken = new Map<string, string>();
  /** Editors ask for the same sizes again and again. */
  readonly #renditions = new RecentBytes(128 * 1024 * 1024);

  constructor(
    private readonly records: Records<StoredPicture>,
    private readonly files: Files,
    private readonly scaler: PictureScaler,
  ) {
    for (const { id, token } of records.values()) this.#idsByToken.set(token, id);
  }

  register(): string {
    for (const [token, since] of this.#open) {
      if (since < Date.now() - TOKEN_LIFETIME) this.#open.delete(token);
    }
    const token = newId();
    this.#open.set(token, Date.now());
    return token;
  }

  async upload(token: string, checksum: string, name: string, bytes: Buffer): Promise<void> {
    const uploadedId = this.#idsByToken.get(token);
    if (uploadedId) {
      // Browsers repeat a request whose answer was lost.
      if ((await this.original(uploadedId)).equals(bytes)) return;
      throw badRequest("This upload has its file already");
    }
    if (!this.#open.has(token)) throw notFound("This upload is not registered");
    const sum = crc32(bytes).toString(16).padStart(8, "0");
    if (checksum !== "NOCHECK" && checksum !== sum) {
      throw badRequest(`The file arrived damaged: its checksum is ${sum}, not ${checksum}`);
    }
    const info = readPictureInfo(bytes);
    if (!info) {
      const message = "Ce fichier n’est pas une photo JPEG, PNG ou WebP.";
      throw new Failure(415, ServerErrorType.UNSUPPORTED_FILE_FORMAT, message);
    }
    const { width, height } = info.size;
    if (!isDecodableSize(width, height)) {
      const message = `Une photo de ${width} × ${height} pixels ne peut pas être utilisée.`;
      throw new Failure(415, ServerErrorType.UNSUPPORTED_FILE_FORMAT, message);
    }
    // From here on the token is used up; a failed write gives it back.
    this.#open.delete(token);
    const id = newId();
    try {
      await this.files.write(id, bytes);
    } catch (error) {
      this.#open.set(token, Date.now());
      throw error;
    }
    await this.records.put(id, {
      id,
      title: name,
      mimeType: info.mimeType,
      fileSize: bytes.length,
      size: info.size,
      uploaded: Date.now(),
      token,
      ...(info.exif?.orientation && { orientation: info.exif.orientation }),
      ...(info.exif?.date && { exifDate: info.exif.date }),
    });
    this.#idsByToken.set(token, id);
  }

  uploaded(token: string): StoredPicture {
    return this.get(this.#idsByToken.get(token) ?? "");
  }

  has(id: string): boolean {
    return this.records.get(id) !== undefined;
  }

  get(id: string): StoredPicture {
    const picture = this.records.get(id);
    if (!picture) throw notFound("Cette photo n’existe plus sur le serveur.");
    return picture;
  }

  async original(id: string): Promise<Buffer> {
    return await this.files.read(this.get(id).id);
  }

  /** The picture fitted into `box`, as it is stored: clients turn it themselves. */
  async rendition(id: string, box: SizeRecord, filters: readonly string[]): Promise<Uint8Array> {
    const key = [id, box.width, box.height, ...filters].join(" ");
    const known = this.#renditions.get(key);
    if (known) return known;
    const made = await this.scaler.fit(await this.original(id), box, filters);
    this.#renditions.set(key, made);
    return made;
  }
}

export function recordOf(picture: StoredPicture, origin: string): ServerPictureRecord {
  const { id, title, mimeType, fileSize, size, orientation, exifDate, uploaded } = picture;
  return {
    id,
    location: PictureLocation.SERVER,
    title,
    fileSize,
    lastModified: uploaded,
    logicalSize: size,
    mimeType,
    url: `${origin}/${paths.pictures.picture(id)}`,
    ...(exifDate !== undefined && { exifDate }),
    ...(orientation !== undefined && { orientation }),
  };
}
