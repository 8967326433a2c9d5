import { type ScenePointerDownEvent, SceneTapEvent } from "@/duvane/scene/events";
import { Layer } from "@/duvane/scene/Layer";
import { SizedNode } from "@/duvane/scene/SizedNode";
import type { Color } from "@/zirca/Color";
import type { AnyCanvasContext2D } from "@/zirca/graphics";
import { normalizeDegrees, toDegrees } from "@/zirca/math";
import type { AffineTransform } from "@/zirca/math/AffineTransform";
import { Dimension } from "@/zirca/math/Dimension";
import { Direction } from "@/zirca/math/Direction";
import type { Point } from "@/zirca/math/Point";
import type { Components } from "@/zirca/math/Vector2";
import { getDevicePixelRatio } from "@/zirca-ui/window";
import { type PageElement, ResizeRestriction } from "../../composition/PageElement";
import type { ComposerConfig } from "../../rendering/ComposerConfig";
import type { PageElementNode } from "../../rendering/page/PageElementNode";
import { PictureElementNode } from "../../rendering/picture/PictureElementNode";
import type { Editor } from "../Editor";
import { getReach } from "../snap/convertSnapLinesToSizes";
import type { AntennaHandleNode } from "./AntennaHandleNode";
import { ContextMenuHandleNode } from "./ContextMenuHandleNode";
import { CropHandleNode } from "./CropHandleNode";
import { HandleNode } from "./HandleNode";
import { MoveGesture } from "./MoveGesture";
import { ResizeHandleNode } from "./ResizeHandleNode";
import { RotateHandleNode } from "./RotateHandleNode";

/**
 * The frame around a selected element, with handles on the one selected last. As a child of the
 * element's node it works in millimetres from the element's centre. Dragging it moves the selection.
 */
export class ElementSelectionNode extends SizedNode {
  /** In the order in which they choose their places. */
  private readonly handles: readonly HandleNode[];
  private readonly antennas: readonly AntennaHandleNode[];

  constructor(
    private elementNode: PageElementNode,
    private readonly editor: Editor,
  ) {
    super(elementNode.getWidth(), elementNode.getHeight());
    this.setLayers(Layer.HUD);
    this.antennas = [new ContextMenuHandleNode(this), new RotateHandleNode(this)];
    this.handles = [
      ...this.antennas,
      ...Array.from(
        { length: 8 },
        (_, step) => new ResizeHandleNode(this, Direction.fromAngle(step)),
      ),
      ...(elementNode instanceof PictureElementNode ? [new CropHandleNode(this)] : []),
    ];
    for (const handle of this.handles) this.appendChild(handle);
    // First, so that a move has ended when its release counts as a tap.
    this.onPointerDown.connect(this.handlePointerDown, this);
    this.onTap.connect(this.passTapOn, this);
  }

  getEditor(): Editor {
    return this.editor;
  }

  getConfig(): ComposerConfig {
    return this.editor.getConfig();
  }

  getElementNode(): PageElementNode {
    return this.elementNode;
  }

  setElementNode(elementNode: PageElementNode): void {
    this.elementNode = elementNode;
    this.invalidate();
  }

  isPrimarySelection(): boolean {
    return this.editor.getSelectedElement() === this.elementNode.getPageElement();
  }

  isAllowed(operation: string | null): boolean {
    return operation === null || this.editor.isSelectionAllowed(operation);
  }

  isUnusedAntennaDirection(direction: Direction): boolean {
    return this.antennas.every((antenna) => antenna.getAntennaDirection() !== direction);
  }

  /** Of a CSS pixel, in millimetres. */
  getPixelSize(): number {
    const ratio = this.scene?.getDevicePixelRatio() ?? getDevicePixelRatio();
    return ratio / this.elementNode.getSceneTransform().getScaleX();
  }

  /** The point in the direction on the middle line of the frame. */
  getAnchor(direction: Direction): Point {
    const { elementSelectionFrameOutlineWidth: outline, elementSelectionFrameWidth: frame } =
      this.getConfig();
    const inset = (2 * outline + frame) * this.getPixelSize();
    return getReach(new Dimension(this.getWidth() - inset, this.getHeight() - inset), direction);
  }

  /** Where a direction of the element points on the screen, in eighths of a turn from north-west. */
  getOctant(direction: Direction): number {
    const degrees =
      45 * Direction.toAngle(direction) + toDegrees(this.sceneTransform.getRotation());
    return Math.floor(normalizeDegrees(degrees + 22.5) / 45);
  }

  override getCursor(position: Components | null = null): string | null {
    const { elementNode: node } = this;
    const placeholder =
      node instanceof PictureElementNode ? node.getPictureAreaNode().getPlaceholderNode() : null;
    return placeholder?.getCursor(position) ?? (this.isAllowed("move") ? "move" : null);
  }

