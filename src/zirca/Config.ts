import { NotFoundError } from "./errors";
import { expose } from "./expose";

/** Where a value is kept. Each scope includes the ones before it, so their order is part of the rule. */
export const Scope = { REQUEST: 1, SESSION: 2, APPLICATION: 3 } as const;
export type Scope = (typeof Scope)[keyof typeof Scope];

export type ConfigStorage = Pick<Storage, "getItem" | "setItem" | "removeItem">;

const requestStorage = new Map<string, string>();
let sessionStorage = platformStorage("sessionStorage");
let applicationStorage = platformStorage("localStorage");

function platformStorage(name: "sessionStorage" | "localStorage"): ConfigStorage | null {
  try {
    return globalThis[name] ?? null;
  } catch {
    // Merely reading the property throws where the user has blocked site data.
    return null;
  }
}

/** Replaces what backs the session scope, for every section. */
export function setSessionStorage(storage: ConfigStorage | null): void {
  sessionStorage = storage;
}

/** Replaces what backs the application scope, for every section. */
export function setApplicationStorage(storage: ConfigStorage | null): void {
  applicationStorage = storage;
}

/**
 * A section of the settings: a view of all keys that begin with its name and a dot. Once a value has
 * been read or written, later reads don't see changes that others make in the browser's storage.
 */
@expose("zirca.Config")
export class Config {
  static readonly Scope = Scope;

  constructor(
    private readonly ns: string | null = null,
    private readonly defaultScope: Scope = Scope.REQUEST,
  ) {}

  getSubConfig(ns: string, defaultScope: Scope = this.defaultScope): Config {
    return new Config(this.qualifyKey(ns), defaultScope);
  }

  qualifyKey(key: string): string {
    return this.ns ? `${this.ns}.${key}` : key;
  }

  /** The default, null included, comes back as it was given. Without one, a missing key fails. */
  getValue<T, Default = never>(
    key: string,
    converter: (text: string) => T,
    defaultValue?: Default,
  ): T | Default {
    const qualifiedKey = this.qualifyKey(key);
    const text = read(qualifiedKey);
    if (text !== null) return converter(text);
    if (defaultValue !== undefined) return defaultValue;
    throw new NotFoundError(
      `No configuration value found for '${qualifiedKey}' and no default given`,
    );
  }

  /** Null removes the key. */
  setValue<T>(
    key: string,
    value: T | null | undefined,
    converter: (value: T) => string,
    scope: Scope = this.defaultScope,
  ): this {
    if (value === null || value === undefined) return this.removeValue(key, scope);

    const qualifiedKey = this.qualifyKey(key);
    const text = converter(value);
    requestStorage.set(qualifiedKey, text);
    if (scope >= Scope.SESSION) sessionStorage?.setItem(qualifiedKey, text);
    if (scope >= Scope.APPLICATION) applicationStorage?.setItem(qualifiedKey, text);
    return this;
  }

  /** A value that was written with a higher scope stays there, and the next read finds it again. */
  removeValue(key: string, scope: Scope = this.defaultScope): this {
    const qualifiedKey = this.qualifyKey(key);
    requestStorage.delete(qualifiedKey);
    if (scope >= Scope.SESSION) sessionStorage?.removeItem(qualifiedKey);
    if (scope >= Scope.APPLICATION) applicationStorage?.removeItem(qualifiedKey);
    return this;
  }

  getString<Default = never>(key: string, defaultValue?: Default): string | Default {
    return this.getValue(key, String, defaultValue);
  }

  setString(key: string, value: string | null | undefined, scope?: Scope): this {
    return this.setValue(key, value, String, scope);
  }

  getNumber<Default = never>(key: string, defaultValue?: Default): number | Default {
    return this.getValue(key, Number, defaultValue);
  }

  setNumber(key: string, value: number | null | undefined, scope?: Scope): this {
    return this.setValue(key, value, String, scope);
  }

  getInt<Default = never>(key: string, defaultValue?: Default): number | Default {
    return this.getValue(key, toInt, defaultValue);
  }

  setInt(key: string, value: number | null | undefined, scope?: Scope): this {
    return this.setValue(key, value, (number) => String(toInt(number)), scope);
  }

  getBoolean<Default = never>(key: string, defaultValue?: Default): boolean | Default {
    return this.getValue(key, (text) => text === "true", defaultValue);
  }

  setBoolean(key: string, value: boolean | null | undefined, scope?: Scope): this {
    return this.setValue(key, value, String, scope);
  }

  getSerializable<T, Default = never>(
    key: string,
    deserializer: (json: unknown) => T,
    defaultValue?: Default,
  ): T | Default {
    return this.getValue(key, (text) => deserializer(JSON.parse(text)), defaultValue);
  }

  setSerializable(
    key: string,
    value: { toJSON(): unknown } | null | undefined,
    scope?: Scope,
  ): this {
    return this.setValue(key, value, (object) => JSON.stringify(object.toJSON()), scope);
  }
}

function read(key: string): string | null {
  const known = requestStorage.get(key);
  if (known !== undefined) return known;

  const stored = sessionStorage?.getItem(key) ?? applicationStorage?.getItem(key) ?? null;
  if (stored !== null) requestStorage.set(key, stored);
  return stored;
}

/** Truncates toward zero to 32 bits; what is no number gives 0. */
function toInt(value: string | number): number {
  return Number(value) | 0;
}
