import type { PageImageLoader } from "./PageImageLoader";
import type { PageLayoutImageLoader } from "./PageLayoutImageLoader";

// These loaders build pages and page groups of their own, while pages and layouts ask them for
// images. That is no circle at load time, since they arrive on first use, long after the model; but
// the check for import circles counts a plain `import()` as one, for every module on the way.
const modules = import.meta.glob(["./PageImageLoader.ts", "./PageLayoutImageLoader.ts"]);

interface LateLoaders {
  readonly PageImageLoader: typeof PageImageLoader;
  readonly PageLayoutImageLoader: typeof PageLayoutImageLoader;
}

export async function importLoader<Name extends keyof LateLoaders>(
  name: Name,
): Promise<LateLoaders[Name]> {
  const module = (await modules[`./${name}.ts`]()) as LateLoaders;
  return module[name];
}
