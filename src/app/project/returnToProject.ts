import type { ActivatedRouteSnapshot } from "@angular/router";
import { readEntry, type StoredProject } from "../services/routing/entry";
import type { ProjectService } from "./ProjectService";

interface Design {
  getStorageProject(): qem.project.Project | null;
}

/** Notes in the history which saved project the editor shows. By its URL alone nobody would find it again. */
export function noteProject(design: Design): void {
  const stored = design.getStorageProject();
  if (!stored) return;
  const id = stored.getDescriptor().getId();
  const project: StoredProject = { id, type: stored.getProjectService().getType() };
  history.replaceState({ ...history.state, project }, "");
}

/** The design that was noted, as it was last saved. An item of the cart, which the URL names, goes first. */
export async function reopenProject(
  route: Pick<ActivatedRouteSnapshot, "paramMap">,
  projects: Pick<ProjectService, "reopenProject">,
): Promise<qem.cart.CartItem | null> {
  const { project } = readEntry(history);
  if (!project || Number(route.paramMap.get("cartItemId")) > 0) return null;
  return projects.reopenProject(project);
}
