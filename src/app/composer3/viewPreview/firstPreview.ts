import type { CompositionCartItem } from "@/composer/project/CompositionCartItem";
import { ViewImageLoader } from "@/composer/rendering/image/ViewImageLoader";

/** The longer side in pixels. One for all lists of spreads, so that going from one to another draws nothing anew. */
export function getSpreadPreviewSize(): number {
  return devicePixelRatio > 1 ? 1024 : 512;
}

/** Draws the first spread ahead of the screen that shows it, whose preview finds the image in the cache. */
export async function drawFirstPreview(cartItem: CompositionCartItem): Promise<void> {
  const viewModels = (await cartItem.getProject()).getViewModels();
  if (!viewModels.has("preview")) return;
  const [first] = viewModels.getFirst("preview").getViews();
  const options = { size: getSpreadPreviewSize(), noImageBitmap: true } as const;
  // The preview reports a failure when it meets it itself.
  await ViewImageLoader.loadImage(first, options).catch(() => {});
}
