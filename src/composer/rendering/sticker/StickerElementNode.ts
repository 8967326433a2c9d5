import { ImageNode } from "@/duvane/shape/ImageNode";
import type { Sticker } from "../../composition/design/Sticker";
import type { StickerElement } from "../../composition/design/StickerElement";
import { LoadingNode } from "../page/LoadingNode";
import { PageElementNode } from "../page/PageElementNode";
import type { PageGroupNode } from "../page/PageGroupNode";
import { StickerImageLoader } from "./StickerImageLoader";

/** Draws a sticker element. */
export class StickerElementNode extends PageElementNode<StickerElement> {
  private readonly stickerNode = new ImageNode<Sticker>(1, 1, StickerImageLoader.getInstance());
  private loadingNode: LoadingNode | null = null;

  constructor(pageGroupNode: PageGroupNode, element: StickerElement) {
    super(pageGroupNode, element);
    this.stickerNode.onLoading.connect(this.handleImageLoading, this);
    this.appendChild(this.stickerNode);
  }

  sync(): void {
    const { stickerNode, pageElement } = this;
    const sticker = pageElement.getSticker();
    stickerNode.setSource(sticker);
    stickerNode.setSize(this.getWidth(), this.getHeight());
    stickerNode.setResizeImage(sticker.isSVG());
    stickerNode.getTransform().setScale(pageElement.isMirrored() ? -1 : 1, 1);
    this.loadingNode?.setSize(this.getWidth(), this.getHeight());
  }

  private handleImageLoading(isLoading: boolean): void {
    this.loadingNode = LoadingNode.toggle(this, isLoading);
  }
}
