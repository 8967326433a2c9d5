import { Layer } from "@/duvane/scene/Layer";
import type { AnyCanvasContext2D } from "@/zirca/graphics";
import type { AffineTransform } from "@/zirca/math/AffineTransform";
import { type Signal, signal } from "@/zirca/Signal";
import type { ComposerConfig } from "../ComposerConfig";
import { createIconNode, strokeBox } from "../drawing";
import { IndicatorNode } from "../page/IndicatorNode";

/** In pixels of the screen. */
const ICON_SIZE = 24;

/** Stands in for a picture that could not be loaded. */
export class ErrorNode extends IndicatorNode {
  /** The user has tapped the icon to learn the reason. */
  @signal readonly onShowError!: Signal<string>;

  constructor(
    width: number,
    height: number,
    private readonly config: ComposerConfig,
    private error: string,
  ) {
    super(width, height);
    const icon = createIconNode(config.pictureErrorIcon, ICON_SIZE).setBillboard(true);
    icon.setLayers(Layer.ERROR);
    icon.setCursor("pointer");
    icon.onTap.connect(() => this.onShowError.emit(this.error));
    icon.onPointerDown.connect((event) => {
      event.stopPropagation();
      event.preventDefault();
    });
    this.appendChild(icon);
  }

  setError(error: string): this {
    if (error !== this.error) {
      this.error = error;
      this.invalidate();
    }
    return this;
  }

  override draw(context: AnyCanvasContext2D, transform: AffineTransform): void {
    const { pictureErrorFrameColor, pictureErrorFrameWidth } = this.config;
    strokeBox(context, transform, this, pictureErrorFrameColor, pictureErrorFrameWidth);
  }
}
