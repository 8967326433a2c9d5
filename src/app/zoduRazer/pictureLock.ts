/*
 * Decides whether the first picture is fixed in place or all pictures are free, and sets the
 * restrictions on the elements accordingly.
 */
import type { PictureElement } from "@/composer/composition/PictureElement";
import type { Project } from "@/composer/project/Project";

const TRANSFORMS = ["move", "resize", "rotate"] as const;

/** A first picture that fills the product stays in place, so that dragging it crops. Any other is free. */
export function lockFirstPicture(project: Project, isCollage: boolean): void {
  const elements = project.getComposition().getPictureElements();
  const [first] = elements;
  if (!first) return;
  // Two pictures on "1x1" are both freed even if the first is maximized; on "2x2" the first is
  // fixed and the second left as it was.
  const isSinglePanel = project.getOption("zodurazerMultiPanel") === "1x1";
  if (!first.isMaximized() || (isSinglePanel && elements.length > 1))
    allowPictureElements(elements);
  else restrictPictureElement(first, !isCollage);
}

/**
 * Only adds restrictions: passing false for restrictRemove does not lift an earlier "remove".
 */
export function restrictPictureElement(element: PictureElement, restrictRemove = true): void {
  for (const operation of TRANSFORMS) element.restrict(operation);
  if (restrictRemove) element.restrict("remove");
}

/**
 * Lifts "remove" too, whichever call had set it.
 */
export function allowPictureElements(elements: readonly PictureElement[]): void {
  for (const element of elements) {
    for (const operation of [...TRANSFORMS, "remove"]) element.allow(operation);
  }
}
