import { Exception, IllegalArgumentError, RuntimeException } from "@/nuvel/core/errors";
import { register } from "@/nuvel/core/registry";
import { UploadError } from "@/nuvel/io/upload-request";
import { type ServerErrorRecord, ServerErrorType } from "../records/session";

/** A request that got no answer: no connection, a time-out, or an abort. */
export class NetworkError extends RuntimeException {
  static {
    register(this, "qem.error.NetworkError");
  }
}

/** Whether an error began with a request that got no answer. */
export function isNetworkFailure(error: unknown): boolean {
  if (error instanceof NetworkError) return true;
  if (error instanceof UploadError) return error.getErrorData() === null;
  return error instanceof Exception && isNetworkFailure(error.getCause());
}

/** What the server told about a failure, with the status of its answer. */
export class ServerErrorData {
  static {
    register(this, "qem.error.ServerErrorData");
  }

  type?: string;
  message?: string;
  stacktrace?: string;
  metaData?: ServerErrorRecord["metaData"];
  code?: string | number;
  responseStatus?: number;
  responseStatusText?: string;

  static fromObject(object: Partial<ServerErrorData>): ServerErrorData {
    const data = new ServerErrorData();
    const { type, message, stacktrace, metaData, code, responseStatus, responseStatusText } =
      object;
    if (type) data.type = type;
    if (message) data.message = message;
    if (stacktrace) data.stacktrace = stacktrace;
    if (metaData) data.metaData = metaData;
    if (code) data.code = code;
    if (responseStatus) data.responseStatus = responseStatus;
    if (responseStatusText) data.responseStatusText = responseStatusText;
    return data;
  }
}

/** A failure that the server described. */
export class ServerException extends RuntimeException {
  static {
    register(this, "qem.error.ServerException");
  }

  constructor(private readonly errorData: ServerErrorData) {
    super(errorData.message);
  }

  getErrorData(): ServerErrorData {
    return this.errorData;
  }

  static override revive(message: string, _cause: unknown, stack: string): ServerException {
    return Object.assign(new this(ServerErrorData.fromObject({ message })), { stack });
  }
}

export interface FieldError {
  readonly field: string;
  readonly message: string;
}

/** Values that the server refused, each with the name of its form field. */
export class ValidationServerError extends ServerException {
  static {
    register(this, "qem.error.ValidationServerError");
  }

  getValidationErrors(): readonly FieldError[] {
    return this.getErrorData().metaData?.validationErrors ?? [];
  }
}

export class NotFoundError extends ServerException {
  static {
    register(this, "qem.error.NotFoundError");
  }
}

export class UnexpectedServerError extends ServerException {
  static {
    register(this, "qem.error.UnexpectedServerError");
  }
}

const classesByType: Readonly<Record<string, typeof ServerException>> = {
  [ServerErrorType.VALIDATION]: ValidationServerError,
  [ServerErrorType.NOT_FOUND]: NotFoundError,
  [ServerErrorType.UNEXPECTED]: UnexpectedServerError,
};

export interface FailedRequest {
  readonly status: number;
  readonly statusText: string;
  readonly responseText: string;
}

/**
 * Whether what was asked for doesn't exist. A lost connection or a failing server doesn't tell, and must take
 * nothing away.
 */
export function isNotFound(error: unknown): boolean {
  if (error instanceof NotFoundError) return true;
  if (error instanceof ServerException) return error.getErrorData().responseStatus === 404;
  if (!(error instanceof Exception)) return false;
  return (error as Partial<FailedRequest>).status === 404 || isNotFound(error.getCause());
}

/** How callers read a failed request when the server has sent JSON of another kind than its errors. */
export interface AnsweredRequest extends FailedRequest {
  readonly responseJSON: unknown;
}

export const ServerErrorFactory = {
  create(data: ServerErrorData): ServerException {
    const ErrorClass = classesByType[data.type ?? ""] ?? ServerException;
    return new ErrorClass(data);
  },

  /** The reason with which a failed request rejects. A rejection without an error is the customer's own "no". */
  createFromXHRError(request: FailedRequest): Exception {
    const { status, statusText, responseText } = request;
    const told = `Status=${statusText} (${status}), Response: ${responseText}`;
    let answer: unknown;
    try {
      answer = JSON.parse(responseText);
    } catch (cause) {
      const error = new IllegalArgumentError(`Can't parse XHR error. ${told}`, cause);
      return Object.assign(error, { status });
    }
    const error = (answer as { readonly error?: ServerErrorRecord } | null)?.error;
    if (!error) {
      const answered: AnsweredRequest = { status, statusText, responseText, responseJSON: answer };
      return Object.assign(new IllegalArgumentError(`Unknown XHR error. ${told}`), answered);
    }
    const data = ServerErrorData.fromObject(error);
    data.responseStatus = status;
    data.responseStatusText = statusText;
    return ServerErrorFactory.create(data);
  },
};
