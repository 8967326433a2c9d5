import type { Element } from "../elements/element";
import { Operation } from "../model/permissions";
import type { Page } from "../page/page";
import { Alignment } from "../text/html";
import type { TextElement } from "../text/text-element";

/** Shares of the page's shorter side. */
const TITLE_HEIGHT = 0.05;
const GAP = 0.02;

/** Puts all pictures of a page into equal cells, under its first text as a title. */
export class GridPageLayouter {
  layout(page: Page): void {
    const gap = GAP * page.getSize().getMinimum();
    const bleed = page.getViewPage()?.getBleedInsets() ?? nuvel.Insets.NONE;
    const insets = new nuvel.Insets(gap, gap, gap, gap).add(bleed);
    let { width, height } = page.getSize().subInsets(insets).toObject();
    let top = insets.getTop();

    const [title] = page.getTextElements();
    if (title) {
      const titleHeight = TITLE_HEIGHT * page.getSize().getMinimum();
      fix(title, page.getWidth() / 2, top + titleHeight / 2, width, titleHeight);
      formatTitle(title, 0.8 * titleHeight);
      top += titleHeight + gap;
      height -= titleHeight + gap;
    }

    const pictures = page.getPictureElements();
    const grid = findGrid(pictures.length, width, height, gap);
    if (!grid) {
      console.warn("No grid was found, aborting");
      return;
    }
    pictures.forEach((picture, i) => {
      const x = insets.getLeft() + (i % grid.columns) * (gap + grid.width) + grid.width / 2;
      const y = top + Math.floor(i / grid.columns) * (gap + grid.height) + grid.height / 2;
      fix(picture, x, y, grid.width, grid.height);
    });
  }
}

/** It stays as it was written, but no larger than its band. */
function formatTitle(title: TextElement, size: number): void {
  title.setAlignment(Alignment.MIDDLE);
  title.setFont(new nuvel.Font(undefined, nuvel.Font.PLAIN, size));
  title.setLineHeight(null);
  if (title.getFormatting().fontSize <= size) return;
  title.setHtmlAttribute("fontSize", null);
  title.setHtmlAttribute("lineHeight", null);
}

/** The grid without an empty row whose cells are nearest to squares; of equal ones that with fewer rows. */
function findGrid(count: number, areaWidth: number, areaHeight: number, gap: number) {
  let best = null;
  for (let rows = 1; rows <= count; rows++) {
    const columns = Math.ceil(count / rows);
    if (columns * (rows - 1) >= count) continue;
    const width = (areaWidth - gap * (columns - 1)) / columns;
    const height = (areaHeight - gap * (rows - 1)) / rows;
    const ratio = Math.max(width / height, height / width);
    if (width > 0 && height > 0 && (!best || ratio < best.ratio)) {
      best = { columns, width, height, ratio };
    }
  }
  return best;
}

function fix(element: Element, x: number, y: number, width: number, height: number): void {
  element.setBox(new nuvel.graphics.Box2(x, y, width, height));
  element.getPermissions().forbid(Operation.MOVE).forbid(Operation.RESIZE).forbid(Operation.ROTATE);
}