  override update(): void {
    const { elementNode } = this;
    const config = this.getConfig();
    const isPrimary = this.isPrimarySelection();
    const rim =
      config.elementSelectionFramePadding +
      2 * config.elementSelectionFrameOutlineWidth +
      config.elementSelectionFrameWidth;
    const growth = 2 * rim * this.getPixelSize();
    this.setSize(elementNode.getWidth() + growth, elementNode.getHeight() + growth);
    this.setShown(
      config.selectionFrame &&
        (config.lockedSelectionFrame || !elementNode.getPageElement().isLocked()),
    );
    this.setLayers(isPrimary ? Layer.PRIMARY_HUD : Layer.HUD);

    for (const antenna of this.antennas) antenna.resetAntennaDirection();
    // Nobody sees the handles during a gesture, which is when frames must be fast.
    if (this.editor.gestures.isRunning()) return;
    for (const handle of this.handles) {
      handle.isOffered = isPrimary && this.isAllowed(handle.getOperation()) && this.suits(handle);
    }
  }

  override draw(context: AnyCanvasContext2D, transform: AffineTransform): void {
    const { handles } = this;
    const config = this.getConfig();
    const ratio = getDevicePixelRatio();
    const outline = config.elementSelectionFrameOutlineWidth * ratio;
    const frame = config.elementSelectionFrameWidth * ratio;
    const fill = (color: Color, trace: () => void) => {
      context.beginPath();
      trace();
      context.fillStyle = color.toCSS();
      context.fill();
    };

    context.save();
    fill(config.elementSelectionOutlineColor, () =>
      this.traceBand(context, transform, 0, 2 * outline + frame),
    );
    fill(config.elementSelectionOutlineColor, () => {
      for (const handle of handles) handle.drawOutline(context);
    });
    fill(config.elementSelectionFrameColor, () =>
      this.traceBand(context, transform, outline, outline + frame),
    );
    fill(config.elementSelectionHandleFrameColor, () => {
      for (const handle of handles) handle.drawFrame(context);
    });
    fill(config.elementSelectionHandleFillColor, () => {
      for (const handle of handles) handle.drawFill(context);
    });
    context.restore();
  }

  /** The ring between two insets, given in pixels of the canvas. An upright one covers whole pixels. */
  private traceBand(
    context: AnyCanvasContext2D,
    transform: AffineTransform,
    outer: number,
    inner: number,
  ): void {
    const rotation = transform.getRotation();
    const isUpright = Math.abs(Math.sin(2 * rotation)) < 1e-6;
    let { left, top, right, bottom } = this.sceneBounds;
    context.save();
    if (!isUpright) {
      context.translate(transform.dx, transform.dy);
      context.rotate(rotation);
      right = (this.getWidth() * transform.getScaleX()) / 2;
      bottom = (this.getHeight() * transform.getScaleY()) / 2;
      left = -right;
      top = -bottom;
    }
    const getEdges = (inset: number) =>
      [left + inset, top + inset, right - inset, bottom - inset].map((edge) =>
        isUpright ? Math.round(edge) : edge,
      );
    const [x1, y1, x2, y2] = getEdges(outer);
    const [x3, y3, x4, y4] = getEdges(inner);
    context.rect(x1, y1, x2 - x1, y2 - y1);
    // Wound the other way, which leaves it empty.
    context.rect(x4, y3, x3 - x4, y4 - y3);
    context.restore();
  }

  /** Whether the element can be resized that way, and has room for the handle. */
  private suits(handle: HandleNode): boolean {
    const config = this.getConfig();
    const element = this.elementNode.getPageElement();
    const size = element.getSize().scale(1 / this.getPixelSize());
    const outlines = 2 * config.elementSelectionFrameOutlineWidth;
    const resizeHandleSize =
      Math.max(
        config.elementSelectionCornerResizeHandleSize,
        config.elementSelectionEdgeResizeHandleSize,
      ) + outlines;
    if (handle instanceof CropHandleNode) {
      return size.min() >= resizeHandleSize + config.elementSelectionMoveHandleSize + outlines;
    }
    if (!(handle instanceof ResizeHandleNode)) return true;

    const restriction = element.getResizeRestriction();
    const direction = handle.getDirection();
    if (!handle.isAllowed(restriction)) return false;
    if (Direction.isCorner(direction) || restriction === ResizeRestriction.ONLY_HORIZONTAL)
      return true;
    return (
      (Direction.isHorizontal(direction) ? size.getHeight() : size.getWidth()) >=
      2 * resizeHandleSize
    );
  }

  /** The press goes on to the nodes below, where it may crop a picture that can't be moved. */
  private handlePointerDown(down: ScenePointerDownEvent): void {
    const { editor } = this;
    if (down.getButton() !== 0 || down.isCtrlPressed() || down.getPointerCount() > 1) return;
    if (editor.gestures.isRunning() || !this.isAllowed("move")) return;
    const isMovable = (element: PageElement) =>
      !element.isMaximized() && editor.getElementNode(element) !== null;
    if (editor.getSelectedElements().every(isMovable))
      editor.gestures.drag(down, new MoveGesture(this));
  }

  /** To what lies below the frame and its handles. */
  passTapOn(tap: SceneTapEvent): void {
    const { x, y } = tap.getScenePosition();
    for (const node of this.scene?.getNodesAt(x, y) ?? []) {
      // Overlapping frames would hand the tap to each other without end.
      if (node instanceof ElementSelectionNode || node instanceof HandleNode) continue;
      node.onTap.emit(new SceneTapEvent(node, tap.getOrigPointerEvent()));
      if (tap.isPropagationStopped()) return;
    }
  }
}
