/*
 * Checks what the shared runtime base does on start, on connectivity events, with local fonts and
 * for client information, through a bare subclass whose services are a mock. The tests run against
 * the real document, window and font registry, so those carry state from one test to the next.
 * Event listeners made by `listen` hang on one abort signal, which is renewed after each test.
 */
import { afterEach, describe, expect, it, vi } from "vitest";
import { FatalError } from "@/nuvel/core/errors";
import { fontRegistry } from "@/nuvel/core/fonts";
import { Runtime } from "../core/runtime";
import { AbstractRuntime } from "./abstract-runtime";
import type { LocalFont } from "./local-fonts";

class TestRuntime extends AbstractRuntime {
  /**
   * Null stands for a runtime without local font support; an empty list means support with no
   * fonts to offer.
   */
  constructor(private readonly fonts: readonly LocalFont[] | null = null) {
    super("test", { appUpdateCheckSupported: true });
  }

  /**
   * A field, so each runtime gets its own mock, and public, so that tests can reach it.
   */
  override createServices = vi.fn(async () => {});
  /**
   * With `declare` no field is emitted here; a real one could overwrite the `false` that the base
   * class sets.
   */
  declare offlineModeForced: boolean;

  override hasLocalFonts(): boolean {
    return this.fonts !== null;
  }

  override getLocalFonts(): Promise<readonly LocalFont[]> {
    return Promise.resolve(this.fonts!);
  }
}

/** Notes the named events of the document from now on. */
function listen(): string[] {
  const heard: string[] = [];
  for (const type of ["qemRuntimeReady", "qemRuntimeInitializationFailed"]) {
    document.addEventListener(
      type,
      (event) => heard.push(`${type} ${(event as CustomEvent).detail.runtime.getId()}`),
      { signal: listeners.signal },
    );
  }
  return heard;
}
let listeners = new AbortController();

afterEach(() => {
  // Aborting removes the listeners of the finished test; a used signal can't be reset, hence the
  // new controller.
  listeners.abort();
  listeners = new AbortController();
  vi.restoreAllMocks();
});

describe("starting", () => {
  it("happens once, and says so", async () => {
    const heard = listen();
    const runtime = new TestRuntime();
    // Two calls overlap and a third follows after completion, which covers both the pending and
    // the settled promise.
    await Promise.all([runtime.initialize(), runtime.initialize()]);
    await runtime.initialize();
    expect(runtime.createServices).toHaveBeenCalledOnce();
    expect(heard).toEqual(["qemRuntimeReady test"]);
  });

  it("can be tried again when a service failed, of which nobody else hears", async () => {
    const heard = listen();
    const runtime = new TestRuntime();
    // Rejects the first call alone; the second start falls back to the empty implementation.
    runtime.createServices.mockRejectedValueOnce(new Error("no disk"));
    await expect(runtime.initialize()).rejects.toThrow("no disk");
    expect(heard).toEqual([]);
    await runtime.initialize();
    expect(heard).toEqual(["qemRuntimeReady test"]);
  });

  it("reports when the news itself fails", async () => {
    const heard = listen();
    // The ready event throws here, while the failure event that follows uses the real dispatch
    // again and is heard.
    vi.spyOn(document, "dispatchEvent").mockImplementationOnce(() => {
      throw new Error("frozen");
    });
    const failure = await new TestRuntime().initialize().catch((error) => error);
    expect(failure).toBeInstanceOf(FatalError);
    expect(failure.message).toBe("Initialization of QEM runtime 'test' failed.Error: frozen");
    expect(heard).toEqual(["qemRuntimeInitializationFailed test"]);
  });
});

it("passes connectivity on once, wherever it is reported", () => {
  const runtime = new TestRuntime();
  const states: boolean[] = [];
  runtime.onOnlineStateChange().add((online) => states.push(online));
  window.dispatchEvent(new Event("offline"));
  document.dispatchEvent(new Event("online"));
  // This one bubbles, so the document and the window listener both get the same event object, yet
  // it counts once.
  document.dispatchEvent(new Event("offline", { bubbles: true }));
  expect(states).toEqual([false, true, false]);
  runtime.offlineModeForced = true;
  // Forced offline mode swallows the event, so the count stays at 3.
  document.dispatchEvent(new Event("online", { bubbles: true }));
  expect(states).toHaveLength(3);
});

