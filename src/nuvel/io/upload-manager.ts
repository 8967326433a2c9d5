import { CancelablePromise, type Reject } from "../core/async/cancelable-promise";
import { config } from "../core/config";
import { queue } from "../core/defer";
import { IllegalArgumentError } from "../core/errors";
import { register } from "../core/registry";
import type { FileProgress, NuvelFile, UploadParameters } from "./files";

/** Counts of a batch, in bytes and files. */
export interface BatchProgress {
  readonly fileUploaded: number;
  readonly fileTotal: number;
  /** Of the whole batch. */
  readonly uploaded: number;
  readonly fileIndex: number;
  readonly fileCount: number;
  readonly file: NuvelFile;
}

interface Entry {
  readonly file: NuvelFile;
  readonly parameters: UploadParameters;
}

interface Batch {
  /** Those still to be uploaded. */
  readonly entries: Entry[];
  readonly resolve: () => void;
  readonly reject: Reject;
  readonly onProgress: (progress: BatchProgress) => void;
  progress: BatchProgress | null;
  /** Set as soon as the batch is to stop. */
  confirmCancel: (() => void) | null;
}

/** The server will never take the file: there is no point in trying again. */
const UNSUPPORTED_FORMAT = "uploadFileUnsupportedFormat";

/** Uploads batches of files, one file at a time. */
export class UploadManager {
  static {
    register(this, "nuvel.io.UploadManager");
  }

  /** How often each file waits or uploads: a repeated one may do so more than once. */
  private readonly pending = new Map<string, number>();
  private readonly uploaded = new Set<string>();
  private readonly batches: Batch[] = [];
  private running: Batch | null = null;
  private currentUpload: PromiseLike<unknown> | null = null;

  /**
   * Resolves when every file is up. A file that fails rejects the promise, and the others go on; so
   * does one that is refused because it was uploaded before or is about to be.
   */
  upload(
    files: readonly NuvelFile[],
    parameters: readonly UploadParameters[] = [],
    onProgress: (progress: BatchProgress) => void = () => {},
    allowRepeat = false,
  ): CancelablePromise<void> {
    return new CancelablePromise((resolve, reject) => {
      const entries: Entry[] = [];
      files.forEach((file, i) => {
        const refusal = allowRepeat ? null : this.getRefusal(file.getId());
        if (refusal) {
          reject(new IllegalArgumentError(refusal));
        } else {
          entries.push({ file, parameters: parameters[i] ?? {} });
          this.hold(file);
        }
      });
      const batch: Batch = {
        entries,
        resolve,
        reject,
        onProgress,
        progress: null,
        confirmCancel: null,
      };
      this.batches.push(batch);
      queue(this.run, this);
      return (confirm) => this.cancel(batch, confirm);
    });
  }

  private getRefusal(id: string): string | null {
    if (this.pending.has(id)) {
      return `file with id ${id} is already in the upload queue`;
    }
    if (this.uploaded.has(id)) {
      return `file with id ${id} has been uploaded to the server already`;
    }
    return null;
  }

  private hold(file: NuvelFile): void {
    this.pending.set(file.getId(), (this.pending.get(file.getId()) ?? 0) + 1);
  }

  private release(file: NuvelFile): void {
    const count = (this.pending.get(file.getId()) ?? 0) - 1;
    if (count > 0) {
      this.pending.set(file.getId(), count);
    } else {
      this.pending.delete(file.getId());
    }
  }

  private cancel(batch: Batch, confirm: () => void): void {
    batch.confirmCancel = confirm;
    if (batch !== this.running) {
      this.batches.splice(this.batches.indexOf(batch), 1);
      this.drop(batch, confirm);
    } else if (this.currentUpload instanceof CancelablePromise) {
      void this.currentUpload.cancel();
    }
  }

  /** What was not uploaded may be tried again later. */
  private drop(batch: Batch, confirm: () => void): void {
    for (const { file } of batch.entries.splice(0)) {
      this.release(file);
    }
    confirm();
  }

  private async run(): Promise<void> {
    while (!this.running) {
      const batch = this.batches.shift();
      if (!batch) {
        return;
      }
      this.running = batch;
      await this.runBatch(batch);
      this.running = null;
    }
  }

  private async runBatch(batch: Batch): Promise<void> {
    for (let entry = batch.entries.shift(); entry; entry = batch.entries.shift()) {
      const { file } = entry;
      try {
        file.onProgress().trigger(0);
        await this.uploadWithRetries(entry, batch);
        this.uploaded.add(file.getId());
        file.onProgress().trigger(file.getSize());
      } catch (error) {
        if (!batch.confirmCancel) {
          batch.reject(error);
        } else if (batch.entries.length === 0) {
          batch.confirmCancel();
        }
      } finally {
        this.release(file);
      }
      if (batch.confirmCancel && batch.entries.length > 0) {
        this.drop(batch, batch.confirmCancel);
        return;
      }
    }
    batch.resolve();
  }

  private async uploadWithRetries({ file, parameters }: Entry, batch: Batch): Promise<void> {
    const maxRetries = config.getInt("nuvel.io.uploadManager.maxRetries", 2);
    for (let retries = 1; ; retries++) {
      try {
        this.currentUpload = file
          .getFileSystem()
          .upload(file, parameters, (progress) => this.report(file, progress, batch));
        await this.currentUpload;
        return;
      } catch (error) {
        const isFinal =
          error === CancelablePromise.PROMISE_CANCELED ||
          batch.confirmCancel ||
          retries > maxRetries ||
          getErrorType(error) === UNSUPPORTED_FORMAT;
        if (isFinal) {
          throw error;
        }
        console.warn(`Retry ${retries}/${maxRetries} of failed upload`, error);
      } finally {
        this.currentUpload = null;
      }
    }
  }

  private report(file: NuvelFile, { uploaded, total }: FileProgress, batch: Batch): void {
    const last = batch.progress;
    const isSame = last?.file === file;
    const uploadedBefore = last
      ? last.uploaded - last.fileUploaded + (isSame ? 0 : last.fileTotal)
      : 0;
    batch.progress = {
      fileUploaded: uploaded,
      fileTotal: total,
      uploaded: uploadedBefore + uploaded,
      fileIndex: last ? last.fileIndex + (isSame ? 0 : 1) : 0,
      fileCount: last?.fileCount ?? batch.entries.length + 1,
      file,
    };
    batch.onProgress(batch.progress);
    file.onProgress().trigger(uploaded);
  }
}

/** Errors of the server tell their type in their data. */
function getErrorType(error: unknown): string | undefined {
  const { getErrorData } = error as { getErrorData?: () => { readonly type?: string } | null };
  return getErrorData?.call(error)?.type;
}

export const uploadManager = new UploadManager();
