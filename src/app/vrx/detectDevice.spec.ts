import { afterEach, describe, expect, it, vi } from "vitest";
import { detectDevice } from "./detectDevice";

interface Device {
  readonly width: number;
  readonly height: number;
  readonly pixelRatio: number;
  readonly system?: string;
}

/** Answers the media queries for another device than the one that runs the test. */
function matchMediaOf({ width, height, pixelRatio }: Device) {
  const holds = (condition: string) => {
    const [name = "", value = ""] = condition.replace(/[()]/g, "").split(": ");
    if (name === "orientation") return value === (width > height ? "landscape" : "portrait");
    const actual = name.includes("width") ? width : pixelRatio;
    const limit = Number.parseFloat(value);
    return name.includes("max-") ? actual <= limit : actual >= limit;
  };
  return (query: string) => ({
    matches: query.split(", ").some((part) => (part.match(/\([^)]*\)/g) ?? []).every(holds)),
  });
}

function emulate(device: Device): void {
  vi.spyOn(navigator, "userAgent", "get").mockReturnValue(`Mozilla/5.0 (${device.system ?? ""})`);
  vi.spyOn(screen, "width", "get").mockReturnValue(device.width);
  vi.spyOn(screen, "height", "get").mockReturnValue(device.height);
  vi.stubGlobal("devicePixelRatio", device.pixelRatio);
  vi.stubGlobal("matchMedia", matchMediaOf(device));
}

const linux = "X11; Linux x86_64";
const windows = "Windows NT 10.0; Win64; x64";

describe("the device", () => {
  afterEach(() => {
    vi.restoreAllMocks();
    vi.unstubAllGlobals();
  });

  it.each([
    ["a wide screen", { width: 1920, height: 1080, pixelRatio: 1, system: linux }, "desktop"],
    ["a tall screen", { width: 1080, height: 1920, pixelRatio: 1, system: linux }, "tablet"],
    [
      "a tall screen of a PC",
      { width: 1080, height: 1920, pixelRatio: 1, system: windows },
      "desktop",
    ],
    ["a small screen", { width: 414, height: 800, pixelRatio: 2, system: linux }, "phone"],
    ["a slightly wider one", { width: 415, height: 800, pixelRatio: 2, system: linux }, "tablet"],
    ["an odd pixel ratio", { width: 400, height: 800, pixelRatio: 1.75, system: linux }, "desktop"],
  ])("of %s", (_, device, expected) => {
    emulate(device);
    expect(detectDevice("universal").device).toBe(expected);
    expect(document.documentElement.className).toBe(`device-${expected}`);
  });

  it.each([
    [720, "phone"],
    [800, "tablet"],
  ])("in the Android container with a width of %i", (width, expected) => {
    emulate({ width, height: 1280, pixelRatio: 2 });
    vi.stubGlobal("garrow", { platformId: "android" });
    expect(detectDevice("universal").device).toBe(expected);
  });

  it("is what the preferences say, else a tablet", () => {
    emulate({ width: 1920, height: 1080, pixelRatio: 1, system: windows });
    expect(detectDevice("phone")).toMatchObject({ device: "phone", OSName: "Windows" });
    expect(detectDevice(undefined).device).toBe("tablet");
  });
});
