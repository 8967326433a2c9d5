/*
 * Draws a frame from a mask and an overlay image, either of which may be absent. Each sync() asks
 * the frame for the resource that suits the element's aspect ratio, rebuilds the two image nodes
 * only if that resource has changed, then sizes and turns them and places the picture area by the
 * resource's padding.
 */
import { ImageNode } from "@/duvane/shape/ImageNode";
import { Dimension } from "@/zirca/math/Dimension";
import { Insets } from "@/zirca/math/Insets";
import type { FrameImage } from "../../composition/frame/FrameImage";
import type { UniformFrame } from "../../composition/frame/UniformFrame";
import type { UniformFrameResource } from "../../composition/frame/UniformFrameResource";
import { FrameImageLoader } from "./FrameImageLoader";
import { FrameNode } from "./FrameNode";

/** Stretches that resource of a frame over the element which comes nearest to its shape. */
export class UniformFrameNode extends FrameNode<UniformFrame> {
  private resource: UniformFrameResource | null = null;
  private maskNode: ImageNode<FrameImage> | null = null;
  private overlayNode: ImageNode<FrameImage> | null = null;

  sync(): void {
    const upright = new Dimension(this);
    const resource = this.frame.getBestResource(upright.getAspectRatio());
    if (resource !== this.resource) this.showResource(resource);

    const isTurned = this.frame.isTurned(upright.getAspectRatio());
    // A turned element of 300 by 200 gets nodes of 200 by 300, which cover 300 by 200 after their
    // quarter turn. The padding is computed for the swapped size too, so its sides have to be
    // turned as well before they fit the element.
    const size = isTurned ? upright.swap() : upright;
    for (const node of [this.maskNode, this.overlayNode]) {
      node?.setSize(size.getWidth(), size.getHeight());
      node?.getTransform().setRotate(isTurned ? Math.PI / 2 : 0);
    }
    const padding = resource.getEffectivePadding(size);
    this.placePictureArea(isTurned ? turnClockwise(padding) : padding);
  }

  /** One resource may have a mask or an overlay that another lacks. */
  private showResource(resource: UniformFrameResource): void {
    this.resource = resource;
    this.maskNode = createImageNode(resource.getMask());
    this.overlayNode = createImageNode(resource.getOverlay());
    this.assemble(this.maskNode, this.overlayNode);
  }
}

function createImageNode(image: FrameImage | null): ImageNode<FrameImage> | null {
  return image && new ImageNode(0, 0, FrameImageLoader.getInstance(), image);
}

/**
 * A clockwise quarter turn carries the left inset to the top, the top one to the right, and so on
 * round, given a constructor that takes top, right, bottom, left.
 */
function turnClockwise(insets: Insets): Insets {
  return new Insets(insets.getLeft(), insets.getTop(), insets.getRight(), insets.getBottom());
}
