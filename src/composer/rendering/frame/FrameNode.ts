import { SceneNode } from "@/duvane/scene/SceneNode";
import { SizedNode } from "@/duvane/scene/SizedNode";
import type { Insets } from "@/zirca/math/Insets";
import type { Frame } from "../../composition/frame/Frame";
import type { PictureAreaNode } from "../picture/PictureAreaNode";

/** Draws a frame in the size of its element: the picture area, cut by a mask, below an overlay. */
export abstract class FrameNode<Kind extends Frame = Frame> extends SizedNode {
  constructor(
    width: number,
    height: number,
    protected readonly frame: Kind,
    private readonly pictureAreaNode: PictureAreaNode,
  ) {
    super(width, height);
  }

  /** Fits the images and the picture area to the node's size. */
  abstract sync(): void;

  getFrame(): Kind {
    return this.frame;
  }

  protected assemble(maskNode: SceneNode | null, overlayNode: SceneNode | null): void {
    this.clear();
    this.appendChild(maskNode === null ? this.pictureAreaNode : this.createMaskedArea(maskNode));
    if (overlayNode !== null) this.appendChild(overlayNode);
  }

  protected placePictureArea(padding: Insets): void {
    const area = this.pictureAreaNode;
    area.setSize(
      Math.max(0, this.getWidth() - padding.getHorizontal()),
      Math.max(0, this.getHeight() - padding.getVertical()),
    );
    area
      .getTransform()
      .setTranslate(
        (padding.getLeft() - padding.getRight()) / 2,
        (padding.getTop() - padding.getBottom()) / 2,
      );
    area.sync();
  }

  private createMaskedArea(maskNode: SceneNode): SceneNode {
    // A level more makes the target blend as a whole, also when the area draws nothing. Else the
    // mask itself would stay in sight, and be printed.
    const content = new SceneNode();
    content.appendChild(this.pictureAreaNode);
    const target = new SceneNode();
    target.setCompositeOperation("source-in");
    target.appendChild(content);
    const group = new SceneNode();
    group.appendChild(maskNode);
    group.appendChild(target);
    return group;
  }
}
