import { CancelablePromise } from "../core/async/cancelable-promise";
import { IOError } from "../core/errors";
import { register } from "../core/registry";
import { message } from "../core/text/messages";
import type { FileProgress } from "./files";
import { limitSilence } from "./limit-silence";

/** What the server tells about a refused upload. */
export interface UploadErrorData {
  readonly type?: string;
  readonly message?: string;
  readonly responseStatus: number;
}

/** An upload that did not arrive or that the server did not take. */
export class UploadError extends IOError {
  static {
    register(this, "nuvel.io.UploadError");
  }

  private errorData: UploadErrorData | null = null;

  static fromResponse(fileName: string, status: number, answer: unknown): UploadError {
    const { error: data } = (answer ?? {}) as { error?: Omit<UploadErrorData, "responseStatus"> };
    const text = message("nuvel.io.refusedUpload", fileName, data?.message ?? "");
    const error = new UploadError(text.trim());
    error.errorData = { ...data, responseStatus: status };
    return error;
  }

  /** Null when no answer came. */
  getErrorData(): UploadErrorData | null {
    return this.errorData;
  }
}

/** Posts a file as a form and resolves with the server's answer. Cancelling stops the transfer. */
export function postFile(
  url: string,
  fields: Readonly<Record<string, string>>,
  data: Blob,
  fileName: string,
  onProgress: (progress: FileProgress) => void,
): CancelablePromise<unknown> {
  return new CancelablePromise((resolve, reject) => {
    const form = new FormData();
    for (const [name, value] of Object.entries(fields)) {
      form.append(name, value);
    }
    // The server reads the fields first and then the file as it comes.
    form.append("file", data, fileName);

    const request = new XMLHttpRequest();
    request.open("POST", url);
    request.upload.onprogress = ({ loaded }) => {
      // The form around the file counts, too.
      onProgress({ uploaded: Math.min(loaded, data.size), total: data.size });
    };
    request.onload = () => {
      const answer = parse(request.responseText);
      if (request.status === 200) {
        resolve(answer);
      } else {
        reject(UploadError.fromResponse(fileName, request.status, answer));
      }
    };
    request.onerror = () => reject(new UploadError(`Unable to upload ${fileName}: no connection`));
    request.ontimeout = request.onerror;
    limitSilence(request, request.upload);
    request.send(form);

    return (confirm) => {
      request.onabort = confirm;
      request.abort();
    };
  });
}

/** Not every answer is JSON. */
function parse(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return text;
  }
}
