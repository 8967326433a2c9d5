import type {
  FileArea,
  FormFields,
  InstalledFont,
  OfflineData,
  Reservations,
} from "../common/container";

type OnError = (error: unknown) => void;

/** An operation that takes its arguments, then a callback for its values and one for its failure. */
export type Operation<Args extends unknown[], Values extends unknown[] = []> = (
  ...args: [...Args, onSuccess: (...values: Values) => void, onError: OnError]
) => void;

/** A module whose operations take callbacks in place of returning promises. */
export type WithCallbacks<Module> = {
  readonly [Name in keyof Module]: Module[Name] extends (
    ...args: infer Args
  ) => Promise<infer Value>
    ? Operation<Args, [Value]>
    : never;
};

/** The container sends some flags as texts. */
export type Flag = boolean | "true" | "false";

export interface OSXFolderRecord {
  readonly id: string;
  readonly name: string;
  readonly icon: string | null;
  readonly removable?: Flag;
}

export interface OSXPictureRecord {
  readonly id: string;
  readonly name: string;
  readonly mimeType: string;
  readonly filesize: number;
  readonly dimensionX: number;
  readonly dimensionY: number;
  readonly exifDate: number | null;
  readonly orientation: number;
  readonly lastModified: number;
}

export type OSXItem =
  | ({ readonly type: "folder" } & OSXFolderRecord)
  | ({ readonly type: "picture" } & OSXPictureRecord);

export interface SliceInfo {
  readonly sliceCount?: number;
  readonly isLast?: Flag;
  readonly wasAborted?: Flag;
}

type Text = [html: string, width: number, height: number];

/** The global `_osx`. */
export interface OSXContainer {
  readonly general: {
    readonly addCloseRequestHandler: Operation<[handler: () => void]>;
    showNotification(message: string, duration: number, kind: "toast"): void;
    /** 0 is upright, 1 wide. */
    enforceOrientation(orientation: 0 | 1): void;
    logError(text: string): void;
    quit(restart: boolean): void;
    updateApplication(): void;
  };
  readonly notifications: {
    registerCallback(callback: () => void, name: string): void;
    postNotification(name: string): void;
  };
  readonly picture: {
    readonly getRootFolders: Operation<[], [readonly OSXFolderRecord[]]>;
    readonly getPictureCount: Operation<[folderId: string], [number]>;
    /** Succeeds once for each slice. */
    readonly getItems: Operation<[folderId: string], [readonly OSXItem[], SliceInfo]>;
    /** These three resolve with the URL of a file. */
    readonly loadImage: Operation<[id: string, size: number], [string]>;
    readonly loadUnscaledImage: Operation<[id: string, asFile: boolean], [string]>;
    readonly prepareUpload: Operation<[id: string, size: number], [string]>;
    readonly importPicture: Operation<
      [url: string, options: object, context: string],
      [OSXPictureRecord]
    >;
    readonly retainPicture: Operation<[id: string, context: string], [unknown]>;
    readonly releasePicture: Operation<[id: string, context: string], [unknown]>;
  };
  readonly file: {
    readonly uploadFile: Operation<
      [
        fileUrl: string,
        url: string,
        fields: FormFields,
        onProgress: (uploaded: number, total: number) => void,
      ],
      [unknown]
    >;
  };
  readonly text: {
    readonly renderPreviewHTML: Operation<
      [...Text, size: number, isSpine: boolean],
      [{ readonly isClipped: boolean; readonly url: string }]
    >;
    readonly renderHTML: Operation<
      [...Text, dpi: number, isSpine: boolean],
      [{ readonly url: string }]
    >;
    readonly listFonts: Operation<[], [readonly InstalledFont[]]>;
  };
  readonly webview: {
    /** Succeeds with the last URL; fails with 0 when the user has closed it. */
    readonly open: Operation<
      [url: string, pattern: string, width: number, height: number],
      [string]
    >;
  };
  readonly update: {
    readonly updateFileList: Operation<[fileMapUrl: string], [size: number, timestamp: number]>;
    /** Step 0 downloads, step 1 installs. */
    readonly updateMissingFiles: Operation<
      [url: string, onProgress: (fraction: number, step: number) => void],
      [unknown]
    >;
    cancelCurrentRequest(): void;
  };
  readonly project: {
    readonly readProjectExport: Operation<
      [ownerId: string],
      [
        title: string,
        projectJson: string,
        metaJson: string,
        pictures: readonly OSXPictureRecord[],
        pictureIdMap: Readonly<Record<string, string>>,
      ]
    >;
    /** Resolves with the name of the file. */
    readonly writeProjectExport: Operation<
      [title: string, projectJson: string, metaJson: string, pictureIds: readonly string[]],
      [string]
    >;
  };
  /** Only where the application runs as an extension of the system's photo library. */
  readonly projectExtension?: {
    readonly getPictures: Operation<[], [readonly (readonly OSXPictureRecord[])[]]>;
    readonly loadProjectData: Operation<[], [string | null]>;
    readonly saveProjectData: Operation<[json: string], [unknown]>;
  };
  readonly files: WithCallbacks<FileArea>;
  readonly reservations: WithCallbacks<Reservations>;
  readonly offlineData: WithCallbacks<OfflineData>;
}

/** `NoError` is what a dialog fails with when the user has cancelled it. */
export const ErrorCode = { NoError: 0 } as const;

export function osx(): OSXContainer {
  const { _osx } = globalThis as { _osx?: OSXContainer };
  if (!_osx) throw new nuvel.IllegalStateError("The macOS container is missing");
  return _osx;
}

export const isSet = (flag: Flag | undefined): boolean => flag === true || flag === "true";

/** The container fails with bare codes and texts. */
export function rejectWrapper(reject: (error: unknown) => void): OnError {
  return (error) => reject(error instanceof Error ? error : new nuvel.FatalError(String(error)));
}

/** The promise of an operation's first value: `ask((done, fail) => osx().x.y(argument, done, fail))`. */
export function ask<Value>(
  call: (onSuccess: (value: Value) => void, onError: OnError) => void,
): Promise<Value> {
  return new Promise((resolve, reject) => call(resolve, rejectWrapper(reject)));
}

/** The module with promises in place of its callbacks. */
export function withPromises<Module extends object>(module: WithCallbacks<Module>): Module {
  const operations = Object.entries<(...args: unknown[]) => void>(module as Record<string, never>);
  const promised = operations.map(([name, operation]) => [
    name,
    (...args: unknown[]) => ask((done, fail) => operation.call(module, ...args, done, fail)),
  ]);
  return Object.fromEntries(promised);
}
