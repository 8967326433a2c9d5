// What all three containers offer in the same form, each in its own manner of calling.

/** The container's file area; paths are relative to it. */
export interface FileArea {
  write(path: string, text: string): Promise<void>;
  read(path: string): Promise<string>;
  exists(path: string): Promise<boolean>;
  remove(path: string): Promise<void>;
}

export interface ReservedPictureInfo {
  readonly id: string;
  readonly exists: boolean;
}

/** The container keeps a picture for as long as some context reserves it. */
export interface Reservations {
  getInfos(context: string, ids: readonly string[]): Promise<readonly ReservedPictureInfo[]>;
  reserve(context: string, ids: readonly string[]): Promise<void>;
  release(context: string): Promise<void>;
}

export interface OfflineData {
  /** Where the container serves the data; ends in "/". */
  getBaseUrl(): Promise<string>;
  /** Milliseconds since 1970; null before the first data has come. */
  getLastApplied(): Promise<number | null>;
  setLastChecked(time: number): Promise<void>;
}

export interface InstalledFont {
  readonly fontName: string;
  readonly displayName?: Readonly<Record<string, string>> | null;
  readonly url: string;
  readonly supportsRegular: boolean;
  readonly supportsItalic: boolean;
  readonly supportsBold: boolean;
  readonly supportsBoldItalic: boolean;
}

export type FormFields = Readonly<Record<string, string>>;
