import type { InsetsRecord } from "@/nuvel/core/geometry";
import type { CutRectInsets } from "../../resources/model/resource-info";
import type { Page } from "../page/page";
import { readPoint, readText } from "./stored-values";
import type { View } from "./view";

export type PageSide = "left" | "right";

export interface ViewPageRecord {
  readonly pageId: string;
  readonly x: number;
  readonly y: number;
  readonly side?: PageSide | null;
  readonly bleedInsets?: InsetsRecord | null;
}

/** Where a page lies in a view. */
export class ViewPage {
  private view!: View;

  constructor(
    private readonly pageId: string,
    /** The page's top left corner. */
    private readonly position: nuvel.Point,
    /** Without one, the place in the view tells. */
    private readonly side: PageSide | null = null,
    private readonly bleedInsets: nuvel.Insets | null = null,
  ) {}

  static fromObject(record: ViewPageRecord): ViewPage {
    const { pageId, side, bleedInsets } = record;
    const bleed = bleedInsets && nuvel.Insets.fromObject(bleedInsets);
    return new ViewPage(readText("page id", pageId), readPoint(record), side, bleed);
  }

  getPageId(): string {
    return this.pageId;
  }

  getPage(): Page {
    return this.view.getComposition().getPageById(this.pageId);
  }

  getView(): View {
    return this.view;
  }

  setView(view: View): void {
    this.view = view;
  }

  getX(): number {
    return this.position.getX();
  }

  getY(): number {
    return this.position.getY();
  }

  isLeft(): boolean {
    return this.getSide() === "left";
  }

  isRight(): boolean {
    return this.getSide() === "right";
  }

  /** A page that lies alone is a right one, except at the end of a book. */
  private getSide(): PageSide {
    if (this.side) return this.side;
    const { view } = this;
    const isFirstOfTwo = view.countPages() > 1 && view.getViewPage(0) === this;
    return isFirstOfTwo || view.isLastInner() || this.getPage().isMerged() ? "left" : "right";
  }

  getBleedInsets(): nuvel.Insets | null {
    return this.bleedInsets;
  }

  /** Whether the layout leaves room for what is cut off this page. */
  isApplyLayoutAllowed(layoutInfo: qem.resources.PageLayoutInfo): boolean {
    const bleed = this.bleedInsets;
    const cuts = layoutInfo.getCutRect();
    if (!bleed || !cuts?.length) return true;
    return cuts.some(
      (cut) =>
        cut.left >= bleed.getLeft() &&
        cut.right >= bleed.getRight() &&
        cut.top >= bleed.getTop() &&
        cut.bottom >= bleed.getBottom() &&
        this.isOfType(cut.type),
    );
  }

  private isOfType(type: CutRectInsets["type"]): boolean {
    const { Type } = qem.resources.PageLayoutInfoCutRectInsets;
    const page = this.getPage();
    if (type === Type.COVER_COMBINED) return page.isCover();
    if (this.view.isCover()) return false;
    if (page.isMerged()) return type === Type.INNER_COMBINED;
    return type === (this.isLeft() ? Type.INNER_LEFT_PAGE : Type.INNER_RIGHT_PAGE);
  }

  clone(): ViewPage {
    return new ViewPage(this.pageId, this.position, this.side, this.bleedInsets);
  }

  toObject(): ViewPageRecord {
    const { pageId, position, side, bleedInsets } = this;
    return { pageId, ...position.toObject(), side, bleedInsets: bleedInsets?.toObject() ?? null };
  }
}
