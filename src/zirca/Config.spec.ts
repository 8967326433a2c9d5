/*
 * Checks how a settings section looks up, converts, writes and removes values across its three
 * scopes. Two in-memory storages stand behind the session and application scopes, so the tests can
 * plant a text or see what was written without a browser. The memory of the request scope belongs
 * to the module and outlives a test, which is why the section name changes before each one.
 */
import { beforeEach, describe, expect, it } from "vitest";
import { Config, type ConfigStorage, setApplicationStorage, setSessionStorage } from "./Config";
import { NotFoundError } from "./errors";

const { Scope } = Config;

/** A browser storage whose entries the test can see. */
class MemoryStorage extends Map<string, string> implements ConfigStorage {
  /**
   * A map gives undefined for a missing key, while a browser storage gives null, which the scope
   * test compares with.
   */
  getItem = (key: string) => this.get(key) ?? null;
  setItem = (key: string, text: string) => void this.set(key, text);
  removeItem = (key: string) => void this.delete(key);
}

let session: MemoryStorage;
let application: MemoryStorage;
let config: Config;
let sections = 0;

beforeEach(() => {
  session = new MemoryStorage();
  application = new MemoryStorage();
  setSessionStorage(session);
  setApplicationStorage(application);
  // What was read stays in memory, so every test takes a section of its own.
  sections++;
  config = new Config(`section${sections}`);
});

it("gives the default as it is, and fails without one", () => {
  // 1.5 is not cut to 1, because the converter runs on stored text alone.
  expect(config.getInt("size", 1.5)).toBe(1.5);
  expect(config.getBoolean("on", null)).toBeNull();
  expect(() => config.getSubConfig("filters").getString("on")).toThrow(
    new NotFoundError(
      `No configuration value found for 'section${sections}.filters.on' and no default given`,
    ),
  );
});

describe("a stored text", () => {
  // 4294967297 is 2 ** 32 + 1, and keeping the low 32 bits leaves 1. "abc" becomes NaN first,
  // which the same step turns into 0.
  it.each<[string, "getInt" | "getNumber" | "getBoolean", unknown]>([
    ["12.9", "getInt", 12],
    ["-3.5", "getInt", -3],
    ["abc", "getInt", 0],
    ["4294967297", "getInt", 1],
    ["", "getNumber", 0],
    [" 1e3 ", "getNumber", 1000],
    ["abc", "getNumber", Number.NaN],
    ["true", "getBoolean", true],
    ["TRUE", "getBoolean", false],
  ])("%j read with %s", (text, read, expected) => {
    // Planted in the last place a read looks, so the lookup has to pass the request memory and the
    // session first.
    application.set(config.qualifyKey("key"), text);
    expect(config[read]("key")).toBe(expected);
  });
});

it.each([
  ["REQUEST", [null, null]],
  ["SESSION", ["v", null]],
  ["APPLICATION", ["v", "v"]],
] as const)(
  "writes with the scope %s and brings the value back after a lesser removal",
  (scope, stored) => {
    const key = config.qualifyKey("k");
    config.setString("k", "v", Scope[scope]);
    expect([session.getItem(key), application.getItem(key)]).toEqual(stored);
    // The removal uses the section's default scope, REQUEST, so it drops the remembered copy
    // alone. The read then finds "v" in the session storage, unless the write never went beyond
    // the request.
    expect(config.removeValue("k").getString("k", "gone")).toBe(stored[0] ?? "gone");
    // Null makes this a removal with the scope of the write, which reaches every place that got
    // the value.
    config.setNumber("k", null, Scope[scope]);
    expect([config.getString("k", "gone"), session.size, application.size]).toEqual(["gone", 0, 0]);
  },
);

it("remembers what it read, whatever others store later", () => {
  session.set(config.qualifyKey("k"), "first");
  expect(config.getString("k")).toBe("first");
  session.set(config.qualifyKey("k"), "second");
  expect(config.getString("k")).toBe("first");
});

it("keeps objects as JSON", () => {
  config.setSerializable("size", { toJSON: () => ({ width: 2 }) });
  expect(config.getString("size")).toBe('{"width":2}');
  expect(config.getSerializable("size", (json) => [json])).toEqual([{ width: 2 }]);
});
