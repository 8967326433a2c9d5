import type { SceneElement } from "@/duvane/scene/SceneElement";
import type { SceneNode } from "@/duvane/scene/SceneNode";
import { TransformTransition } from "@/duvane/scene/transitions";
import { IllegalStateError } from "@/zirca/errors";
import { clamp } from "@/zirca/math";
import type { AffineTransform } from "@/zirca/math/AffineTransform";
import { Dimension } from "@/zirca/math/Dimension";
import type { DimensionLike } from "@/zirca/math/DimensionLike";
import { Insets } from "@/zirca/math/Insets";
import { MutableAffineTransform } from "@/zirca/math/MutableAffineTransform";
import { Point } from "@/zirca/math/Point";
import type { PointLike } from "@/zirca/math/PointLike";
import { Rectangle } from "@/zirca/math/Rectangle";
import { recordAndCommitChangeGluePropertyAction, type Setter } from "@/zirca/undo/undoActions";
import type { PositionReference } from "@/zirca-ui/ElementBox";
import { getDevicePixelRatio } from "@/zirca-ui/window";
import type { Editor } from "./Editor";

/** In milliseconds. */
const TRANSITION_DURATION = 250;
const SMALLEST_FIT = 1e-8;

/** Brings back the zoom and the offsets of an earlier moment. */
export type RestoreZoom = (animated?: boolean) => void;

/**
 * Fits the editor's 2D view into the area within its padding, and zooms and scrolls it there. Offsets
 * are millimetres from the view's centre, scroll positions device pixels, and the padding CSS pixels.
 */
export class Viewport {
  readonly minZoom = 1;
  readonly maxZoom = 10;
  zoom = 1;
  /** Device pixels a millimetre. Like zoom and offsets, it is final while a transition still runs. */
  scale = 1;
  offsetX = 0;
  offsetY = 0;
  padding = Insets.NONE;
  /** Set while a change of zoom or offset is committed, which a drag does in every frame. */
  isRecording = false;

  constructor(
    private readonly editor: Editor,
    private readonly canvas: SceneElement,
  ) {}

  /** In device pixels. */
  getPreviewSize(): Dimension {
    const size = this.editor.getSize();
    return new Dimension(
      Math.max(0, size.getWidth() - this.padding.getHorizontal()),
      Math.max(0, size.getHeight() - this.padding.getVertical()),
    ).scale(getDevicePixelRatio());
  }

  getPreviewSizeInMM(): Dimension {
    const view = this.editor.getView2D();
    if (view === null) return Dimension.EMPTY;
    const preview = this.getPreviewSize();
    return preview.scale(1 / getFitScale(preview, view));
  }

  /** In device pixels. */
  getMaxScroll(): Point {
    const view = this.editor.getViewSize();
    const preview = this.getPreviewSize();
    return new Point(
      Math.max(0, view.getWidth() * this.scale - preview.getWidth()),
      Math.max(0, view.getHeight() * this.scale - preview.getHeight()),
    );
  }

  getScroll(): Point {
    return new Point(this.offsetX, this.offsetY)
      .scale(this.scale)
      .add(this.getMaxScroll().scale(0.5));
  }

  /** The offset that a scroll position stands for, along an axis that scrolls up to `max`. */
  toOffset(scroll: number, max: number): number {
    return (clamp(scroll, 0, max) - max / 2) / this.scale;
  }

  setOffset(axis: "offsetX" | "offsetY", offset: number, animated: boolean): void {
    const { editor } = this;
    const previous = this[axis];
    if (offset === previous) return;
    this[axis] = offset;
    this.record(axis === "offsetX" ? editor.setOffsetX : editor.setOffsetY, previous, offset);
    this.update(animated);
    editor.onViewOffsetChange.emit(editor);
  }

  correctOffset(animated: boolean): void {
    const limit = this.getMaxScroll().scale(0.5 / this.scale);
    // Adding 0 turns the negative zero of an empty range into 0.
    this.setOffset("offsetX", clamp(this.offsetX, -limit.x, limit.x) + 0, animated);
    this.setOffset("offsetY", clamp(this.offsetY, -limit.y, limit.y) + 0, animated);
  }

