import type {
  FileArea,
  FormFields,
  InstalledFont,
  OfflineData,
  Reservations,
} from "../common/container";

export interface PhonePictureRecord {
  readonly id: string;
  readonly name: string;
  readonly mimeType: string;
  readonly size: number;
  readonly width: number;
  readonly height: number;
  readonly exifDate: number | null;
  readonly exifOrientation: number | null;
  readonly lastModified: number;
}

export interface PhoneProgress {
  readonly status: string;
  /** 1 with `totalWorked` 0 while there is no measure. */
  readonly total: number;
  readonly totalWorked: number;
  readonly cancellable?: boolean;
}

type OnProgress = (progress: PhoneProgress) => void;
type Names<Name extends string> = Readonly<Record<Name, string>>;
/** Resolves with the handle of an upload. */
type PrepareUpload = (
  id: string,
  url: string,
  headers: object,
  options: object,
  fields: FormFields,
) => Promise<string>;
type PerformUpdate = (url: string, onProgress: OnProgress) => Promise<{ readonly status: string }>;

/** The global `garrow.phone`. Times are milliseconds since 1970, the sides of texts millimetres. */
export interface PhonePlugins {
  readonly core: {
    getApplicationInfo(): Promise<{
      readonly packageName: string;
      readonly installTs?: number;
      readonly lastUpdateTs?: number;
    }>;
    exitApp(restart: boolean): Promise<void>;
  };
  readonly applicationData: {
    /** Host and port of the project store, without a scheme. */
    getStorageApiBaseUrl(): Promise<string>;
  };
  readonly picture: {
    getFolders(): Promise<
      readonly { readonly id: string; readonly name: string; readonly picCount: number }[]
    >;
    getPictures(folderId: string): Promise<readonly PhonePictureRecord[]>;
    getPicture(id: string): Promise<PhonePictureRecord>;
    getImageUrl(id: string, size: number): Promise<string>;
    /** Uploads send a copy of that size, until `clearUploadCache`. */
    setUploadSize(id: string, size: number): Promise<void>;
    readonly upload: PrepareUpload;
    /** Resolves with the handle of a download. */
    reserveRemotePicture(url: string, context: string): Promise<string>;
    reservePicture(id: string, context: string): Promise<void>;
    releasePicture(id: string, context: string): Promise<void>;
    clearUploadCache(): Promise<void>;
  };
  readonly upload: { start(handle: string, onProgress: OnProgress): Promise<unknown> };
  readonly download: {
    start(handle: string, onProgress: OnProgress): Promise<{ readonly pictureId: string }>;
  };
  readonly text: {
    /** Resolves with the image's URL. */
    renderThumbnailImage(
      html: string,
      width: number,
      height: number,
      size: number,
    ): Promise<string>;
    /** Resolves with the image's id. */
    renderProductionImage(
      html: string,
      width: number,
      height: number,
      dpi: number,
    ): Promise<string>;
    isOverflowing(html: string, width: number, height: number): Promise<boolean>;
    readonly upload: PrepareUpload;
    listFonts(): Promise<readonly InstalledFont[]>;
  };
  readonly update: {
    readonly UpdateStatus: Names<"OK" | "PREPARING" | "APPLYING" | "PREPARED" | "CRITICAL">;
    readonly UpdateProgressStatus: Names<
      "PREPARE" | "REQUEST" | "PROCESS" | "COMPLETE" | "CANCELLED" | "ERROR_CONNECTION"
    >;
    status(): Promise<string>;
    isResumable(): Promise<{ readonly resumable: boolean; readonly timestamp: number | null }>;
    prepare(
      fileMapUrl: string,
      onProgress: OnProgress,
    ): Promise<{
      readonly updateTs: number;
      readonly downloadSize: number;
      readonly notEnoughStorageSpace: boolean;
    }>;
    readonly perform: PerformUpdate;
    readonly performInitialUpdate: PerformUpdate;
    /** The run ends as CANCELLED and keeps what it has. */
    cancel(): Promise<void>;
    rollback(onProgress: OnProgress): Promise<void>;
    clean(): Promise<void>;
  };
  readonly browser: {
    /** Device pixels. Resolves with the URL that matched, or nothing when the user has closed the browser. */
    open(
      url: string,
      trigger: string,
      x: number,
      y: number,
      width: number,
      height: number,
      closable: boolean,
    ): Promise<string | null>;
    close(): Promise<void>;
    openInSystemBrowser(url: string): Promise<void>;
  };
  readonly files: FileArea;
  readonly reservations: Reservations;
  readonly offlineData: OfflineData;
}

/** The container creates its plug-ins only after it has started: ask at every use. */
export function plugins(): PhonePlugins {
  const phone = (globalThis as { garrow?: { phone?: PhonePlugins } }).garrow?.phone;
  if (!phone) throw new nuvel.IllegalStateError("The phone container's plug-ins are missing");
  return phone;
}
