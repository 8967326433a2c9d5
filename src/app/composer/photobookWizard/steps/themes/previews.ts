import { listenInScope } from "../../listenInScope";

/** The pages of the book as the engine has last arranged them, until the scope ends. */
export function createPreviews(
  element: HTMLElement,
  wizard: qem.arvix.BookWizard,
  scope: angular.IScope,
): qem.composition.ViewList {
  const list = new qem.composition.ViewList(element);
  list.setSelectionMode(nuvel.ui.SelectionMode.NONE);
  listenInScope(scope, wizard.onChangeComposition(), () =>
    list.setComposition(wizard.getComposition()),
  );
  // They would still show the photos that the book is to lose.
  listenInScope(scope, wizard.onArrangementFailed(), () => list.setComposition(null));
  scope.$on("$destroy", () => list.setComposition(null).destroy());
  return list;
}

/** Sizes the images so that a row holds this many, or more where the screen is low. */
export function setItemsPerLine(
  list: qem.composition.ViewList | qem.arvix.ThemeList | undefined,
  count: number,
): void {
  if (!list?.isEnabled()) return;
  // A phone on its side is not high enough for an image as wide as its screen.
  const perLine = matchMedia("(max-height: 480px)").matches ? Math.max(3, count) : count;
  const size = (list.getWidth() || 0.8 * window.innerWidth) / perLine;
  if (size !== list.getImageSize()) list.setImageSize(size);
}

/** As the product counts them: without the cover. */
export function countPages(wizard: qem.arvix.BookWizard): number {
  const composition = wizard.getComposition();
  return composition ? qem.arvix.countInnerPages(composition) : 0;
}