it.each([
  ["none", "NONE"],
  ["ethernet", "ETHERNET"],
  ["wifi", "WIFI"],
  ["4g", "CELL"],
  ["cellular", "CELL"],
  ["wimax", "UNKNOWN"],
])("takes a connection of type %s for %s", (type, expected) => {
  const runtime = new TestRuntime();
  // The class is derived through `getConnectionType`, so stubbing that method is enough to choose
  // the case.
  vi.spyOn(runtime, "getConnectionType").mockReturnValue(type);
  const listener = vi.fn();
  runtime.onConnectionClassChange().add(listener);
  window.dispatchEvent(new Event("networkconnection"));
  expect(listener).toHaveBeenCalledWith(expected);
});

describe("fonts of the device", () => {
  const getFaces = () => {
    const style = document.getElementById(Runtime.LOCAL_FONTS_STYLE_ELEMENT_ID);
    // Reads the rules back from the browser's own parser, which drops a rule that is not well
    // formed.
    return [...((style as HTMLStyleElement).sheet?.cssRules ?? [])] as CSSFontFaceRule[];
  };

  it("replace the fonts on offer", async () => {
    const name = 'Quote " and \\';
    const url = 'data:font/ttf,"';
    await new TestRuntime([
      { name, displayName: { c: "Citation" }, bold: true, italic: false, url },
      { name, bold: false, italic: true, url },
      { name: "Installed", bold: false, italic: false },
    ]).initialize();
    // Three entries give two families, as the first two share a name.
    const [quoted, installed] = fontRegistry.getFonts();
    expect(quoted?.getLocalizedName()).toBe("Citation");
    // Bold and italic come from separate files, which doesn't add up to a bold italic style.
    expect([quoted?.hasBold(), quoted?.hasItalic(), quoted?.hasBoldItalic()]).toEqual([
      true,
      true,
      false,
    ]);
    expect(installed?.isWebFont()).toBe(true);
    // The family name comes back as a quoted string, and JSON undoes the escapes of the quote and
    // the backslash.
    const styles = getFaces().map(({ style }) => [
      JSON.parse(style.getPropertyValue("font-family")),
      style.getPropertyValue("font-weight"),
      style.getPropertyValue("font-style"),
    ]);
    expect(styles).toEqual([
      [name, "bold", "normal"],
      [name, "normal", "italic"],
    ]);
  });

  it("leave the style sheet alone when there are none", async () => {
    await new TestRuntime([{ name: "A", bold: false, italic: false, url: "a.ttf" }]).initialize();
    await new TestRuntime([]).initialize();
    // An empty list still clears the registry but returns before the style element is touched, so
    // the face of "A" stays.
    expect(fontRegistry.getFonts()).toEqual([]);
    expect(getFaces()).toHaveLength(1);
  });

  it("never stop the start", async () => {
    const runtime = new TestRuntime([]);
    vi.spyOn(runtime, "getLocalFonts").mockRejectedValue(new Error("unreadable"));
    await expect(runtime.initialize()).resolves.toBeUndefined();
  });
});

it("describes the client, and lets the application know better", async () => {
  const runtime = new TestRuntime();
  const plain = await runtime.getPublicClientInfo();
  expect(plain.browserName).toContain("Chrom");
  expect(plain.toObject()).toMatchObject({ runtime: "test", userAgent: navigator.userAgent });

  const application = {
    OSName: "Haiku",
    runtime: "phone",
    // A getter that throws must end as an empty text, without spoiling the other fields.
    get device(): string {
      throw new Error("not yet known");
    },
  };
  vi.stubGlobal("vrxApp", application);
  const info = await runtime.getPublicClientInfo();
  expect(info).toMatchObject({ osName: "Haiku", runtime: "phone", deviceType: "", locale: "" });
  vi.unstubAllGlobals();
});
