import { tryCall } from "@/nuvel/core/defer";
import { Exception, error as errors } from "@/nuvel/core/errors";
import { register } from "@/nuvel/core/registry";
import { crc32 } from "@/nuvel/core/text/string";
import { UUID } from "@/nuvel/core/uuid";

/** What is known about the client, by flat keys. */
export type ClientFacts = Readonly<Record<string, string | number | null | undefined>>;

export interface UncaughtErrorRecord {
  readonly id: string;
  readonly name: string;
  readonly message: string;
  readonly url: string;
  readonly line: number;
  readonly column: number;
  readonly stack: string;
  readonly timeStamp: number;
  readonly failedXHRCount: number;
  readonly hash: string;
  readonly context: string;
  readonly clientInfo: ClientFacts | null;
  readonly cause: unknown;
}

/** The report of an error that nobody has handled. */
export class UncaughtError {
  static {
    register(this, "qem.error.UncaughtError");
  }

  private readonly id: string;
  private readonly hash: string;

  constructor(
    private readonly message: string,
    private readonly url: string,
    private readonly line: number,
    private readonly column: number,
    private readonly cause: unknown,
    /** Milliseconds since 1970. */
    private readonly timeStamp: number,
    private readonly clientInfo: ClientFacts | null = null,
    private readonly context = "",
    id?: string | null,
    private failedXHRCount = 0,
    hash?: string | number | null,
    private readonly name = cause instanceof Error ? cause.name : "",
    private readonly stack = (cause instanceof Error && cause.stack) || "",
  ) {
    this.id = id || UUID.randomUUID();
    this.hash = hash ? String(hash) : getCode(name, message, line, column);
  }

  static fromObject(record: UncaughtErrorRecord): UncaughtError {
    return new UncaughtError(
      record.message,
      record.url,
      record.line,
      record.column,
      tryCall(() => errors.fromObject(record.cause), record.cause),
      record.timeStamp,
      record.clientInfo,
      record.context,
      record.id,
      record.failedXHRCount,
      record.hash,
      record.name,
      record.stack,
    );
  }

  getId(): string {
    return this.id;
  }

  getName(): string {
    return this.name;
  }

  getMessage(): string {
    return this.message;
  }

  getUrl(): string {
    return this.url;
  }

  getLine(): number {
    return this.line;
  }

  getColumn(): number {
    return this.column;
  }

  getStack(): string {
    return this.stack;
  }

  getTimeStamp(): number {
    return this.timeStamp;
  }

  getFailedXHRCount(): number {
    return this.failedXHRCount;
  }

  incFailedXHRCount(): void {
    this.failedXHRCount++;
  }

  /** The code by which the user and the support speak of this error. */
  getHash(): string {
    return this.hash;
  }

  getContext(): string {
    return this.context;
  }

  getClientInfo(): ClientFacts | null {
    return this.clientInfo;
  }

  getCause(): unknown {
    return this.cause;
  }

  toObject(): UncaughtErrorRecord {
    const { id, name, message, url, line, column, stack, timeStamp } = this;
    const { failedXHRCount, hash, context, clientInfo } = this;
    return {
      id,
      name,
      message,
      url,
      line,
      column,
      stack,
      timeStamp,
      failedXHRCount,
      hash,
      context,
      clientInfo,
      cause: toPlainCause(this.cause),
    };
  }

  toString(): string {
    return this.message || this.name;
  }
}

/** The same for the same error, also on other devices. */
function getCode(name: string, message: string, line: number, column: number): string {
  const checksum = crc32(`${name}:${message}:${line}:${column}`);
  return checksum.toString(16).toUpperCase().padStart(8, "0");
}

/** A cause as JSON can hold it. Anything may be thrown, also objects that lead back to themselves. */
export function toPlainCause(cause: unknown): unknown {
  if (cause instanceof Exception) {
    return { ...cause.toObject(), cause: toPlainCause(cause.getCause()) };
  }
  if (cause instanceof Error) return errors.toObject(cause);
  return tryCall(() => JSON.parse(JSON.stringify(cause) ?? "null") as unknown, String(cause));
}
