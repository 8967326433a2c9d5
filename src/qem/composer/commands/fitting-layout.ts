import { LEFT } from "../../arranging/sequences/page-types";
import { Filter } from "../../arranging/smartpage/layout";
import { describePictures } from "../../arranging/smartpage/picture-descriptor";
import { SmartPage } from "../../arranging/smartpage/smart-page";
import { ElementType, type Layer, layouter, type Page } from "../../composition";
import { suits } from "../../composition/model/first-layout";
import { ResourceKind } from "../../records/design";
import type { Editor } from "../editor/editor";
import { ApplyLayoutCommand } from "./layouts";
import { ApplyPicturesCommand } from "./pictures";

type Picture = nuvel.io.Picture;
type PageLayout = qem.resources.PageLayout;
type LayoutInfo = qem.resources.PageLayoutInfo;

const getPictures = (page: Page) =>
  page.getPictureElements().flatMap((element) => element.getPicture() ?? []);

/**
 * Whether several photos would lie on top of one another, or leave frames empty that nobody has chosen. Where there are
 * more pages, they are shared out.
 */
export function needsFittingLayout(page: Page, pictures: readonly Picture[]): boolean {
  const composition = page.getComposition();
  if (!composition?.getCartItem() || composition.getPageCount() > 1) return false;
  if (pictures.length < 2 && getPictures(page).length < 2) return false;
  if (!page.isApplyLayoutAllowed() || layouter.getPageLayouter(page)) return false;
  const free = page.getEmptyPictureElements().length;
  const isUntouched = getPictures(page).length === 0 && page.getUsedLayout() === null;
  return pictures.length > free || (isUntouched && pictures.length < free);
}

/** Millimetres. Effects bring their frames into a shape of their own. */
const TOLERANCE = 2;

/** Whether nothing was placed, turned or resized since a page was made of these layers. */
function isLike(page: Page, layers: readonly Layer[]): boolean {
  const getElements = (all: readonly Layer[]) =>
    all
      .flatMap((layer) => layer.getElements())
      .filter((each) => each.getType() !== ElementType.SVG);
  const waiting = [...getElements(layers)];
  return (
    getElements(page.getLayers()).every((element) => {
      const index = waiting.findIndex(
        (other) =>
          other.getType() === element.getType() &&
          other.getRotation() === element.getRotation() &&
          Math.abs(other.getX() - element.getX()) < TOLERANCE &&
          Math.abs(other.getY() - element.getY()) < TOLERANCE &&
          Math.abs(other.getWidth() - element.getWidth()) < TOLERANCE &&
          Math.abs(other.getHeight() - element.getHeight()) < TOLERANCE,
      );
      return index >= 0 && waiting.splice(index, 1);
    }) && waiting.length === 0
  );
}

/** As the product begins, or as it was given its last layout, which a saved design doesn't name. */
async function isArrangedByHand(page: Page, infos: readonly LayoutInfo[]): Promise<boolean> {
  const item = page.getComposition()?.getCartItem();
  const definition = await item?.loadProductDefinition();
  const fresh = definition?.createComposition("", item?.getOptions() ?? {}).getPages() ?? [];
  if ([page.getUsedLayout(), ...fresh].some((each) => each && isLike(page, each.getLayers())))
    return false;
  const count = page.getPictureElements().length;
  const layouts = await load(infos, count);
  return !layouts.some((layout) => isLike(page, layout.getLayers()));
}

const load = (infos: readonly LayoutInfo[], count: number) =>
  Promise.all(
    infos.filter((info) => info.getPictureAreaCount() === count).map((info) => info.loadResource()),
  );

/**
 * Of the first theme that has any: a layout for these photos and those on the page, in frames of their shapes. Null where
 * the customer has arranged the page, or none has room for more.
 */
export async function findFittingLayout(
  page: Page,
  pictures: readonly Picture[],
): Promise<PageLayout | null> {
  const composition = page.getComposition();
  const packages = await composition?.loadPackages();
  const selected = packages?.getSelectedPackages() ?? [];
  const themes = selected.length > 0 ? selected : (packages?.getOptionalPackages() ?? []);
  const infos = themes
    .map((theme) => theme.getResources(ResourceKind.PAGELAYOUT) as readonly LayoutInfo[])
    .map((all) => all.filter((info) => suits(info, page)))
    .find((suitable) => suitable.length > 0);
  if (!infos || (await isArrangedByHand(page, infos))) return null;

  const all = [...getPictures(page), ...pictures];
  const counts = infos.map((info) => info.getPictureAreaCount()).sort((a, b) => a - b);
  const count = counts.find((each) => each >= all.length) ?? counts.at(-1) ?? 0;
  if (count <= getPictures(page).length) return null;
  const layouts = await load(infos, count);
  const resolution = composition?.getCartItem()?.getProductResolution() ?? 0;
  const [best] = new SmartPage(
    resolution,
    layouts.map((layout) => layout.getSmartPageLayout(page)),
  ).match(1, describePictures(all.slice(0, count)), Filter.of(LEFT));
  return layouts.find((layout) => layout.getUri() === best?.getLayoutId()) ?? null;
}

/** One step for the customer. Photos for which the layout has no frame are told of. */
export function createFittingCommand(
  editor: Editor,
  page: Page,
  pictures: readonly Picture[],
  layout: PageLayout | null,
): nuvel.Command {
  if (!layout) return new ApplyPicturesCommand(editor, page, pictures);
  const room = layout.getPictureElementsCount() - getPictures(page).length;
  const placed = new Map([[page, pictures.slice(0, room)]]);
  return new nuvel.CommandGroup(
    [
      new ApplyLayoutCommand(editor, page, layout),
      new ApplyPicturesCommand(editor, page, pictures, placed),
    ],
    true,
  );
}
