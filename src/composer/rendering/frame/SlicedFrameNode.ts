/*
 * Draws a picture element's frame from up to two nine-patches, a mask that cuts the picture area
 * and an overlay above it. The constructor builds and stacks them without a size. Size and scale
 * come from sync(), which must run again when the node's size or the frame's scale or padding
 * changes.
 */
import { NinePatchNode } from "@/duvane/shape/NinePatchNode";
import type { FrameImage } from "../../composition/frame/FrameImage";
import type { SlicedFrame } from "../../composition/frame/SlicedFrame";
import type { PictureElement } from "../../composition/PictureElement";
import { NinePatch } from "../../model/NinePatch";
import type { PictureAreaNode } from "../picture/PictureAreaNode";
import { FrameNode } from "./FrameNode";

/** Draws a frame whose edges stretch between its corners. */
export class SlicedFrameNode extends FrameNode<SlicedFrame> {
  private readonly maskNode: NinePatchNode | null;
  private readonly overlayNode: NinePatchNode | null;

  constructor(
    width: number,
    height: number,
    frame: SlicedFrame,
    pictureAreaNode: PictureAreaNode,
    private readonly pictureElement: PictureElement,
  ) {
    super(width, height, frame, pictureAreaNode);
    this.maskNode = this.createImageNode(frame.getMask());
    this.overlayNode = this.createImageNode(frame.getOverlay());
    this.assemble(this.maskNode, this.overlayNode);
  }

  /** Millimetres a pixel of the frame's images. */
  getFrameScale(): number {
    return this.frame.getElementFrameScale(this.pictureElement);
  }

  sync(): void {
    const scale = this.getFrameScale();
    for (const node of [this.maskNode, this.overlayNode]) {
      // The patch is laid out in image pixels, then scaled to millimetres: width 100 at scale 0.5
      // gives a patch 200 wide, drawn 100 wide.
      node?.setSize(this.getWidth() / scale, this.getHeight() / scale);
      node?.getTransform().setScale(scale);
    }
    this.placePictureArea(this.frame.getEffectivePadding(this.pictureElement));
  }

  private createImageNode(image: FrameImage | null): NinePatchNode | null {
    // Without a mask the picture area stays uncut; without an overlay nothing covers it.
    if (image === null) return null;
    const size = this.frame.getOriginalSize();
    const patch = new NinePatch(size, this.frame.getSlice(), image.getUrl(), image.getThumbUrls());
    return new NinePatchNode(0, 0, patch);
  }
}
