import { ConfigurationError } from "./errors";
import { toFloat, toInt } from "./math";
import { register } from "./registry";

const STORAGE_PREFIX = "nuvel.config:";

type Conversion<T> = (value: unknown) => T | undefined;

const asBoolean: Conversion<boolean> = (value) => {
  if (typeof value === "string") {
    return { true: true, false: false, "1": true, "0": false }[value.trim().toLowerCase()];
  }
  return Boolean(value);
};
const asFloat: Conversion<number> = (value) => {
  const number = toFloat(value);
  return Number.isNaN(number) ? undefined : number;
};
const asInt: Conversion<number> = (value) => {
  const number = toInt(value);
  return Number.isNaN(number) ? undefined : number;
};
const asString: Conversion<string> = (value) => String(value);
const asStrings: Conversion<string[]> = (value) => [value].flat().map(String);

/**
 * The settings of the older libraries under dotted keys. Every reader names the type and the default
 * at its call. Null counts as no value.
 */
export class Config {
  static {
    register(this, "nuvel.Config");
  }

  constructor(
    private readonly values: Map<string, unknown> = new Map(),
    private readonly prefix = "",
  ) {}

  hasValue(key: string): boolean {
    return this.values.has(this.prefix + key);
  }

  getValue<T = unknown>(key: string, defaultValue?: T): T {
    return (this.values.get(this.prefix + key) ?? defaultValue) as T;
  }

  getBoolean(key: string, defaultValue?: boolean): boolean {
    return this.require(key, this.read(key, asBoolean) ?? defaultValue);
  }

  getInt(key: string, defaultValue?: number): number {
    return this.require(key, this.read(key, asInt) ?? defaultValue);
  }

  getFloat(key: string, defaultValue?: number): number {
    return this.require(key, this.read(key, asFloat) ?? defaultValue);
  }

  getString(key: string, defaultValue?: string): string {
    return this.require(key, this.read(key, asString) ?? defaultValue);
  }

  getStrings(key: string, defaultValue?: readonly string[]): readonly string[] {
    return this.require(key, this.read(key, asStrings) ?? defaultValue);
  }

  getOptBoolean(key: string, defaultValue: boolean | null = null): boolean | null {
    return this.read(key, asBoolean) ?? defaultValue;
  }

  getOptInt(key: string, defaultValue: number | null = null): number | null {
    return this.read(key, asInt) ?? defaultValue;
  }

  getOptFloat(key: string, defaultValue: number | null = null): number | null {
    return this.read(key, asFloat) ?? defaultValue;
  }

  getOptString(key: string, defaultValue: string | null = null): string | null {
    return this.read(key, asString) ?? defaultValue;
  }

  /** With `persist` the value is there again after a restart. */
  setValue(key: string, value: unknown, persist = false): void {
    const fullKey = this.prefix + key;
    if (value === null || value === undefined) {
      this.values.delete(fullKey);
    } else {
      this.values.set(fullKey, value);
    }
    if (persist) {
      store(fullKey, value);
    }
  }

  /** A view in which every key stands for the prefix, a dot and the key. */
  getSubConfig(prefix: string): Config {
    return new Config(this.values, `${this.prefix}${prefix}.`);
  }

  /** A registry that starts with the values persisted earlier. */
  static load(): Config {
    return new Config(readStored());
  }

  /** A setting that someone mistyped must not stop the reader: its default applies. */
  private read<T>(key: string, convert: Conversion<T>): T | undefined {
    const value = this.getValue(key);
    if (value === undefined) {
      return undefined;
    }
    const converted = convert(value);
    if (converted === undefined) {
      console.warn("Unusable value %o of the setting %s", value, this.prefix + key);
    }
    return converted;
  }

  private require<T>(key: string, value: T | undefined): T {
    if (value === undefined) {
      throw new ConfigurationError(`No value for the setting ${this.prefix}${key}`);
    }
    return value;
  }
}

function store(key: string, value: unknown): void {
  try {
    if (value === null || value === undefined) {
      localStorage.removeItem(STORAGE_PREFIX + key);
    } else {
      localStorage.setItem(STORAGE_PREFIX + key, JSON.stringify(value));
    }
  } catch (error) {
    console.warn("Unable to keep the setting %s for the next start: %o", key, error);
  }
}

function readStored(): Map<string, unknown> {
  const values = new Map<string, unknown>();
  try {
    for (const [name, text] of Object.entries(localStorage)) {
      if (name.startsWith(STORAGE_PREFIX)) {
        const key = name.slice(STORAGE_PREFIX.length);
        try {
          values.set(key, JSON.parse(text));
        } catch (error) {
          console.warn("Ignoring the damaged stored setting %s: %o", key, error);
        }
      }
    }
  } catch (error) {
    console.warn("The stored settings cannot be read: %o", error);
  }
  return values;
}

export const config = Config.load();

/** The URL of a packaged resource file such as "qem/composer/tiles.png". */
export function resource(path: string): string {
  const base = config.getString("scriptResources", "");
  return base ? `${base.replace(/\/$/, "")}/${path}` : path;
}
