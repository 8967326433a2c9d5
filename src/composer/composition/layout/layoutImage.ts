import type { View2D } from "../../model/View2D";
import { importLoader } from "../../rendering/image/lateLoaders";
import type { PageLayoutImageLoader } from "../../rendering/image/PageLayoutImageLoader";
import type { Page } from "../Page";
import type { PageLayout } from "./PageLayout";
import type { PageLayoutGroup } from "./PageLayoutGroup";

export type LayoutImageOptions = ConstructorParameters<typeof PageLayoutImageLoader>[0];
export type LayoutImage = Awaited<
  ReturnType<ReturnType<PageLayoutImageLoader["loadImage"]>["getPromise"]>
>;

/** A preview of a layout, or of a group's best one, on a copy of the page or view. */
export async function createLayoutImage(
  layout: PageLayout | PageLayoutGroup,
  pageOrView: Page | View2D,
  options?: LayoutImageOptions,
): Promise<LayoutImage> {
  // The drawing code builds on the design model, and is needed only once previews are shown.
  const Loader = await importLoader("PageLayoutImageLoader");
  return new Loader(options).loadImage({ layout, pageOrView }).getPromise();
}
