import type { CompositionCartItem } from "@/composer/project/CompositionCartItem";
import { ViewImageLoader } from "@/composer/rendering/image/ViewImageLoader";
import { sleep } from "@/zirca/async";

/** The longer side in pixels. One for all lists of spreads, so that going from one to another draws nothing anew. */
export function getSpreadPreviewSize(): number {
  return devicePixelRatio > 1 ? 1024 : 512;
}

/**
 * Begins to draw the first spread ahead of the screen that shows it, whose preview finds the image in the cache.
 * Completes once its photos are on their way.
 */
export async function drawFirstPreview(cartItem: CompositionCartItem): Promise<void> {
  const viewModels = (await cartItem.getProject()).getViewModels();
  if (!viewModels.has("preview")) return;
  const [first] = viewModels.getFirst("preview").getViews();
  const options = { size: getSpreadPreviewSize(), noImageBitmap: true } as const;
  // The preview reports a failure when it meets it itself.
  ViewImageLoader.loadImage(first, options).catch(() => {});
  // The drawings' queue lets running work finish first, and starts in the turn after that.
  await sleep();
  await sleep();
}
