/** Shows a change that has to wait for the server. When that fails, the menu stays as it is. */
export async function updateMenu(
  scope: angular.IScope,
  change: () => Promise<void>,
): Promise<void> {
  try {
    await change();
    scope.$applyAsync();
  } catch (error) {
    console.warn("A menu could not be brought up to date:", error);
  }
}
