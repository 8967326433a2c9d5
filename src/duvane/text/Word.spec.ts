/*
 * Checks with a real font that splitting a word into two fragments changes neither its measures
 * nor, within a small tolerance, its pixels. The font's metrics are loaded before anything is
 * measured; then the same text is built whole and in parts.
 */
import { expect, it } from "vitest";
import roboto from "@/fonts/node_modules/@expo-google-fonts/roboto/400Regular/Roboto_400Regular.ttf?url";
import { FontFamily } from "@/zirca/font/FontFamily";
import { FontFile } from "@/zirca/font/FontFile";
import { FontStyle } from "@/zirca/font/FontStyle";
import { URI } from "@/zirca/URI";
import { loadFontMetrics } from "../font/FontMetrics";
import { TextFragment } from "./TextFragment";
import { TextStyle } from "./TextStyle";
import { Word, WordFragment } from "./Word";

it("is as wide and drawn alike in two fragments as in one", async () => {
  const uri = URI.fromString(new URL(roboto, location.href).href);
  const [font] = new FontFamily("Word", [new FontFile(uri, FontStyle.REGULAR)]).getFonts();
  await loadFontMetrics(font);
  const word = (...texts: string[]) =>
    new Word(
      texts.map((text) => new WordFragment(new TextFragment(text, new TextStyle(font, 100)))),
    );

  const whole = word("WAVE \n");
  // A and V are a commonly kerned pair, so a joint that left kerning out would show in the widths.
  const parted = word("WA", "VE \n");
  expect(parted.getWidth()).toBeCloseTo(whole.getWidth());
  expect(parted.getAdvanceWidth()).toBeCloseTo(whole.getAdvanceWidth());
  expect(parted.getBounds().getWidth()).toBeCloseTo(whole.getBounds().getWidth());
  expect(whole.getAdvanceWidth() - whole.getWidth()).toBeCloseTo(word(" ").getAdvanceWidth());
  expect(word(" ").getWidth()).toBe(0);
  // The space and the line break count towards the length, 4 + 2 = 6, while the end index stops
  // after the E.
  expect(whole.getLength()).toBe(6);
  expect(whole.getEndIndex()).toBe(4);

  const inkOf = (drawn: Word) => {
    const context = new OffscreenCanvas(300, 100).getContext("2d")!;
    // Words are drawn from their baseline, which at y = 0 would put the letters above the canvas.
    context.translate(0, 90);
    drawn.draw(context);
    return context.getImageData(0, 0, 300, 100).data;
  };
  const [ink, partedInk] = [inkOf(whole), inkOf(parted)];
  // Two blank canvases would match as well, so some ink has to be there.
  expect(ink.some((channel) => channel === 255)).toBe(true);
  // Smooth edges differ a little.
  expect(ink.every((channel, index) => Math.abs(channel - partedInk[index]) < 16)).toBe(true);
});
