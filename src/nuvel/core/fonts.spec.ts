/*
 * Checks which fonts a registry offers and in what order, for defined fonts and for web fonts
 * without a definition. Each test gets its own registry, so the shared one stays untouched.
 */
import { beforeEach, describe, expect, it, vi } from "vitest";
import { FontDef, FontRegistry } from "./fonts";
import { LocalizedString } from "./text/localized-string";

describe("the fonts on offer", () => {
  let registry: FontRegistry;
  const names = () => registry.getFonts().map((font) => font.getName());
  beforeEach(() => {
    registry = new FontRegistry();
  });

  it("follow the filter and, when asked, the alphabet of their displayed names", () => {
    const warn = vi.spyOn(console, "warn").mockImplementation(() => {});
    registry.registerFont(new FontDef("A", 1, new LocalizedString({ c: "Zebra" })));
    registry.registerFont(new FontDef("B"));
    registry.registerFont(new FontDef("C"));
    // C is registered but drops out, while the unregistered Z stays in the list and is skipped
    // with a warning when the fonts are read.
    registry.filterFonts(["A", "B", "Z"]);
    expect(names()).toEqual(["A", "B"]);
    registry.setSortOrder(FontRegistry.SORTORDER_ALPHABETIC);
    // A is displayed as "Zebra" and moves behind B, which has no displayed name and is sorted by
    // its own.
    expect(names()).toEqual(["B", "A"]);
    // One warning for each of the two calls of names since the filter was set.
    expect(warn.mock.calls).toEqual([
      ["Font not found or not registered: Z"],
      ["Font not found or not registered: Z"],
    ]);
    warn.mockRestore();
  });

  it("include web fonts that have no definition until they are unregistered", () => {
    registry.registerWebFont("Roboto");
    expect(names()).toEqual(["Roboto"]);
    expect(registry.getFont("Roboto")?.hasBoldItalic()).toBe(true);
    registry.unregisterWebFont("Roboto");
    expect(names()).toEqual([]);
    expect(registry.getFont("Roboto")).toBeNull();
  });
});
