import { IllegalStateError } from "@/nuvel/core/errors";
import type * as members from "../composition";
import type { View } from "../composition/model/view";
import { loadLateScript } from "./late-script";
import { SharedLoad } from "./shared-load";

// The first script's way to the older design model, which comes with the late script: only its types are imported.

export type { Layout as SmartLayout } from "../arranging/smartpage";
export type {
  Composition,
  CompositionTemplate as ProductDefinition,
  Element,
  ElementType,
  Layer,
  Page,
  PageBackground,
  PictureElement,
  TextElement,
} from "../composition";
export type { CompositionRecord } from "../composition/model/composition";
export type { ElementsByType, LayerRecord } from "../composition/page/layer";
export type { PageRecord } from "../composition/page/page";
export type { PageBackgroundRecord } from "../composition/page/page-background";

export type CompositionModel = typeof members;

let model: CompositionModel | null = null;
let loadFonts: () => Promise<unknown> = async () => {};
const fonts = new SharedLoad<unknown>();

export function provideCompositionModel(provided: CompositionModel): void {
  model = provided;
}

/** Tells how the fonts are registered. A design that is read before would lose those of its texts. */
export function setFontLoader(load: () => Promise<unknown>): void {
  loadFonts = load;
}

export async function loadCompositionModel(): Promise<CompositionModel> {
  await Promise.all([
    model ?? loadLateScript(),
    // Offline, designs open with the fonts of the device.
    fonts.get(loadFonts).catch((error) => console.warn("Unable to load the web fonts:", error)),
  ]);
  return getCompositionModel();
}

/** Null until the late script has run. */
export function getOptCompositionModel(): CompositionModel | null {
  return model;
}

export function getCompositionModel(): CompositionModel {
  if (model) return model;
  throw new IllegalStateError("The design model of the older editor has not been loaded");
}

/** The view without placeholders, as a data URL; `size` is the longer side in pixels. */
export async function renderView(view: View, size: number, mimeType: string, quality?: number) {
  const renderer = new (getCompositionModel().rendering.Renderer)();
  renderer.setShowPlaceholders(false);
  return (await renderer.createViewImage(view, size, mimeType, quality)).src;
}
