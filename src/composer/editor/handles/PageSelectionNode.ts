import { Layer } from "@/duvane/scene/Layer";
import { SizedNode } from "@/duvane/scene/SizedNode";
import type { AnyCanvasContext2D } from "@/zirca/graphics";
import type { AffineTransform } from "@/zirca/math/AffineTransform";
import { getDevicePixelRatio } from "@/zirca-ui/window";
import type { ComposerConfig } from "../../rendering/ComposerConfig";
import type { PageNode } from "../../rendering/page/PageNode";

/** Marks a selected page of a spread with a triangle in each corner. */
export class PageSelectionNode extends SizedNode {
  private readonly config: ComposerConfig;

  constructor(private readonly pageNode: PageNode) {
    super(pageNode.getWidth(), pageNode.getHeight());
    this.config = pageNode.getConfig();
    this.setLayers(Layer.HUD);
  }

  override update(): void {
    this.setSize(this.pageNode.getWidth(), this.pageNode.getHeight());
    this.setShown(this.config.pageSelectionMarker);
  }

  override draw(context: AnyCanvasContext2D, transform: AffineTransform): void {
    const { config } = this;
    const ratio = getDevicePixelRatio();
    const leg = (config.pageSelectionMarkerSize * ratio) / transform.getScaleX();
    context.save();
    transform.apply(context);
    context.beginPath();
    for (const x of [0, this.getWidth()]) {
      for (const y of [0, this.getHeight()]) {
        context.moveTo(x, y);
        context.lineTo(x === 0 ? leg : x - leg, y);
        context.lineTo(x, y === 0 ? leg : y - leg);
        context.closePath();
      }
    }
    context.restore();

    context.save();
    context.fillStyle = config.pageSelectionMarkerColor.toCSS();
    context.fill();
    context.strokeStyle = config.pageSelectionMarkerOutlineColor.toCSS();
    context.lineWidth = config.pageSelectionMarkerOutlineWidth * ratio;
    context.stroke();
    context.restore();
  }
}
