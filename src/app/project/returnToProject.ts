import type { ActivatedRouteSnapshot } from "@angular/router";
import { readEntry } from "../services/routing/entry";
import { keepInTab, readFromTab } from "../utils/tabStorage";
import type { ProjectService } from "./ProjectService";

interface Design {
  getStorageProject(): qem.project.Project | null;
}

export interface StoredProject {
  readonly id: string;
  readonly type: keyof typeof qem.project.ProjectService.Type;
}

/** In the tab: which saved project each editor has shown, whose URL names none. */
const KEY = "vrx.editedProjects";
const readProjects = () => readFromTab<Record<string, StoredProject>>(KEY) ?? {};

/** By which editor a design is shown. The editor's entry in the history has the same number. */
const editors = new WeakMap<Design, number>();

export function noteShownProject(design: Design): void {
  const { editor = Math.random() } = readEntry(history);
  editors.set(design, editor);
  history.replaceState({ ...history.state, editor }, "");
  noteProject(design);
}

/** After a save, when the browser may have left the editor's entry already. */
export function noteProject(design: Design): void {
  const stored = design.getStorageProject();
  const editor = editors.get(design) ?? readEntry(history).editor;
  if (!stored || editor === undefined) return;
  const id = stored.getDescriptor().getId();
  const project: StoredProject = { id, type: stored.getProjectService().getType() };
  keepInTab(KEY, { ...readProjects(), [editor]: project });
}

/** The project of the editor whose entry the browser shows. */
export function findNotedProject(): StoredProject | undefined {
  const { editor } = readEntry(history);
  return editor === undefined ? undefined : readProjects()[editor];
}

/** The design that was noted, as it was last saved. An item of the cart, which the URL names, goes first. */
export async function reopenProject(
  route: Pick<ActivatedRouteSnapshot, "paramMap">,
  projects: Pick<ProjectService, "reopenProject">,
): Promise<qem.cart.CartItem | null> {
  const project = findNotedProject();
  if (!project || Number(route.paramMap.get("cartItemId")) > 0) return null;
  return projects.reopenProject(project);
}
