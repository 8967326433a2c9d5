import type { SizeRecord } from "./values";

export const PictureLocation = { SERVER: 1, REMOTE: 2 } as const;

/** The client takes an uploaded text image for a server's own by this start of its id. */
export const SERVER_TEXT_IMAGE_PREFIX = "server_";

export interface UploadRegistrationRecord {
  readonly token: string;
  /** Null: the server's own upload path. */
  readonly uploadUrl: string | null;
}

export interface ServerPictureRecord {
  readonly id: string;
  readonly location: (typeof PictureLocation)[keyof typeof PictureLocation];
  readonly title: string;
  readonly fileSize: number;
  readonly lastModified: number;
  /** Stored pixels, not turned by the orientation. */
  readonly logicalSize: SizeRecord;
  readonly mimeType: string;
  readonly url: string;
  readonly exifDate?: number;
  readonly transformations?: {
    readonly imageOperation: string;
    readonly physicalSize: SizeRecord;
  };
  readonly groupId?: string;
  readonly recommended?: boolean;
  readonly thumbnails?: unknown;
  /** EXIF orientation, 1 to 8; absent when unknown. */
  readonly orientation?: number;
}

export interface RenderedTextRecord {
  readonly overflow: boolean;
  readonly unrenderableCharacters: readonly string[];
  /** PNG, Base64. */
  readonly image: string;
}
