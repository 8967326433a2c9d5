import { NotFoundError } from "@/zirca/errors";
import type { DesignElements } from "../composition/design/DesignElements";
import type { Page } from "../composition/Page";
import { DesignedLayout, type DesignedLayoutJSON } from "./DesignedLayout";

/** How far a page's aspect ratio may be from that of a layout that allows no distortion. */
const ASPECT_RATIO_TOLERANCE = 0.01;

/** The designed layouts of one design category. */
export class DesignedLayouts {
  private readonly layouts: readonly DesignedLayout[];
  /** Of two layouts with one id, the later. */
  private readonly layoutsById: ReadonlyMap<string, DesignedLayout>;

  constructor(layouts: readonly DesignedLayout[]) {
    this.layouts = [...layouts];
    this.layoutsById = new Map(layouts.map((layout) => [layout.getId(), layout]));
  }

  static fromJSON(
    json: readonly DesignedLayoutJSON[] | null | undefined,
    designElements: DesignElements,
  ): DesignedLayouts {
    const records = json ?? [];
    return new DesignedLayouts(records.map((one) => DesignedLayout.fromJSON(one, designElements)));
  }

  getAll(): readonly DesignedLayout[] {
    return this.layouts;
  }

  /** The products that a layout lists are those for which it is not offered. */
  getMatching(page: Page, productId?: string | number | null): DesignedLayout[] {
    const isCover = page.isCover();
    const ratio = page.getEffectiveSize().getAspectRatio();
    return this.layouts.filter(
      (layout) =>
        !listsProduct(layout, productId) && layout.isCover() === isCover && fits(layout, ratio),
    );
  }

  hasLayout(id: string): boolean {
    return this.layoutsById.has(id);
  }

  getLayout(id: string): DesignedLayout {
    const layout = this.layoutsById.get(id);
    if (layout === undefined) throw new NotFoundError(`No layout with id '${id}' found`);
    return layout;
  }
}

function listsProduct(layout: DesignedLayout, productId?: string | number | null): boolean {
  if (productId == null) return false;
  return layout.getProductIds()?.some((id) => String(id) === String(productId)) ?? false;
}

function fits(layout: DesignedLayout, pageRatio: number): boolean {
  const ratio = layout.getAspectRatio() ?? Number.NaN;
  if (!layout.isAllowDistortion()) return Math.abs(pageRatio - ratio) <= ASPECT_RATIO_TOLERANCE;
  const share = 1 - (layout.getDistortionLimit() ?? 0);
  return pageRatio >= ratio * share && pageRatio <= ratio / share;
}
