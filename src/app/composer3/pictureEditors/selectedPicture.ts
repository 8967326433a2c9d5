import { PictureElement } from "@/composer/composition/PictureElement";
import type { Editor } from "@/composer/editor/Editor";

/** The element last selected, if it holds a picture. */
export function getSelectedPictureElement(
  editor: Editor | null | undefined,
): PictureElement | null {
  const element = editor?.getSelectedElement();
  return element instanceof PictureElement && !element.isEmpty() ? element : null;
}
