import type { ResourceType } from "../../resources/model/resource-info";
import type { Composition } from "./composition";

type Package = qem.resources.Package;

const otherOrientation: Readonly<Record<string, string>> = { h: "v", v: "h", H: "V", V: "H" };
const turn = (letter: string) => otherOrientation[letter];

/** A theme exists once for each format: after a change of orientation its twin takes its place. */
function getSpellings(uri: string): string[] {
  return [
    uri,
    uri.replace(/(\d+)x(\d+)/g, "$2x$1"),
    uri.replace(/[HV]$/, turn),
    uri.replace(/\b[hv]\b/i, turn),
  ];
}

/** Null for one that the server no longer has: the others do without it. */
export async function loadPackage(uri: string): Promise<Package | null> {
  try {
    return await qem.resources.resources.loadPackage(uri);
  } catch (error) {
    if (!qem.error.isNotFound(error)) throw error;
    console.warn(`Package ${uri} not available. Ignoring.`);
    return null;
  }
}

/** The design resources that a composition is offered. */
export class CompositionPackages extends nuvel.Object {
  readonly fixedPackages: readonly Package[];
  /** Those to choose from. A locked theme leaves only itself here. */
  optionalPackages: readonly Package[];
  selectedPackages: readonly Package[];
  private readonly recentlyUsedPackage = new qem.resources.RecentlyUsedPackage();
  private readonly customPackage = new qem.resources.CustomPackage();

  constructor(
    fixed: readonly Package[],
    optional: readonly Package[],
    private readonly composition: Composition,
  ) {
    super();
    this.fixedPackages = [...fixed];
    this.optionalPackages = [...optional];
    this.selectedPackages = composition.getSelectedPackageUris().flatMap((uri) => {
      const found = getSpellings(uri).map((spelling) => this.getPackage(spelling));
      const selected = found.find(Boolean);
      if (!selected) console.warn(`Selected package ${uri} not available. Ignoring.`);
      return selected ?? [];
    });
  }

  getComposition(): Composition {
    return this.composition;
  }

  getFixedPackages(): readonly Package[] {
    return this.fixedPackages;
  }

  getOptionalPackages(): readonly Package[] {
    return this.optionalPackages;
  }

  getAllPackages(): Package[] {
    return [...this.fixedPackages, ...this.optionalPackages];
  }

  getPackage(uri: string): Package | null {
    return this.getAllPackages().find((offered) => offered.getUri() === uri) ?? null;
  }

  getSelectedPackages(): readonly Package[] {
    return this.selectedPackages;
  }

  getSelectedPackage(): Package | null {
    return this.selectedPackages[0] ?? null;
  }

  /** Makes the package the first of the selected ones; the composition remembers them. */
  selectPackage(selected: Package): void {
    this.selectedPackages = [...new Set([selected, ...this.selectedPackages])];
    this.composition.setSelectedPackageUris(this.selectedPackages.map((each) => each.getUri()));
    this.change();
  }

  getRecentlyUsedPackage(): qem.resources.RecentlyUsedPackage {
    return this.recentlyUsedPackage;
  }

  getCustomPackage(): qem.resources.CustomPackage {
    return this.customPackage;
  }

  /** Of the selected and the fixed packages; of all while none is selected. */
  getResources(type?: ResourceType): qem.resources.ResourceInfo[] {
    const chosen = this.selectedPackages.length > 0 ? this.selectedPackages : this.optionalPackages;
    return [...new Set([...chosen, ...this.fixedPackages])].flatMap((each) =>
      each.getResources(type),
    );
  }
}
