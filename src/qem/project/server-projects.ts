import type { CartItem } from "../cart/items";
import { del, get, post, put } from "../core/ajax";
import { paths } from "../core/paths";
import { isNetworkFailure, NotFoundError } from "../core/server-errors";
import type { ProjectDescriptorRecord } from "../records/projects";
import type { ProjectRecord } from "./project";

// A request that got no answer may have been carried out all the same. What is already so counts as done.

export interface ProjectContent {
  readonly cartItem: CartItem;
  readonly thumbnailDataUrl: string | null;
}

interface NewProject extends ProjectContent {
  readonly name: string;
  readonly description: string;
}

/** What was sent for the items whose creation got no answer, as JSON. */
const unanswered = new WeakMap<CartItem, string>();

export function createProject(project: NewProject): Promise<ProjectDescriptorRecord> {
  const { cartItem, thumbnailDataUrl } = project;
  return repeatUnanswered(async () => {
    const sent = unanswered.get(cartItem);
    const storedId = sent && (await findStored(project, sent));
    if (!storedId) unanswered.set(cartItem, JSON.stringify(cartItem.toObject()));
    const descriptor = storedId
      ? await saveProject(storedId, { cartItem, thumbnailDataUrl })
      : await post<ProjectDescriptorRecord>(paths.projects.projects, project, { once: true });
    unanswered.delete(cartItem);
    return descriptor;
  });
}

/** Names are no proof: two designs may have the same. */
async function findStored(project: NewProject, content: string): Promise<string | null> {
  const projects = await get<readonly ProjectDescriptorRecord[]>(paths.projects.projects);
  for (const { id, name, description } of projects) {
    if (name !== project.name || description !== project.description) continue;
    const { cartItem } = await get<ProjectRecord>(paths.projects.project(id));
    if (JSON.stringify(cartItem) === content) return id;
  }
  return null;
}

export function saveProject(id: string, content: ProjectContent): Promise<ProjectDescriptorRecord> {
  return repeatUnanswered(() => put(paths.projects.project(id), content));
}

export function renameProject(id: string, name: string): Promise<unknown> {
  return repeatUnanswered(() => put(paths.projects.name(id), name));
}

export function describeProject(id: string, description: string): Promise<unknown> {
  return repeatUnanswered(() => put(paths.projects.description(id), description));
}

export async function deleteProject(id: string): Promise<void> {
  try {
    await repeatUnanswered(() => del(paths.projects.project(id)));
  } catch (error) {
    if (!(error instanceof NotFoundError)) throw error;
  }
}

async function repeatUnanswered<T>(request: () => Promise<T>): Promise<T> {
  try {
    return await request();
  } catch (error) {
    if (!isNetworkFailure(error)) throw error;
    return request();
  }
}
