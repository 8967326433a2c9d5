import { Layer } from "@/duvane/scene/Layer";
import { SizedNode } from "@/duvane/scene/SizedNode";
import type { Time } from "@/duvane/scene/Time";
import type { Shape } from "@/duvane/shape/Shape";
import type { AnyCanvasContext2D } from "@/zirca/graphics";
import type { AffineTransform } from "@/zirca/math/AffineTransform";
import type { MutableAffineTransform } from "@/zirca/math/MutableAffineTransform";
import type { PageElement } from "../../composition/PageElement";
import type { ComposerConfig } from "../../rendering/ComposerConfig";
import type { PageElementNode } from "../../rendering/page/PageElementNode";
import type { Editor } from "../Editor";
import type { ElementSelectionNode } from "./ElementSelectionNode";

const DEFAULT_HANDLE_SIZE = 24;

/**
 * One control of a selection frame. Its units are CSS pixels at every zoom. The frame fills the
 * shapes of all its handles together; a handle draws only its icon.
 */
export abstract class HandleNode extends SizedNode {
  /** Whether the frame wants the handle in this frame; it may still find no place. */
  isOffered = true;

  protected readonly config: ComposerConfig;
  protected readonly editor: Editor;
  private icon: Shape | null = null;
  /** As a fraction of the handle without its outline. */
  private iconSize = 0.6;
  /** Whether the icon turns with the element. */
  private iconRotate = true;

  constructor(
    protected readonly selectionNode: ElementSelectionNode,
    /** What all selected elements must allow for the handle to show. */
    private readonly operation: string | null,
  ) {
    super(DEFAULT_HANDLE_SIZE);
    this.config = selectionNode.getConfig();
    this.editor = selectionNode.getEditor();
    this.setBillboard(true);
    this.setLayers(Layer.PRIMARY_HUD);
  }

  /** Puts the handle where it belongs on a canvas of this size, and returns whether it shows. */
  protected abstract place(width: number, height: number): boolean;

  getOperation(): string | null {
    return this.operation;
  }

  getElementNode(): PageElementNode {
    return this.selectionNode.getElementNode();
  }

  getPageElement(): PageElement {
    return this.getElementNode().getPageElement();
  }

  setIcon(icon: Shape | null): void {
    if (icon === this.icon) return;
    this.icon = icon;
    this.invalidate();
  }

  setIconSize(iconSize: number): void {
    if (iconSize === this.iconSize) return;
    this.iconSize = iconSize;
    this.invalidate();
  }

  setIconRotate(iconRotate: boolean): void {
    if (iconRotate === this.iconRotate) return;
    this.iconRotate = iconRotate;
    this.invalidate();
  }

  /** `size` is without the outline. */
  protected setLook(size: number, icon: Shape | null, iconSize: number, iconRotate = true): void {
    this.setSize(size + 2 * this.config.elementSelectionFrameOutlineWidth);
    this.setIcon(icon);
    this.setIconSize(iconSize);
    this.setIconRotate(iconRotate);
  }

  /** Nodes on hidden layers get input too, and one gesture is enough at a time. */
  protected isUsable(): boolean {
    return this.isShown() && !this.editor.gestures.isRunning();
  }

  override update(_time: Time, width: number, height: number): void {
    // Once a frame: showing and hiding again would ask for frames without end.
    this.setShown(this.isOffered && this.place(width, height));
  }

  /** On whole pixels, so that the edges are sharp. */
  override alignNode(transform: MutableAffineTransform): void {
    const { m00, m01, m10, m11, dx, dy } = transform;
    transform.set(m00, m01, m10, m11, Math.round(dx), Math.round(dy));
  }

  drawOutline(context: AnyCanvasContext2D): void {
    this.drawShape(context, this.config.elementSelectionFrameOutlineWidth);
  }

  drawFrame(context: AnyCanvasContext2D): void {
    this.drawShape(context, 0);
  }

  drawFill(context: AnyCanvasContext2D): void {
    this.drawShape(context, -this.config.elementSelectionFrameOutlineWidth);
  }

  override draw(context: AnyCanvasContext2D, transform: AffineTransform): void {
    const { icon, config } = this;
    if (icon === null) return;
    context.save();
    transform.apply(context);
    if (!this.iconRotate) context.rotate(-transform.getRotation());
    const size = (this.getWidth() - 2 * config.elementSelectionFrameOutlineWidth) * this.iconSize;
    context.scale(size, size);
    context.beginPath();
    icon.getPath()?.draw(context, null, true);
    context.fillStyle = config.elementSelectionHandleIconColor.toCSS();
    context.fill();
    context.restore();
  }

  protected drawShape(context: AnyCanvasContext2D, growth: number): void {
    this.drawCustom(context, growth);
  }

  /** Adds a shape to the path, while the handle shows. The offset widens a circle, and narrows a rectangle. */
  drawCustom(context: AnyCanvasContext2D, offset = 0, type: "arc" | "rect" = "arc"): void {
    const [width, height] = [this.getWidth(), this.getHeight()];
    this.drawInPlace(context, () => {
      if (type === "rect") {
        const [left, top] = [offset - width / 2, offset - height / 2];
        context.rect(left, top, -2 * left, -2 * top);
      } else {
        const radius = Math.max(0, Math.min(width, height) / 2 + offset);
        context.moveTo(radius, 0);
        context.arc(0, 0, radius, 0, 2 * Math.PI);
      }
    });
  }

  protected drawInPlace(context: AnyCanvasContext2D, trace: () => void): void {
    if (!this.shown) return;
    context.save();
    this.sceneTransform.apply(context);
    trace();
    context.restore();
  }
}
