/**
 * Declares a member that is created on its first read and read-only from then on. A class-level
 * member is created once and shared with subclasses; any other one is created once an object.
 */
export function lazy<Owner, T>(initializer: (this: Owner, owner: Owner) => T) {
  return (target: object, key: string | symbol): void => {
    const isClassLevel = typeof target === "function";

    Object.defineProperty(target, key, {
      configurable: true,
      get(this: object) {
        const owner = isClassLevel ? target : this;
        const value = initializer.call(owner as Owner, owner as Owner);
        Object.defineProperty(owner, key, { value });
        return value;
      },
    });
  };
}
