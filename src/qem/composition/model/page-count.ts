import type { OptionChoice } from "../../records/values";
import type { Composition } from "./composition";

type CartItem = qem.cart.CompositionCartItem;

export const PAGE_COUNT = "pagecount";

/** The page counts that the item's product allows, rising. */
export function getPageCounts(item: CartItem): number[] {
  if (!item.hasOption(PAGE_COUNT)) return [];
  const values = item.getValidOptionValues(PAGE_COUNT);
  return values.map((value) => nuvel.math.toInt(value.getId())).sort((a, b) => a - b);
}

export function getLargerPageCount(item: CartItem): number | undefined {
  return getPageCounts(item).find((count) => count > Number(item.getOptions()[PAGE_COUNT]));
}

function getSmallerPageCount(item: CartItem): number | undefined {
  return getPageCounts(item).findLast((count) => count < Number(item.getOptions()[PAGE_COUNT]));
}

/** An item whose options and design don't match can't be ordered: a change that fails is taken back whole. */
export async function changeOrRestore<T>(item: CartItem, change: () => Promise<T>): Promise<T> {
  const [options, composition] = [item.getOptions(), item.getComposition()];
  try {
    return await change();
  } catch (error) {
    item.restoreOptions(options);
    if (composition && composition !== item.getComposition()) item.setComposition(composition);
    throw error;
  }
}

/** The composition may be a copy of the one that the item holds. */
function convert(item: CartItem, composition: Composition): Promise<Composition> {
  if (item.getComposition() !== composition) item.setComposition(composition);
  return item.convertComposition();
}

/** Whether the definition makes the same pages for both choices. */
export function isSameDesign(
  definition: qem.composition.CompositionTemplate,
  options: OptionChoice,
  others: OptionChoice,
): boolean {
  return Object.entries(options).every(
    ([id, value]) => !definition.usesOption(id) || value === others[id],
  );
}

export async function changeOptions(composition: Composition, options: OptionChoice) {
  const item = composition.requireCartItem();
  const [oldOptions, oldDefinitionId] = [item.getOptions(), item.getProductDefinitionId()];
  if (nuvel.equals(options, oldOptions)) return composition;
  return changeOrRestore(item, async () => {
    item.setOptions(options);
    if (item.getProductDefinitionId() !== oldDefinitionId) return convert(item, composition);
    const definition = await item.loadProductDefinition();
    // The item's options, since a new value may have ruled out that of another option.
    const isFitting = isSameDesign(definition, item.getOptions(), oldOptions);
    return isFitting ? composition : convert(item, composition);
  });
}

export async function increasePageCount(composition: Composition): Promise<Composition> {
  const item = composition.getCartItem();
  const count = item && getLargerPageCount(item);
  if (!count) throw new nuvel.NotAllowedError(nuvel.message("qem.composition.pageInsertFailed"));
  return changeOptions(composition, { [PAGE_COUNT]: String(count) });
}

export async function insertView(composition: Composition, index: number): Promise<Composition> {
  const views = composition.getViews();
  let last = views.length - 1;
  if (views[last].isLastInner() && last !== index) last--;
  while (last >= index && views[last].isEmpty()) last--;
  if (last < index) return composition;

  if (!hasRoomAfter(composition, last)) {
    const grow = async () => insertView(await increasePageCount(composition), index);
    const item = composition.getCartItem();
    return item ? changeOrRestore(item, grow) : grow();
  }
  composition.update(() => {
    for (let i = last + 1; i > index; i--) views[i].fill(views[i - 1]);
    views[index].clear();
  });
  return composition;
}

function hasRoomAfter(composition: Composition, index: number): boolean {
  const view = composition.getView(index);
  const next = view.getNextView();
  if (!next?.isLastInner()) return next !== null;
  return next.isEmpty() && view.countPages() === 2 && view.getPage(1).isEmpty();
}

/** The views behind move up. The book takes the next smaller page count once only empty pages fall away. */
export async function removeView(composition: Composition, index: number): Promise<Composition> {
  const item = composition.requireCartItem();
  const copy = composition.clone();
  const views = copy.getViews().filter((view, i) => i === index || !view.isLastInner());
  copy.update(() => {
    const last = Math.max(index, views.length - 1);
    for (let i = index; i < last; i++) views[i].fill(views[i + 1]);
    views[last].clear();
  });
  return changeOrRestore(item, async () => {
    const smaller = getSmallerPageCount(item);
    if (smaller !== undefined && (await fitsInto(copy, smaller))) {
      return changeOptions(copy, { [PAGE_COUNT]: String(smaller) });
    }
    item.setComposition(copy);
    return copy;
  });
}

async function fitsInto(composition: Composition, pageCount: number): Promise<boolean> {
  const item = composition.requireCartItem();
  const definition = await item.loadProductDefinition();
  const options = { ...item.getOptions(), [PAGE_COUNT]: String(pageCount) };
  const kept = definition.createComposition("", options).getPageCount();
  const pages = composition.getPages();
  const surplus = composition.getLastView().isLastInner()
    ? pages.slice(kept - 1, -1)
    : pages.slice(kept);
  return surplus.every((page) => page.isEmpty());
}