  /** A point of the view stays where it is on the screen, as far as the limits of scrolling allow. */
  setZoom(wanted: number, centerOrAnimated: PointLike | boolean): void {
    const { editor, zoom: previous } = this;
    const zoom = clamp(wanted, this.minZoom, this.maxZoom);
    if (zoom === previous) return;
    const transform = editor.getViewNode()?.getTransform();
    const center = typeof centerOrAnimated === "object" ? new Point(centerOrAnimated) : null;
    const onScreen = transform && center?.transform(transform);

    this.zoom = zoom;
    this.record(editor.setZoom, previous, zoom);
    this.update(centerOrAnimated === true);
    if (transform && center && onScreen) {
      const drift = center.sub(onScreen.inverseTransform(transform));
      editor.setOffset(this.offsetX + drift.x, this.offsetY + drift.y);
      // The next step of a pinch may come before the next frame.
      this.canvas.update();
    }
    editor.onZoomChange.emit(editor);
  }

  /** The scale is quadratic, so that steps of it look alike at every zoom. */
  getZoomPercent(): number {
    return Math.round(100 * Math.sqrt((this.zoom - this.minZoom) / (this.maxZoom - this.minZoom)));
  }

  toZoom(percent: number): number {
    return this.minZoom + (clamp(percent, 0, 100) ** 2 / 10_000) * (this.maxZoom - this.minZoom);
  }

  /** At which an area of this size in millimetres just fits. */
  getZoomFor(size: DimensionLike): number {
    return getFitScale(this.getPreviewSizeInMM(), size);
  }

  zoomTo(bounds: Rectangle, animated: boolean): RestoreZoom {
    const { editor, zoom, offsetX, offsetY } = this;
    if (editor.getView2D() !== null) {
      editor.setZoom(this.getZoomFor(bounds), animated);
      const center = bounds.getPosition().translate(bounds.getWidth() / 2, bounds.getHeight() / 2);
      editor.panToPosition(center, animated);
    }
    return (isAnimated = false) => {
      editor.setZoom(zoom, isAnimated);
      editor.setOffset(offsetX, offsetY, isAnimated);
    };
  }

  update(animated: boolean): void {
    const node = this.editor.getViewNode();
    const view = this.editor.getView2D();
    if (node === null || view === null) return;
    for (const animation of node.getAnimations()) {
      if (animation instanceof TransformTransition) node.removeAnimation(animation);
    }

    const { padding } = this;
    const ratio = getDevicePixelRatio();
    this.scale = getFitScale(this.getPreviewSize(), view) * this.zoom;
    const transform = MutableAffineTransform.createTranslate(
      ((padding.getLeft() - padding.getRight()) / 2) * ratio,
      ((padding.getTop() - padding.getBottom()) / 2) * ratio,
    )
      .scale(this.scale)
      .translate(-this.offsetX - view.getWidth() / 2, -this.offsetY - view.getHeight() / 2);
    if (animated) node.addAnimation(new TransformTransition(transform, TRANSITION_DURATION));
    else node.getTransform().set(transform);
    node.invalidate();
    this.correctOffset(animated);
  }

  /** From the view to device pixels from the editor's corner, as of the latest scene update. */
  getScreenTransform(): AffineTransform {
    const node = this.editor.getViewNode();
    if (node === null) throw new IllegalStateError("No view set");
    const { width, height } = this.canvas.valueOf();
    return MutableAffineTransform.createTranslate(width / 2, height / 2).transform(
      node.getSceneTransform(),
    );
  }

  /** In whole CSS pixels. */
  getNodeBounds(node: SceneNode | null, reference?: PositionReference | null): Rectangle {
    if (node === null || node.getSceneBounds().isEmpty()) return Rectangle.EMPTY;
    const own = this.editor.getBounds(reference);
    return node
      .getSceneBounds()
      .clone()
      .scale(1 / getDevicePixelRatio())
      .translate(own.getX() + own.getWidth() / 2, own.getY() + own.getHeight() / 2)
      .toRectangle()
      .round();
  }

  private record(setter: Setter<Editor, number>, previous: number, value: number): void {
    this.isRecording = true;
    try {
      recordAndCommitChangeGluePropertyAction(this.editor, setter, previous, value);
    } finally {
      this.isRecording = false;
    }
  }
}

function getFitScale(room: DimensionLike, content: DimensionLike): number {
  const scale = Math.min(
    room.getWidth() / content.getWidth(),
    room.getHeight() / content.getHeight(),
  );
  return Math.max(SMALLEST_FIT, scale);
}
