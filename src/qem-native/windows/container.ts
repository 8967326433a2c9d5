import type {
  FileArea,
  FormFields,
  InstalledFont,
  OfflineData,
  Reservations,
} from "../common/container";

type Names<Name extends string> = Readonly<Record<Name, string>>;
type Text = [html: string, width: number, height: number];

export interface WindowsFolderRecord {
  readonly id: string;
  readonly displayName: string;
  readonly icon?: string | null;
  readonly type: string;
}

/** Its dates are texts. */
export interface WindowsPictureRecord {
  readonly id: string;
  readonly displayName: string;
  readonly mimeType: string;
  readonly fileSize: number;
  readonly dimension: { readonly width: number; readonly height: number };
  readonly lastModified?: string;
  readonly exif?: {
    readonly orientation?: number;
    readonly dateTaken?: string;
    readonly thumbnailUri?: string;
  };
}

export interface TransferState {
  readonly status: string;
  readonly progress?: { readonly worked?: number; readonly total?: number };
  readonly error?: { readonly message?: string };
  readonly additionalInfo?: { readonly pictureId?: string };
}

export interface WindowsProjectExport {
  readonly projectType?: string;
  readonly filename: string;
  readonly projectJson: string;
  readonly metaJson: string;
  readonly pictureIdMap: Readonly<Record<string, string>>;
  readonly pictureMetadata?: { readonly pictures: readonly WindowsPictureRecord[] };
}

/** The global `_win32`. A failure carries its `ErrorCode` in `code`, that of a popup its `reason`. */
export interface WindowsContainer {
  readonly ErrorCode: Names<"UPDATE_ABORTED" | "READ_PROJECT_EXPORT_CANCELLED">;
  readonly general: {
    addCloseRequestHandler(handler: () => void): Promise<void>;
    getInfo(): Promise<{
      readonly app?: { readonly version?: string };
      readonly os?: { readonly arch?: string; readonly family?: string; readonly name?: string };
      readonly offlineData?: { readonly updated?: string };
    }>;
    quit(restart: boolean): Promise<void>;
  };
  readonly picture: {
    /** The contents of a virtual folder keep the container's order. */
    readonly FolderType: Names<"FOLDER" | "VIRTUAL_FOLDER">;
    findRootFolders(): Promise<readonly WindowsFolderRecord[]>;
    findChildElements(
      folderId: string,
      onChunk: (chunk: {
        readonly folders: readonly WindowsFolderRecord[];
        readonly pictures: readonly WindowsPictureRecord[];
      }) => void,
      onCount: (count: { readonly pictureCount: number }) => void,
    ): Promise<void>;
    getPicture(id: string): Promise<WindowsPictureRecord>;
    getImageUrl(id: string, size: number): Promise<string>;
    reservePicture(id: string, context: string): Promise<void>;
    releasePicture(id: string, context: string): Promise<void>;
  };
  readonly transfer: {
    readonly Status: Names<"ONGOING" | "FINISHED" | "CANCELED" | "FAILED">;
    preparePictureUpload(
      id: string,
      size: number | null,
      url: string,
      fields: FormFields,
      isPngAllowed: boolean,
    ): Promise<string>;
    prepareTextImageUpload(
      ...args: [...Text, dpi: number, url: string, fields: FormFields]
    ): Promise<{ readonly transferId: string }>;
    prepareRemotePictureDownload(url: string, context: string): Promise<string>;
    addTransferListener(listener: (state: TransferState) => void, id: string): Promise<void>;
    startTransfer(id: string): Promise<void>;
    cancelTransfer(id: string): Promise<void>;
  };
  readonly text: {
    renderTextImageThumbnail(...args: [...Text, size: number]): Promise<{
      readonly uri: string;
      readonly overflow: boolean;
      readonly unreadableCharacters?: readonly string[];
    }>;
    listWebFonts(): Promise<readonly InstalledFont[]>;
  };
  readonly update: {
    prepareUpdate(
      fileMapUrl: string,
    ): Promise<{ readonly timestamp: Date | string; readonly updateSize: number }>;
    /** Step 0 downloads, the others install. */
    performUpdate(
      url: string,
      onProgress: (state: { readonly progress: number; readonly step: number }) => void,
    ): Promise<{ readonly appRestartRequired: boolean }>;
    abortUpdate(): Promise<void>;
  };
  readonly popup: {
    readonly CloseSuccessReason: Names<"CLOSE_CALLED" | "CLOSED_BY_TRIGGER">;
    readonly CloseErrorReason: Names<"POPUP_CLOSED_BY_USER">;
    openPopup(
      url: string,
      pattern: string,
      width: number,
      height: number,
    ): Promise<{ readonly reason: string; readonly url?: string }>;
  };
  readonly projects: {
    readProjectExport(ownerId: string): Promise<WindowsProjectExport>;
    /** Both resolve with the name of the file. */
    writeProjectExport(
      title: string,
      projectJson: string,
      metaJson: string,
      pictureIds: readonly string[],
    ): Promise<string>;
    writeTenzoProjectExport(name: string, id: string): Promise<string>;
  };
  readonly files: FileArea;
  readonly reservations: Reservations;
  readonly offlineData: OfflineData;
}

export function win32(): WindowsContainer {
  const { _win32 } = globalThis as { _win32?: WindowsContainer };
  if (!_win32) throw new nuvel.IllegalStateError("The Windows container is missing");
  return _win32;
}

export function hasCode(error: unknown, name: keyof WindowsContainer["ErrorCode"]): boolean {
  return (error as { code?: unknown } | null)?.code === win32().ErrorCode[name];
}

/** Starts a transfer and ends with it. The listener comes first: a short transfer may end at once. */
export function runTransfer(
  id: string,
  onProgress: (state: TransferState) => void = () => {},
): Promise<TransferState> {
  const { transfer } = win32();
  const { ONGOING, FINISHED, CANCELED, FAILED } = transfer.Status;
  return new Promise((resolve, reject) => {
    const listener = (state: TransferState) => {
      if (state.status === ONGOING) onProgress(state);
      else if (state.status === FINISHED) resolve(state);
      else if (state.status === CANCELED || state.status === FAILED) {
        reject(
          new nuvel.FatalError(state.error?.message || "_win32 transfer error without message"),
        );
      }
    };
    transfer
      .addTransferListener(listener, id)
      .then(() => transfer.startTransfer(id))
      .catch(reject);
  });
}
