import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { Config } from "@/zirca/Config";
import { SizeMonitor } from "./SizeMonitor";
import { getDevicePixelRatio, onDevicePixelRatioChange } from "./window";

const config = new Config("zirca.ui");
const monitor = SizeMonitor.getInstance();
const ratio = vi.spyOn(window, "devicePixelRatio", "get").mockReturnValue(1);

beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  vi.useRealTimers();
  config.removeValue("SizeMonitor.interval");
  config.removeValue("window.devicePixelRatio");
  ratio.mockReturnValue(1);
});

describe("the size monitor", () => {
  it("checks every watched element once with one timer", () => {
    const first = { checkResize: vi.fn() };
    const second = { checkResize: vi.fn() };
    monitor.watch(first);
    monitor.watch(first);
    monitor.watch(second);
    vi.advanceTimersByTime(250);
    expect(first.checkResize).toHaveBeenCalledOnce();

    monitor.unwatch(first);
    monitor.unwatch(first);
    expect(vi.getTimerCount()).toBe(1);
    vi.advanceTimersByTime(250);
    expect(second.checkResize).toHaveBeenCalledTimes(2);
    expect(first.checkResize).toHaveBeenCalledOnce();
    monitor.unwatch(second);
    expect(vi.getTimerCount()).toBe(0);
  });

  it("leaves out an element that an earlier one unwatches", () => {
    const last = { checkResize: vi.fn() };
    const first = { checkResize: () => monitor.unwatch(last) };
    monitor.watch(first);
    monitor.watch(last);
    monitor.checkResize();
    monitor.unwatch(first);
    expect(last.checkResize).not.toHaveBeenCalled();
  });

  it("shares its timer with the watch of the pixel ratio", () => {
    const element = { checkResize: () => {} };
    const handler = vi.fn();
    monitor.onDevicePixelRatioChange.connect(handler);
    monitor.watch(element);
    expect(vi.getTimerCount()).toBe(1);
    monitor.unwatch(element);
    ratio.mockReturnValue(2);
    vi.advanceTimersByTime(500);
    expect(handler.mock.calls).toEqual([[2]]);
    monitor.onDevicePixelRatioChange.disconnect(handler);
    expect(vi.getTimerCount()).toBe(0);
  });

  it("without an interval waits for the window", () => {
    config.setInt("SizeMonitor.interval", 0);
    const element = { checkResize: vi.fn() };
    monitor.watch(element);
    expect(vi.getTimerCount()).toBe(0);
    window.dispatchEvent(new Event("resize"));
    monitor.unwatch(element);
    expect(element.checkResize).toHaveBeenCalledOnce();
  });

  it("starts and stops its timer in the given context", () => {
    const context = vi.fn((command: () => void) => command());
    monitor.setIntervalContext(context);
    const element = { checkResize: () => {} };
    monitor.watch(element);
    monitor.unwatch(element);
    monitor.setIntervalContext(null);
    expect(context).toHaveBeenCalledTimes(2);
    expect(vi.getTimerCount()).toBe(0);
  });
});

describe("the device pixel ratio", () => {
  it("can be configured, but changes are the platform's", () => {
    const handler = vi.fn();
    onDevicePixelRatioChange.connect(handler);
    config.setNumber("window.devicePixelRatio", 1.5);
    ratio.mockReturnValue(3);
    vi.advanceTimersByTime(600);
    onDevicePixelRatioChange.disconnect(handler);
    expect(getDevicePixelRatio()).toBe(1.5);
    expect(handler.mock.calls).toEqual([[3]]);
    expect(vi.getTimerCount()).toBe(0);
  });

  it("is 1 where the platform reports none", () => {
    ratio.mockReturnValue(0);
    expect(getDevicePixelRatio()).toBe(1);
  });
});
