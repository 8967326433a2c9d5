import { CancelToken } from "@/zirca/async";
import { UnsupportedOperationError } from "@/zirca/errors";
import { fromCancelablePromise, toCancelablePromise } from "./cancelablePromises";
import { LegacyPicture, type UploadProgress } from "./LegacyPicture";

/** Stands for the file's checksum: the server then checks none. */
const NO_CHECKSUM = "NOCHECK";

/** Uploads pictures for the older platform library, and can do nothing else. */
export class LegacyFileSystem extends nuvel.Object {
  private static instance: LegacyFileSystem | null = null;

  private readonly prepareStarted = new nuvel.ListenerList<unknown>();
  private readonly prepareFinished = new nuvel.ListenerList<unknown>();

  static getInstance(): LegacyFileSystem {
    LegacyFileSystem.instance ??= new LegacyFileSystem();
    return LegacyFileSystem.instance;
  }

  onPrepareStarted(): nuvel.ListenerList<unknown> {
    return this.prepareStarted;
  }

  onPrepareFinished(): nuvel.ListenerList<unknown> {
    return this.prepareFinished;
  }

  isInitialized(): boolean {
    return true;
  }

  init(success: () => void, _error?: (reason: unknown) => void): void {
    success();
  }

  getFileSelector(): never {
    throw new UnsupportedOperationError("Not supported");
  }

  createFile(_data?: unknown): never {
    throw new UnsupportedOperationError("Not supported");
  }

  createPicture(_data?: unknown): never {
    throw new UnsupportedOperationError("Not supported");
  }

  regenerate(): void {}

  isHierarchical(): boolean {
    return false;
  }

  /** The parameters are sent with the file; the upload's token and checksum are added to them. */
  upload(
    file: object,
    params: Record<string, string> = {},
    progress?: (progress: UploadProgress) => void,
  ): nuvel.CancelablePromise<void> {
    const { token, cancel } = CancelToken.source();
    return toCancelablePromise(uploadPicture(file, params, progress, token), token, cancel);
  }
}

async function uploadPicture(
  file: object,
  params: Record<string, string>,
  progress: ((progress: UploadProgress) => void) | undefined,
  cancelToken: CancelToken,
): Promise<void> {
  if (!(file instanceof LegacyPicture))
    throw new UnsupportedOperationError("Unsupported file type");
  if (!file.isOnDevice()) return;

  const registration = await qem.io.Upload.register();
  cancelToken.throwIfRequested();
  params["uploadToken"] = registration.getToken();
  params["checksum"] = NO_CHECKSUM;
  const transfer = file.upload(params, progress, null, registration.getUploadUrl());
  try {
    await fromCancelablePromise(transfer, cancelToken);
  } catch (error) {
    // The customer is told. Ordering once more without another photo takes the smaller copy.
    if (error instanceof nuvel.io.FileNotFoundException) file.dropSource();
    throw error;
  }
  // Once more after a failure, since whoever tries the upload again would send the file a second time.
  file.replace(await registration.loadPicture().catch(() => registration.loadPicture()));
}
