/** Makes the element the spinner that shows and sets the quantity of the list's selected prints. */
export function createQuantitySpinner(
  element: HTMLElement,
  list: qem.prints.PrintList,
  scope: angular.IScope,
): qem.prints.QuantitySpinner {
  Object.assign(element.dataset, { value: "1", min: "1", max: "999", step: "1" });
  const spinner = new qem.prints.QuantitySpinner(element);
  spinner.textField.element.ariaLabel = nuvel.message("app.prints.quantity.label");
  spinner.setPrintList(list);
  scope.$on("$destroy", () => {
    if (!spinner.isDestroyed()) spinner.destroy();
  });
  return spinner;
}
