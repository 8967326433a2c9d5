import type { Composition } from "../model/composition";
import type { Page } from "../page/page";

const CHECKED_URI = /^qem:\/resources\/\w{3}\/(backgrounds|cliparts)/;

interface ResourceUse {
  readonly loading: Promise<unknown>;
  remove(): void;
}

function loadResources(page: Page): ResourceUse[] {
  const { resources } = qem.resources;
  const images = page.getResourceURIs().flatMap((uri) => {
    const kind = CHECKED_URI.exec(uri)?.[1];
    if (!kind) return [];
    const loading =
      kind === "cliparts" ? resources.loadClipart(uri) : resources.loadBackground(uri);
    return { loading, remove: () => page.removeResources([uri]) };
  });
  const groups = page.getDecoEffectGroupIds().map((id) => ({
    loading: resources.loadDecoEffectGroup(id),
    remove: () => page.removeDecoEffectGroups([id]),
  }));
  return [...images, ...groups];
}

async function findMissing(composition: Composition) {
  const uses = composition.getPages().flatMap(loadResources);
  const results = await Promise.allSettled(uses.map(({ loading }) => loading));
  const missing: ResourceUse[] = [];
  const failures: unknown[] = [];
  results.forEach((result, i) => {
    if (result.status === "fulfilled") return;
    if (qem.error.isNotFound(result.reason)) missing.push(uses[i]);
    else failures.push(result.reason);
  });
  return { missing, failures };
}

export async function areResourcesMissing(composition: Composition): Promise<boolean> {
  const { missing, failures } = await findMissing(composition);
  if (missing.length === 0 && failures.length > 0) throw failures[0];
  return missing.length > 0;
}

export async function removeMissingResources(composition: Composition): Promise<void> {
  const { missing, failures } = await findMissing(composition);
  for (const use of missing) use.remove();
  for (const failure of failures) console.warn("Keeping a resource that didn't load:", failure);
}
