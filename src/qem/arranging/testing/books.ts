import "../../testing/late";
import { ArrangerMeanVariance, ChapterGenerator } from "..";
import type { LayoutUsage } from "../sequences/layout-type-sequence";
import { DOUBLE, LEFT, PageTypes, RIGHT } from "../sequences/page-types";
import { Layout, LayoutPlaceholder, OrientedPictureDescriptor, SmartPage } from "../smartpage";

/** Twenty a day, every third one upright. */
export function createDescriptors(length: number): OrientedPictureDescriptor[] {
  return Array.from({ length }, (_, i) => {
    const minutes = Math.floor(i / 20) * 24 * 60 + (i % 20) * 7;
    const size = new nuvel.Dimension(4000, 3000);
    return new OrientedPictureDescriptor(i, size, Number(i % 3 === 0), "", minutes * 60_000);
  });
}

/** With two layouts of each picture count for single pages, and two of twice that for double pages. */
export function createArranger(
  counts: readonly number[],
  steps: readonly number[],
  usage: LayoutUsage = "SINGLEPAGES",
) {
  const createLayout = (count: number, types: PageTypes, variant: number) => {
    const frames = Array.from(
      { length: count },
      (_, i) => new LayoutPlaceholder(i, new nuvel.Dimension((i + variant) % 2 ? 60 : 110, 80)),
    );
    return new Layout(`${types} ${count} ${variant}`, types, frames);
  };
  const layouts = counts.flatMap((count) =>
    [0, 1].flatMap((variant) => [
      createLayout(count, new PageTypes([LEFT, RIGHT]), variant),
      createLayout(2 * count, new PageTypes([DOUBLE]), variant),
    ]),
  );
  const arranger = new ArrangerMeanVariance(new SmartPage(11_811, layouts));
  arranger.setLayoutUsage(usage);
  arranger.setSinglePagePictureCountMax(10);
  arranger.setDoublePagePictureCountMax(15);
  arranger.setSinglePageSteps(steps);
  arranger.singlePagePictureCountMean = 2;
  arranger.doublePagePictureCountMean = 4;
  arranger.initialize();
  return arranger;
}

export function arrange(arranger: ArrangerMeanVariance, pictureCount: number) {
  arranger.setChapters(new ChapterGenerator().generate(createDescriptors(pictureCount)));
  return arranger.arrange();
}
