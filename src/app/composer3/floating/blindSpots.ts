import { isDevMode } from "@angular/core";
import type { BlindSpot } from "@/composer/editor/handles/BlindSpot";
import type { ComposerComponent } from "@/composer/screen/ComposerComponent";
import { Direction } from "@/zirca/math/Direction";

/** What the floating controls cover, in the order in which they appeared. */
const blindSpots = new Map<HTMLElement, BlindSpot>();
let isDebugging = false;
let debugBoxes: HTMLElement[] = [];

export function setElementBlindSpot(
  element: HTMLElement,
  blindSpot: BlindSpot,
  composer: ComposerComponent,
): void {
  blindSpots.set(element, blindSpot);
  updateComposerBlindSpots(composer);
}

export function removeElementBlindSpot(element: HTMLElement, composer: ComposerComponent): void {
  if (blindSpots.delete(element)) updateComposerBlindSpots(composer);
}

export function updateComposerBlindSpots(composer: ComposerComponent): void {
  const editor = composer.getEditor();
  // A screen's canvas may be destroyed before the controls above it.
  if (!editor.isDestroyed()) editor.setBlindSpots([...blindSpots.values()]);
  if (isDebugging) updateDebugElements();
}

function setDebugging(isOn: boolean): void {
  isDebugging = isOn;
  updateDebugElements();
}

function updateDebugElements(): void {
  for (const box of debugBoxes) box.remove();
  debugBoxes = (isDebugging ? [...blindSpots] : []).flatMap(
    ([element, blindSpot]) => element.parentElement?.appendChild(createDebugBox(blindSpot)) ?? [],
  );
}

function createDebugBox(blindSpot: BlindSpot): HTMLElement {
  const [anchor, gap, size] = [blindSpot.getAnchor(), blindSpot.getGap(), blindSpot.getSize()];
  const box = document.createElement("div");
  const { style } = box;
  box.textContent = String(anchor);
  style.cssText = "position:absolute;z-index:1000;background:#ccc;opacity:0.5;pointer-events:none";
  style.width = `${size.getWidth()}px`;
  style.height = `${size.getHeight()}px`;
  if (anchor & Direction.WEST) style.left = `${gap.getX()}px`;
  else if (anchor & Direction.EAST) style.right = `${gap.getX()}px`;
  else style.left = `calc(50% - ${size.getWidth() / 2}px)`;
  if (anchor & Direction.NORTH) style.top = `${gap.getY()}px`;
  else if (anchor & Direction.SOUTH) style.bottom = `${gap.getY()}px`;
  else style.top = `calc(50% - ${size.getHeight() / 2}px)`;
  return box;
}

if (isDevMode()) {
  Object.assign(window, {
    enableBlindSpotDebugging: () => setDebugging(true),
    disableBlindSpotDebugging: () => setDebugging(false),
  });
}
