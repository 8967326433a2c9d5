import type { ActivatedRouteSnapshot } from "@angular/router";
import { readEntry, type StoredProject } from "../services/routing/entry";
import type { ProjectService } from "./ProjectService";

interface Design {
  getStorageProject(): qem.project.Project | null;
}

/** By which editor a design is shown. The editor's entry in the history has the same number. */
const editors = new WeakMap<Design, number>();

/** Of designs that were saved while leaving, when the browser is past the editor's entry and can't write to it. */
const lateNotes = new Map<number, StoredProject>();

/** Notes in the history which saved project the editor shows. By its URL alone nobody would find it again. */
export function noteShownProject(design: Design): void {
  const { editor = Math.random() } = readEntry(history);
  editors.set(design, editor);
  history.replaceState({ ...history.state, editor }, "");
  noteProject(design);
}

/** The same after a save. */
export function noteProject(design: Design): void {
  const stored = design.getStorageProject();
  if (!stored) return;
  const id = stored.getDescriptor().getId();
  const project: StoredProject = { id, type: stored.getProjectService().getType() };
  const editor = editors.get(design);
  if (editor === undefined || editor === readEntry(history).editor) write(project);
  else lateNotes.set(editor, project);
}

/** The design that was noted, as it was last saved. An item of the cart, which the URL names, goes first. */
export async function reopenProject(
  route: Pick<ActivatedRouteSnapshot, "paramMap">,
  projects: Pick<ProjectService, "reopenProject">,
): Promise<qem.cart.CartItem | null> {
  const { editor = 0 } = readEntry(history);
  const late = lateNotes.get(editor);
  if (late) write(late);
  lateNotes.delete(editor);
  const { project } = readEntry(history);
  if (!project || Number(route.paramMap.get("cartItemId")) > 0) return null;
  return projects.reopenProject(project);
}

function write(project: StoredProject): void {
  history.replaceState({ ...history.state, project }, "");
}
