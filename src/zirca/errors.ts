/**
 * The root of all failures of the application's own packages. Callers tell failures apart by class;
 * there are no error codes.
 */
export class Exception extends Error {
  /** The failure that led to this one, or null. */
  override readonly cause: unknown;

  constructor(message = "", cause: unknown = null) {
    super(message);
    this.cause = cause;
  }
}

/** The base of every named error class. Raise one of those, never this class itself. */
export class RuntimeException extends Exception {}

/**
 * Names an error class. The name is given as text, because a build may rename one of two classes
 * that share a name, and error names appear in logs and reports.
 */
export function error(name: string) {
  return (target: abstract new (...args: never[]) => Exception): void => {
    Object.defineProperty(target.prototype, "name", {
      value: name,
      configurable: true,
      writable: true,
    });
  };
}

/** An argument of the wrong kind, range or form. */
@error("IllegalArgumentError")
export class IllegalArgumentError extends RuntimeException {}

/** An operation called in a state that forbids it. */
@error("IllegalStateError")
export class IllegalStateError extends RuntimeException {}

/** An operation that a class, an element kind or the platform does not support. */
@error("UnsupportedOperationError")
export class UnsupportedOperationError extends RuntimeException {}

/** A missing configuration value, element or entry. */
@error("NotFoundError")
export class NotFoundError extends RuntimeException {}

/** A document, file or resource that failed to load. */
@error("IOError")
export class IOError extends RuntimeException {}

/** Any use of an object after its `destroy`. */
@error("DestroyedError")
export class DestroyedError extends RuntimeException {
  constructor() {
    super("Object is already destroyed");
  }
}
