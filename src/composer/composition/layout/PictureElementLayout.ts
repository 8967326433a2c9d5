import type { Dimension } from "@/zirca/math/Dimension";
import type { DesignElements } from "../design/DesignElements";
import type { PictureElement } from "../PictureElement";
import {
  PageElementLayout,
  type PageElementLayoutArgs,
  type PageElementLayoutJSON,
  PICTURE_ELEMENT_TYPE,
  pageElementLayout,
} from "./PageElementLayout";

export interface PictureElementLayoutArgs extends PageElementLayoutArgs {
  readonly frameId?: string | null;
}

export interface PictureElementLayoutJSON extends PageElementLayoutJSON {
  readonly frameId?: string | null;
}

/** The slot of a picture, which may name a frame of the design content. */
@pageElementLayout(PICTURE_ELEMENT_TYPE)
export class PictureElementLayout extends PageElementLayout {
  private readonly frameId: string | null;

  constructor(args: PictureElementLayoutArgs) {
    super(args);
    this.frameId = args.frameId ?? null;
  }

  static override fromJSON(json: PictureElementLayoutJSON): PictureElementLayout {
    const { frameId } = json;
    return new PictureElementLayout({ ...PageElementLayout.buildBaseArgs(json), frameId });
  }

  override toJSON(): PictureElementLayoutJSON {
    const { frameId } = this;
    return { ...super.toJSON(), type: PICTURE_ELEMENT_TYPE, ...(frameId !== null && { frameId }) };
  }

  getFrameId(): string | null {
    return this.frameId;
  }

  override apply(
    element: PictureElement,
    applyToPageGroup = false,
    designElements: DesignElements | null = null,
  ): void {
    super.apply(element, applyToPageGroup);

    const { frameId } = this;
    const ownFrame = element.getFrame();
    const frame =
      frameId !== null && designElements?.hasFrame(frameId)
        ? designElements.getFrame(frameId)
        : ownFrame;
    if (frame === null) element.correctForBleed();
    else if (frame !== ownFrame) element.setFrame(frame);
    else shrinkToShape(element, frame.getValidSize(element));
  }
}

/** The largest size of that shape within the element's present one. */
function shrinkToShape(element: PictureElement, shape: Dimension): void {
  if (shape.equals(element.getSize())) return;
  const scale = Math.min(
    element.getWidth() / shape.getWidth(),
    element.getHeight() / shape.getHeight(),
  );
  element.setSize(shape.scale(scale));
}
