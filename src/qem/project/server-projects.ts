import type { CartItem } from "../cart/items";
import { del, post, put } from "../core/ajax";
import { Creations } from "../core/creations";
import { paths } from "../core/paths";
import { isNetworkFailure, NotFoundError } from "../core/server-errors";
import type { ProjectDescriptorRecord } from "../records/projects";

// A request that got no answer may have been carried out all the same. What is already so counts as done.

export interface ProjectContent {
  readonly cartItem: CartItem;
  readonly thumbnailDataUrl: string | null;
}

interface NewProject extends ProjectContent {
  readonly name: string;
  readonly description: string;
}

const creations = new Creations();

export function createProject(project: NewProject): Promise<ProjectDescriptorRecord> {
  const { name, description, ...content } = project;
  return creations.create<ProjectDescriptorRecord>(content.cartItem, {
    create: (once) => repeatUnanswered(() => post(paths.projects.projects, project, { once })),
    async update({ id }) {
      await renameProject(id, name);
      await describeProject(id, description);
      return saveProject(id, content);
    },
  });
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
