import { type Constructor, getDisplayName, getObjectByName, register } from "./registry";

/** An error as it is stored and sent. */
export interface ErrorRecord {
  readonly name: string;
  readonly message: string;
  readonly stack?: string;
  readonly cause?: unknown;
}

type StoredException = new (message: string, cause: unknown, stack: string) => Exception;

/** The base of all errors of the older libraries. */
export class Exception extends Error {
  static {
    register(this, "nuvel.Exception");
  }

  constructor(message = "", cause: unknown = null, stack?: string) {
    super(message);
    const name = getDisplayName(new.target);
    Object.defineProperty(this, "name", { value: name, configurable: true, writable: true });
    Object.defineProperty(this, "cause", { value: cause, configurable: true, writable: true });
    if (stack === undefined) {
      Error.captureStackTrace?.(this, new.target);
    }
    const text = stack ?? Exception.normalizeStack(this.stack ?? "", name, message);
    Object.defineProperty(this, "stack", { value: text, configurable: true, writable: true });
  }

  getMessage(): string {
    return this.message;
  }

  getCause(): unknown {
    return this.cause;
  }

  getClassName(): string {
    return getDisplayName(this.constructor);
  }

  toObject(): ErrorRecord {
    return {
      name: this.getClassName(),
      message: this.message,
      stack: this.stack,
      cause: errorToObject(this.cause) ?? null,
    };
  }

  /** Makes an error of this class from its stored members. */
  static revive(message: string, cause: unknown, stack: string): Exception {
    return new (this as unknown as StoredException)(message, cause, stack);
  }

  static fromObject(record: ErrorRecord): Exception {
    const isValid =
      /\..*Error$/.test(record?.name) &&
      ["message", "stack", "cause"].every((member) => member in record);
    if (!isValid) {
      throw new IllegalArgumentError("The serialized error object isn't a valid error");
    }
    return reviving(() => {
      const cls = findErrorClass(record.name) as unknown as typeof Exception;
      return cls.revive(record.message, errorFromObject(record.cause), record.stack ?? "");
    });
  }

  /**
   * Brings the stacks of all engines into one form: the error, then lines of "    at place", without
   * the frames in which the error itself was made.
   */
  static normalizeStack(stack: string, name: string, message: string): string {
    if (!stack || !name || !message) {
      return stack;
    }
    let text = stack.trim();
    const header = [`${name}: ${message}`, `Error: ${message}`].find((line) =>
      text.startsWith(line),
    );
    text = header ? text.slice(header.length).replace(/^\n/, "") : text;
    const lines = text.split("\n").map(normalizeFrame);

    const className = name.slice(name.lastIndexOf(".") + 1);
    const isOwnFrame = (line: string) =>
      [name, className].some(
        (own) => line.startsWith(`    at ${own} (`) || line.startsWith(`    at new ${own} (`),
      );
    const first = lines.findIndex(isOwnFrame);
    const caller = first < 0 ? 0 : lines.findIndex((line, i) => i > first && !isOwnFrame(line));
    return [`${name}: ${message}`, ...lines.slice(caller < 0 ? lines.length : caller)].join("\n");
  }
}

function normalizeFrame(line: string): string {
  if (/^ {4}at /.test(line)) {
    return line;
  }
  const indented = /^\s*at\s+(.*)$/.exec(line);
  if (indented) {
    return `    at ${indented[1]}`;
  }
  const named = /^([^@]*)@(.*)$/.exec(line);
  if (named) {
    return named[1] ? `    at ${named[1]} (${named[2]})` : `    at ${named[2]}`;
  }
  return line;
}

function findErrorClass(name: string): Constructor {
  const cls = getObjectByName(name);
  const isError = cls === Error || cls?.prototype instanceof Error;
  if (!cls || !isError) {
    throw new NotFoundError(`No error class named ${name}`);
  }
  return cls;
}

function reviving<T>(revive: () => T): T {
  try {
    return revive();
  } catch (failure) {
    throw new IllegalArgumentError(
      `The serialized error object isn't a valid error: ${failure}`,
      failure,
    );
  }
}

function errorFromObject(value: unknown): unknown {
  if (typeof value !== "object" || value === null || !("name" in value)) {
    return value;
  }
  const { name, message, stack } = value as ErrorRecord;
  if (value instanceof Error || typeof name !== "string" || !name.endsWith("Error")) {
    return value;
  }
  if (name.includes(".")) {
    return Exception.fromObject(value as ErrorRecord);
  }
  if (!("message" in value) || !("stack" in value)) {
    return value;
  }
  return reviving(() => {
    const cls = findErrorClass(name) as unknown as new (message: string) => Error;
    return Object.assign(new cls(message), { stack });
  });
}

function errorToObject(value: unknown): unknown {
  if (value instanceof Exception) {
    return value.toObject();
  }
  if (value instanceof Error) {
    const name = value.name.endsWith("Error") ? value.name : "Error";
    return { name, message: value.message, stack: value.stack };
  }
  return value;
}

/** Errors as plain data and back; other values pass unchanged. */
export const error = { fromObject: errorFromObject, toObject: errorToObject };

export class RuntimeException extends Exception {
  static {
    register(this, "nuvel.RuntimeException");
  }
}

/** A bad argument. */
export class IllegalArgumentError extends RuntimeException {
  static {
    register(this, "nuvel.IllegalArgumentError");
  }
}

/** A call in the wrong state. */
export class IllegalStateError extends RuntimeException {
  static {
    register(this, "nuvel.IllegalStateError");
  }
}

/** An unknown enumeration value. */
export class IllegalEnumError extends RuntimeException {
  static {
    register(this, "nuvel.IllegalEnumError");
  }
}

/** The wrong kind of data. Published as `nuvel.TypeError`. */
export class NuvelTypeError extends RuntimeException {
  static {
    register(this, "nuvel.TypeError");
  }
}

/** A missing element or entry. */
export class NotFoundError extends RuntimeException {
  static {
    register(this, "nuvel.NotFoundError");
  }
}

/** An operation that a class does not offer. */
export class UnsupportedOperationError extends RuntimeException {
  static {
    register(this, "nuvel.UnsupportedOperationError");
  }
}

/** A refused change of a model. */
export class NotAllowedError extends RuntimeException {
  static {
    register(this, "nuvel.NotAllowedError");
  }
}

/** The use of a destroyed object. */
export class AlreadyDestroyedError extends RuntimeException {
  static {
    register(this, "nuvel.AlreadyDestroyedError");
  }
}

/** A bad or missing setting. */
export class ConfigurationError extends RuntimeException {
  static {
    register(this, "nuvel.ConfigurationError");
  }
}

/** A failure that ends an operation. */
export class FatalError extends RuntimeException {
  static {
    register(this, "nuvel.FatalError");
  }
}

/** A file or binary data that cannot be read. */
export class IOError extends RuntimeException {
  static {
    register(this, "nuvel.IOError");
  }
}

/** An image element that failed to load. */
export class ImageLoadError extends RuntimeException {
  static {
    register(this, "nuvel.ImageLoadError");
  }

  constructor(
    private readonly image: HTMLImageElement | null,
    message = "",
    cause: unknown = null,
    stack?: string,
  ) {
    super(message, cause, stack);
  }

  getImage(): HTMLImageElement | null {
    return this.image;
  }

  static override revive(message: string, cause: unknown, stack: string): ImageLoadError {
    return new ImageLoadError(null, message, cause, stack);
  }
}

/** A cached image that could not be loaded. */
export class CachedImageError extends RuntimeException {
  static {
    register(this, "nuvel.CachedImageError");
  }
}
