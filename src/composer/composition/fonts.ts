import { hasFontMetrics, loadFontMetrics } from "@/duvane/font/FontMetrics";
import { sleep } from "@/zirca/async";
import { type Font, getDefaultFont } from "@/zirca/font/Font";
import type { Composition } from "./Composition";
import type { PageLayoutGroup } from "./layout/PageLayoutGroup";
import { TextElementLayout } from "./layout/TextElementLayout";

/** Milliseconds after which nobody waits any longer for a font that doesn't come. */
const PATIENCE = 3000;

/**
 * A text is sized when it is changed, laid out or converted, and only with its font's measures: these come
 * first. A font that can't be had is told where its text is drawn.
 */
export function loadFonts(composition: Composition): Promise<void> {
  const documents = composition.getTextElements().map((element) => element.getDocument());
  return load(documents.flatMap((document) => [...(document?.getFonts() ?? [])]));
}

/** The font of the texts that layouts add. */
export async function loadDefaultFont(): Promise<void> {
  let font: Font;
  try {
    font = getDefaultFont();
  } catch {
    return; // The application sets one while it starts.
  }
  await load([font]);
}

export function loadLayoutFonts(groups: readonly PageLayoutGroup[]): Promise<void> {
  const slots = groups
    .flatMap((group) => group.getLayouts())
    .flatMap((layout) => layout.getAllElementLayouts());
  return load(slots.flatMap((slot) => (slot instanceof TextElementLayout && slot.getFont()) || []));
}

async function load(fonts: readonly Font[]): Promise<void> {
  const missing = fonts.filter((font) => !hasFontMetrics(font));
  if (missing.length === 0) return;
  await Promise.race([Promise.allSettled(missing.map(loadFontMetrics)), sleep(PATIENCE)]);
}
