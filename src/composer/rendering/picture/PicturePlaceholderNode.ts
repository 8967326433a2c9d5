import type { ScenePointerDownEvent, ScenePointerEvent } from "@/duvane/scene/events";
import type { DrawResult } from "@/duvane/scene/SceneNode";
import { SizedNode } from "@/duvane/scene/SizedNode";
import type { AnyCanvasContext2D } from "@/zirca/graphics";
import type { AffineTransform } from "@/zirca/math/AffineTransform";
import type { Components } from "@/zirca/math/Vector2";
import { isStray, isTap } from "@/zirca-ui/gestures";
import type { ComposerConfig } from "../ComposerConfig";
import { createIconNode, fillBox, strokeBox } from "../drawing";

/** In CSS pixels. The plus of a small place is less than a finger can hit. */
const MIN_BUTTON_REACH = 22;

/** Shows that a picture belongs here, with a button that asks for one. */
export class PicturePlaceholderNode extends SizedNode {
  private readonly placeholder = createIconNode();

  constructor(
    private readonly config: ComposerConfig,
    private readonly selectPicture: () => void,
  ) {
    super(0, 0);
    this.appendChild(this.placeholder);
    this.onTap.connect(this.handlePress, this);
    this.onPointerDown.connect(this.followSlowPress, this);
  }

  isOnButton({ x, y }: Components): boolean {
    const { pictureSelection, selectPictureButtonPos, selectPictureButtonRadius } = this.config;
    const size = this.getIconSize();
    const pixelSize = (this.scene?.getDevicePixelRatio() ?? 1) / this.sceneTransform.getScaleX();
    const distance = Math.hypot(
      x - size * selectPictureButtonPos.x,
      y - size * selectPictureButtonPos.y,
    );
    const reach = Math.max(size * selectPictureButtonRadius, MIN_BUTTON_REACH * pixelSize);
    return pictureSelection && distance <= reach;
  }

  override getCursor(position: Components | null = null): string | null {
    return position !== null && this.isOnButton(position) ? "pointer" : null;
  }

  override update(): void {
    const { config, placeholder } = this;
    const icon = config.pictureSelection
      ? config.pictureSelectorPlaceholder
      : config.picturePlaceholder;
    placeholder.setShape(icon.setNormalize(true));
    placeholder.getTransform().setScale(this.getIconSize());
  }

  override draw(context: AnyCanvasContext2D, transform: AffineTransform): DrawResult {
    const { config } = this;
    const lineWidth = config.picturePlaceholderBorderWidth;
    const inset = lineWidth / transform.getScaleX() / 2;
    fillBox(context, transform, this, config.picturePlaceholderBackgroundColor);
    strokeBox(context, transform, this, config.picturePlaceholderBorderColor, lineWidth, inset);
    if (config.pictureSelection && config.selectPictureButtonDebug) {
      return () => this.drawButton(context);
    }
  }

  private getIconSize(): number {
    return Math.min(this.getWidth(), this.getHeight()) * this.config.picturePlaceholderScale;
  }

  private drawButton(context: AnyCanvasContext2D): void {
    const { selectPictureButtonPos: center, selectPictureButtonRadius: radius } = this.config;
    context.save();
    this.placeholder.getSceneTransform().apply(context);
    context.beginPath();
    context.arc(center.x, center.y, radius, 0, 2 * Math.PI);
    context.restore();

    context.save();
    context.fillStyle = "rgba(255, 0, 0, 0.25)";
    context.fill();
    context.strokeStyle = "red";
    context.lineWidth = 2;
    context.stroke();
    context.restore();
  }

  /** A tap is short, but a button answers slow fingers, too. On a busy page every press is slow. */
  private followSlowPress(down: ScenePointerDownEvent): void {
    if (!down.isPrimary()) return;
    down.onPointerUp.connect((up) => {
      if (!isTap(down, up) && !isStray(down, up)) this.handlePress(up);
    });
  }

  /** With Ctrl, it adds the element to the selection instead. */
  private handlePress(up: ScenePointerEvent): void {
    if (up.isCtrlPressed() || !this.isOnButton(up.getNodePosition())) return;
    this.selectPicture();
    up.stopPropagation();
  }
}
