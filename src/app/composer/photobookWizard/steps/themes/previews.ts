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
  scope.$on("$destroy", () => list.setComposition(null).destroy());
  return list;
}

/** Sizes the images so that a row holds so many. */
export function setItemsPerLine(
  list: qem.composition.ViewList | qem.arvix.ThemeList | undefined,
  count: number,
): void {
  if (!list?.isEnabled()) return;
  const size = (list.getWidth() || 0.8 * window.innerWidth) / count;
  if (size !== list.getImageSize()) list.setImageSize(size);
}

/** As the product counts them: without the cover. */
export function countPages(wizard: qem.arvix.BookWizard): number {
  const composition = wizard.getComposition();
  return composition ? qem.arvix.countInnerPages(composition) : 0;
}
