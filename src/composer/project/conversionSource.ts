import { equals } from "@/zirca/object";
import type { Composition } from "../composition/Composition";

/** What options have made a composition from. An undo brings it back with the composition. */
interface Origin {
  /** The design as the customer has changed it last, and then all that options have made of it. */
  readonly sources: readonly Composition[];
  /** Of the composition as it was made. */
  readonly stamps: readonly number[];
}

const origins = new WeakMap<Composition, Origin>();

/**
 * The design from which other options begin, for which `made` is still empty. It may be built as they want it already:
 * with options that are taken back, the design itself comes back.
 */
export function findSource(
  current: Composition,
  made: Composition,
): { readonly source: Composition; readonly isBuilt: boolean } {
  const sources = getSources(current);
  const built = [current, sources[0]].find((each) => isBuiltAlike(each, made));
  if (built) return { source: built, isBuilt: true };
  // In another format, the photos of a collage stay in the slots that it has given them.
  const alike = sources.find((source) => hasLayouts(source) === hasLayouts(made));
  return { source: alike ?? sources[0], isBuilt: false };
}

/** To be called once `made` is converted: whatever changes it later is the customer's. */
export function keepSources(current: Composition, made: Composition): void {
  origins.set(made, { sources: [...getSources(current), made], stamps: getStamps(made) });
}

/** Until the customer changes the design again, all options are applied to the same. */
function getSources(composition: Composition): readonly Composition[] {
  const origin = origins.get(composition);
  return origin && equals(origin.stamps, getStamps(composition)) ? origin.sources : [composition];
}

/** Others after each change that shows: editors set restrictions by themselves. */
const getStamps = (composition: Composition) =>
  composition.getPageGroups().map((group) => group.getLastVisiblyModified());

const hasLayouts = (composition: Composition) => composition.getPageLayoutProviders().length > 0;

/** Whether two compositions agree in all that a template decides and that can't be set afterwards. */
function isBuiltAlike(a: Composition, b: Composition): boolean {
  const describe = (composition: Composition) => [
    composition.getProductType(),
    composition.getPageLayoutProviders().map((provider) => provider.toJSON()),
    composition.isMerged(),
    composition.getCoverType(),
    composition.getSpineSize(),
    composition.getSpineOrientation(),
    composition.getInnerSpineBleedSize(),
    composition.getOuterSpineBleedSize(),
  ];
  return a.isCompatibleTo(b) && equals(describe(a), describe(b));
}
