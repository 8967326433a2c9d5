import { describe, expect, it, vi } from "vitest";
import roboto from "@/fonts/node_modules/@expo-google-fonts/roboto/400Regular/Roboto_400Regular.ttf?url";
import { FontFamily } from "@/zirca/font/FontFamily";
import { FontFile } from "@/zirca/font/FontFile";
import { FontStyle } from "@/zirca/font/FontStyle";
import { URI } from "@/zirca/URI";
import { createTestFont } from "../testing/font";
import { DocumentLayout } from "../text/DocumentLayout";
import { TextDocument } from "../text/TextDocument";
import { TextStyle } from "../text/TextStyle";
import {
  FontMetrics,
  getFontMetrics,
  hasFontFamilyMetrics,
  hasFontMetrics,
  loadFontFamilyMetrics,
  loadFontMetrics,
} from "./FontMetrics";

const createFamily = (...uris: string[]) =>
  new FontFamily(
    "Metrics",
    uris.map((uri, index) => new FontFile(URI.fromString(uri), new FontStyle(100 * (index + 1)))),
  );

describe("loading a font", () => {
  it("fetches a file once, also for a second font of it", async () => {
    const fetch = vi.spyOn(globalThis, "fetch");
    const uri = createTestFont().getFile().getURI().toString();
    const [font] = createFamily(uri).getFonts();
    expect(() => getFontMetrics(font)).toThrow(`Font metrics not loaded yet for font '${uri}'`);

    const [metrics, same] = await Promise.all([loadFontMetrics(font), loadFontMetrics(font)]);
    expect(same).toBe(metrics);
    expect(getFontMetrics(font)).toBe(metrics);
    expect(await loadFontMetrics(createFamily(uri).getFonts()[0])).toBe(metrics);
    expect(fetch).toHaveBeenCalledTimes(1);
    fetch.mockRestore();
  });

  it("stops a family at the first failure", async () => {
    const good = () => createTestFont().getFile().getURI().toString();
    const broken = URL.createObjectURL(new Blob(["no font"]));
    const family = createFamily(good(), broken, good());
    await expect(loadFontFamilyMetrics(family)).rejects.toThrow(
      `Unable to load the font from "${broken}": `,
    );
    expect(family.getFonts().map(hasFontMetrics)).toEqual([true, false, false]);
    expect(hasFontFamilyMetrics(family)).toBe(false);
    expect(hasFontFamilyMetrics(createFamily())).toBe(true);
  });
});

describe("a measured text", () => {
  it("is as wide as its outline reaches, with kerning", async () => {
    const metrics = await FontMetrics.fromURI(URI.fromString(new URL(roboto, location.href).href));
    const width = metrics.getAdvanceWidth("AVA", 100);
    const letters = 2 * metrics.getAdvanceWidth("A", 100) + metrics.getAdvanceWidth("V", 100);
    const kerning = metrics.getKerningValue("A", "V", 100) + metrics.getKerningValue("V", "A", 100);
    expect(kerning).toBeLessThan(-1);
    expect(width).toBeCloseTo(letters + kerning);
    const getRight = (text: string) => metrics.getPath(text, 100).getBounds().getRight();
    expect(getRight("AVA") - getRight("A")).toBeCloseTo(width - metrics.getAdvanceWidth("A", 100));
    expect(metrics.getAscender(12)).toBeGreaterThan(10);
    expect(metrics.getDescender(12)).toBeLessThan(-2);
  });

  it.each([
    ["a narrow space", "Noël\u202f!", "Noël !"],
    ["a soft hyphen", "co\xadop", "coop"],
    ["a joiner and a variant's mark", "a\u2060b\ufe0f", "ab"],
  ])("shows no box for %s", async (_, text, drawn) => {
    const metrics = await FontMetrics.fromURI(URI.fromString(new URL(roboto, location.href).href));
    expect(metrics.getAdvanceWidth(text, 100)).toBe(metrics.getAdvanceWidth(drawn, 100));
    expect(metrics.getPath(text, 100)).toEqual(metrics.getPath(drawn, 100));
  });

  // Stored designs must keep their lines. When this fails after an upgrade of the parser or of the
  // font files, the upgrade would break them anew.
  it("breaks as it always did", async () => {
    const [font] = createFamily(new URL(roboto, location.href).href).getFonts();
    const document = TextDocument.fromPlainText(
      "Every office affords fifty-five flowers, AVAILABLE To You – Tomáš’ fjord café, “Wolfgang’s” Übergröße: 1,234.50 € for all of it.",
    );
    document.setStyle(new TextStyle(font, 12));
    await document.loadFontMetrics();
    const [block] = new DocumentLayout(document, 150).getBlockLayouts();
    expect(block.getLineLayouts().map((line) => [line.getText(), line.getActualWidth()])).toEqual([
      ["Every office affords fifty-", 131.109375],
      ["five flowers, AVAILABLE To ", 144.251953125],
      ["You – Tomáš’ fjord café, ", 129.310546875],
      ["“Wolfgang’s” Übergröße: ", 129.767578125],
      ["1,234.50 € for all of it.", 116.0859375],
    ]);
  });
});
