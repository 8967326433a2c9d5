/** Anything that `new` may be called on, abstract classes included. */
export type Constructor<T = object> = abstract new (...args: never[]) => T;

/**
 * The classes that stored and received data may name, by their dotted names. The platform's own
 * errors are among them, so that a stored `RangeError` comes back as one.
 */
const classes = new Map<string, Constructor>(
  [Error, EvalError, RangeError, ReferenceError, SyntaxError, TypeError, URIError].map((cls) => [
    cls.name,
    cls,
  ]),
);

/** Publishes a class under its dotted name. The name is a literal because builds shorten class names. */
export function register(cls: Constructor, displayName: string): void {
  Object.defineProperty(cls, "displayName", { value: displayName, configurable: true });
  classes.set(displayName, cls);
}

/** The class registered under a dotted name. */
export function getObjectByName(name: string): Constructor | undefined {
  return classes.get(name);
}

/** The dotted name of a class, or of its nearest registered base class. */
export function getDisplayName(cls: object): string {
  const { displayName, name } = cls as { displayName?: string; name?: string };
  return displayName ?? name ?? "";
}
