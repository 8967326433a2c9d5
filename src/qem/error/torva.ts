import { config } from "@/nuvel/core/config";
import { Exception } from "@/nuvel/core/errors";
import { register } from "@/nuvel/core/registry";
import { post } from "../core/ajax";
import { paths } from "../core/paths";
import { ServerErrorData } from "../core/server-errors";
import { toPlainCause, type UncaughtError } from "./uncaught-error";

/** A report as the error log server takes it. */
export interface ErrorReport {
  readonly uuid: string;
  readonly type: string;
  readonly message: string;
  readonly url: string;
  readonly line: number;
  readonly column: number;
  readonly stacktrace: string;
  /** ISO 8601, in UTC. */
  readonly errorTime: string;
  readonly failedXHRCount: string;
  readonly code: string;
  readonly context: string;
  readonly clientInfo?: Readonly<Record<string, string>>;
  readonly cause?: object;
}

/** The error log server, which may be another than the platform server. */
export class TorvaLogServer {
  static {
    register(this, "qem.error.TorvaLogServer");
  }

  async sendErrors(errors: readonly UncaughtError[]): Promise<void> {
    const baseUrl = config.getString("qem.error.torvaBaseUrl").replace(/\/$/, "");
    const reports = errors.map((error) => this.convert(error));
    await post(`${baseUrl}/${paths.session.errors}`, reports, { withCredentials: false });
  }

  convert(error: UncaughtError): ErrorReport {
    const clientInfo = error.getClientInfo();
    const cause = error.getCause();
    return {
      uuid: error.getId(),
      type: error.getName() || "UNKNOWN",
      message: error.getMessage(),
      url: error.getUrl(),
      line: error.getLine(),
      column: error.getColumn(),
      stacktrace: error.getStack(),
      errorTime: new Date(error.getTimeStamp()).toISOString(),
      failedXHRCount: String(error.getFailedXHRCount()),
      code: error.getHash(),
      context: `${error.getContext().toLowerCase()}_error`,
      ...(clientInfo && {
        clientInfo: Object.fromEntries(
          Object.entries(clientInfo).map(([key, value]) => [
            key.replaceAll(".", "_"),
            String(value ?? ""),
          ]),
        ),
      }),
      ...(cause != null && { cause: convertCause(cause) }),
    };
  }
}

function convertCause(cause: NonNullable<unknown>): object {
  if (cause instanceof Exception) return toPlainCause(cause) as object;
  if (cause instanceof Error) {
    const { name, message, stack = "" } = cause;
    return { name, message, stack };
  }
  if (cause instanceof ServerErrorData) {
    const { type, responseStatus, code, message, stacktrace, metaData } = cause;
    return {
      // The log server knows this spelling.
      name: `${type?.toUpperCase() ?? "UKNOWN"} SERVER ERROR`,
      status: String(responseStatus ?? ""),
      code: code ?? "",
      message: message ?? "",
      stack: stacktrace ?? "",
      ...(metaData && { data: stringify(metaData) }),
    };
  }
  const data = typeof cause === "object" && { data: stringify(cause) };
  return { name: "UNKNOWN", message: String(cause), ...data };
}

function stringify(value: object): string {
  try {
    return JSON.stringify(value);
  } catch (failure) {
    console.warn("Can't stringify object:", value, failure);
    return `Can't stringify object: ${value}`;
  }
}
