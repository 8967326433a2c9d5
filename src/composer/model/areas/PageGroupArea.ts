import { cacheResult } from "@/zirca/cache";
import type { ImmutableAffineTransform } from "@/zirca/math/ImmutableAffineTransform";
import { MutableAffineTransform } from "@/zirca/math/MutableAffineTransform";
import type { Rectangle } from "@/zirca/math/Rectangle";
import type { Page } from "../../composition/Page";
import type { PageElement } from "../../composition/PageElement";
import type { PageGroup } from "../../composition/PageGroup";
import { ViewArea, type ViewAreaArgs } from "./ViewArea";

/** A window onto a page group: the source rectangle is stretched over the target. */
export class PageGroupArea extends ViewArea {
  constructor(
    targetArea: Rectangle,
    private readonly pageGroup: PageGroup,
    private readonly sourceArea: Rectangle,
    private readonly preview = false,
    ...args: ViewAreaArgs
  ) {
    super(targetArea, ...args);
  }

  getPageGroup(): PageGroup {
    return this.pageGroup;
  }

  /** The shown part of the page group. Unlike the target, x and y are its top left corner. */
  getSourceArea(): Rectangle {
    return this.sourceArea;
  }

  /** A preview, such as the mirrored edge of a canvas, shows no editing aids. */
  isPreview(): boolean {
    return this.preview;
  }

  /** The same window onto another page group. */
  withPageGroup(pageGroup: PageGroup): PageGroupArea {
    return new PageGroupArea(
      this.getTargetArea(),
      pageGroup,
      this.sourceArea,
      this.preview,
      this.getRotation(),
      this.isMirrorX(),
      this.isMirrorY(),
      this.getClipping(),
      this.getCutmask(),
      this.getOpacity(),
    );
  }

  /** From the page group's coordinates to the area's own. */
  createSourceTransform(): MutableAffineTransform {
    const target = this.getTargetArea();
    const source = this.sourceArea;
    return MutableAffineTransform.createScale(
      target.getWidth() / source.getWidth(),
      target.getHeight() / source.getHeight(),
    ).translate(-source.getX(), -source.getY());
  }

  /** From the page group's coordinates to those of the view. */
  @cacheResult
  getViewTransformWithSourceArea(): ImmutableAffineTransform {
    return this.getViewTransform().transform(this.createSourceTransform());
  }

  getUnmirroredTransformWithSourceArea(): ImmutableAffineTransform {
    return this.place(1, 1).transform(this.createSourceTransform());
  }

  getElementById(id: string): PageElement | null {
    return this.pageGroup.getElementById(id);
  }

  getPageById(id: string): Page | null {
    return this.pageGroup.getPageById(id);
  }
}
