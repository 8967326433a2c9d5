/** The saved project of a design, if it has one. */
export function projectOf(item?: qem.cart.CartItem): qem.project.Project | null {
  return item && qem.cart.isStorageProjectCartItem(item) ? item.getStorageProject() : null;
}

/** How an editor's URL names it. */
export function getProjectParameters(item: qem.cart.CartItem): Readonly<Record<string, string>> {
  const project = projectOf(item);
  if (!project) return {};
  return { projectId: project.getId(), projectType: project.getProjectService().getType() };
}
