import type { Composition } from "@/composer/composition/Composition";
import { Alignment, type TextElement, VerticalAlignment } from "@/composer/composition/TextElement";

/** Added when the cover has none; null without a cover. */
export function getCoverTextElement(composition: Composition): TextElement | null {
  const cover = composition.getCoverPage();
  if (!cover) return null;
  const title = cover.getTextElements().find((text) => !text.isSpineText());
  return (title ?? cover.addTextElement()).setVerticalAlignment(VerticalAlignment.MIDDLE);
}

export async function writeTitle(composition: Composition, text: string): Promise<void> {
  const title = getCoverTextElement(composition);
  if (!title) return;
  const spine = composition.getSpineSize() ? composition.addSpineText() : null;
  const written = [title.setText(text), spine?.setText(text)];
  title.getDocument()?.setAlignment(Alignment.CENTER);
  await Promise.all(written);
}

/** Gives the cover the best of its layouts that have one text in their upper half. */
export function relayoutCoverTitle(composition: Composition): void {
  const cover = composition.getCoverPage();
  if (!cover) return;
  // Without the text, a layout that has a slot for it would count as a misfit.
  cover.withoutLayouting(() => getCoverTextElement(composition));
  const [best] =
    cover.getLayoutGroups()[0]?.getMatchingLayouts(cover, (layout) => {
      const slots = layout.getTextElementLayouts();
      return slots.length === 1 && slots[0].getY() < 0.5;
    }) ?? [];
  best?.apply(cover);
}
