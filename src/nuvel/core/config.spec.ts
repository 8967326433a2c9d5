import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { Config } from "./config";
import { ConfigurationError } from "./errors";

describe("the settings", () => {
  let config: Config;
  beforeEach(() => {
    config = new Config();
  });
  afterEach(() => localStorage.clear());

  it("are read with the type and default of the reader", () => {
    config.setValue("a", "12.7");
    expect([config.getInt("a"), config.getFloat("a"), config.getString("a")]).toEqual([
      12,
      12.7,
      "12.7",
    ]);
    config.setValue("b", "false");
    expect(config.getBoolean("b", true)).toBe(false);
    expect(config.getStrings("c", ["paperType"])).toEqual(["paperType"]);
    expect(config.getInt("zero", 0)).toBe(0);
  });

  it("raise for a missing key without default, unless it is optional", () => {
    expect(() => config.getInt("a")).toThrow(ConfigurationError);
    expect(config.getOptInt("a")).toBeNull();
  });

  it("are shared with the views of a prefix", () => {
    const errors = config.getSubConfig("qem").getSubConfig("error");
    config.setValue("qem.error.sendOnError", true);
    expect(errors.getBoolean("sendOnError")).toBe(true);
    errors.setValue("context", "vrx");
    expect(config.getString("qem.error.context")).toBe("vrx");
  });

  it("survive a restart with their type when they are persisted", () => {
    config.setValue("snap", true, true);
    config.setValue("grid", { size: 5 }, true);
    config.setValue("passing", 1);
    const restarted = Config.load();
    expect(restarted.getValue("snap")).toBe(true);
    expect(restarted.getValue("grid")).toEqual({ size: 5 });
    expect(restarted.hasValue("passing")).toBe(false);
    restarted.setValue("snap", null, true);
    expect(Config.load().hasValue("snap")).toBe(false);
  });

  it("fall back to the default when a value cannot be used", () => {
    const warn = vi.spyOn(console, "warn").mockImplementation(() => {});
    config.setValue("a", "many");
    expect(config.getInt("a", 5)).toBe(5);
    expect(warn).toHaveBeenCalledOnce();
    warn.mockRestore();
  });
});
