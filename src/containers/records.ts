// What the stand-in and the local server, which is its disk, have agreed on.

const KINDS = ["phone", "osx", "ios", "windows"] as const;
export type ContainerKind = (typeof KINDS)[number];

export function isContainerKind(name: unknown): name is ContainerKind {
  return KINDS.includes(name as ContainerKind);
}

/** The pseudo-host under which the application looks for the project store. */
export const STORE_HOST = "projects.localhost";

/** Times are milliseconds since 1970. */
export interface StoredPhoto {
  /** Its path among the photos. Those below ".kept/" stand in no folder. */
  readonly id: string;
  readonly name: string;
  readonly mimeType: string;
  /** Bytes. */
  readonly size: number;
  readonly width: number;
  readonly height: number;
  /** As EXIF tells it, or 0. */
  readonly orientation: number;
  readonly date: number | null;
  readonly lastModified: number;
}

/** The newest offline data, and its bytes. */
export interface FileMap {
  readonly timestamp: number;
  readonly size: number;
}
