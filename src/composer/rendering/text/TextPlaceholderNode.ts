import { SizedNode } from "@/duvane/scene/SizedNode";
import type { AnyCanvasContext2D } from "@/zirca/graphics";
import type { AffineTransform } from "@/zirca/math/AffineTransform";
import type { ComposerConfig } from "../ComposerConfig";
import { createIconNode, fillBox, strokeBox } from "../drawing";

/** Shows that a text belongs here. */
export class TextPlaceholderNode extends SizedNode {
  private readonly iconNode = createIconNode();

  constructor(private readonly config: ComposerConfig) {
    super(0, 0);
    this.appendChild(this.iconNode);
  }

  override update(): void {
    const { textPlaceholder, textPlaceholderScale } = this.config;
    const size = Math.min(this.getWidth(), this.getHeight()) * textPlaceholderScale;
    this.iconNode.setShape(textPlaceholder.setNormalize(true));
    this.iconNode.getTransform().setScale(size);
  }

  override draw(context: AnyCanvasContext2D, transform: AffineTransform): void {
    const { config } = this;
    const width = config.textPlaceholderBorderWidth;
    fillBox(context, transform, this, config.textPlaceholderBackgroundColor);
    strokeBox(context, transform, this, config.textPlaceholderBorderColor, width, width / 2);
  }
}
