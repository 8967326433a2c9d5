type Package = qem.resources.Package;
type ResourceInfo = qem.resources.ResourceInfo;

/** Keeps the first of those with the same key. */
export function distinct<T>(values: readonly T[], getKey: (value: T) => string): T[] {
  const byKey = new Map<string, T>();
  for (const value of values) if (!byKey.has(getKey(value))) byKey.set(getKey(value), value);
  return [...byKey.values()];
}

/** The package "all": categories of one name become one, and hold each resource once. */
export function mergePackages(packages: readonly Package[]): Package {
  const { Package, PackageCategory } = qem.resources;
  const byName = new Map<string, readonly ResourceInfo[]>();
  for (const category of packages.flatMap((each) => each.getCategories())) {
    byName.set(category.getName(), [
      ...(byName.get(category.getName()) ?? []),
      ...category.getResources(),
    ]);
  }
  const toTitle = (text: string) => new nuvel.LocalizedString({ c: text });
  const categories = [...byName].map(
    ([name, infos]) =>
      new PackageCategory(
        toTitle(name),
        distinct(infos, (info) => info.getUri()),
      ),
  );
  return new Package(
    Package.ALL_URI,
    toTitle(nuvel.message("qem.composer.resourceList.all")),
    categories,
  );
}
