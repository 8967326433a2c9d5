import {
  type EditablePicture,
  type EditablePictureProvider,
  FOREGROUND_PRIORITY,
  getQuarterTurns,
  switchProvider,
} from "../picedit/editor/editable-picture";
import { editablePictureImageLoader } from "../picedit/editor/editable-picture-image-loader";
import { moveBox, resizeBox, scaleBox } from "./crop-box";
import { type Handle, MoveHandle, ResizeHandle } from "./handles";

/** CSS pixels around the picture, in which the handles have room. */
const MARGIN = 25;

const { NORTH_WEST, NORTH_EAST, SOUTH_EAST, SOUTH_WEST, NORTH, SOUTH, EAST, WEST } =
  nuvel.Direction;
const ANCHORS = [NORTH_WEST, NORTH_EAST, SOUTH_EAST, SOUTH_WEST, NORTH, SOUTH, EAST, WEST];

/** Shows a whole picture upright and lets the user move and resize the part of it that is kept. */
export class Cropper extends nuvel.ui.Canvas {
  static {
    nuvel.register(this, "qem.cropper.Cropper");
  }

  private provider: EditablePictureProvider | null = null;
  private editablePicture: EditablePicture | null = null;
  /** In the pixels of the picture as it is stored. */
  private cropBox = new nuvel.graphics.Box2();
  private readonly handles: readonly Handle[] = [
    new MoveHandle(this),
    ...ANCHORS.map((anchor) => new ResizeHandle(this, anchor)),
  ];
  private activeHandle: Handle | null = null;
  /** The crop box as it was when the running gesture began. */
  private startBox: nuvel.graphics.Box2 | null = null;
  private aspectRatioLock = this.getData("aspectRatioLock") === "true";
  private adaptsTargetSize = this.getData("adaptTargetSizeToPicture") === "true";

  constructor(element?: HTMLElement | string | null) {
    super(element);
    this.element.style.touchAction = "none";
    this.onDraw().add(this.paint, this);
    this.onPointerDown().add(this.handlePointerDown, this);
    this.onPinchStart().add(this.handlePinch, this);
    this.onPointerMove().add(this.updateActiveHandle, this);
    const provider = nuvel.ui.get(this.getData("provider"));
    if (provider) this.setProvider(provider as unknown as EditablePictureProvider);
  }

  onEditablePictureSelected(): nuvel.ListenerList<EditablePicture | null> {
    return nuvel.listOf(this, "onEditablePictureSelected");
  }

  /** A gesture has changed the cropping. */
  onChange(): nuvel.ListenerList<Cropper> {
    return nuvel.listOf(this, "onChange");
  }

  setProvider(provider: EditablePictureProvider | null): void {
    const old = this.provider;
    if (provider === old) return;
    this.provider = provider;
    switchProvider(old, provider, this.setEditablePicture, this);
  }

  getEditablePicture(): EditablePicture | null {
    return this.editablePicture;
  }

  setEditablePicture(picture: EditablePicture | null): this {
    const old = this.editablePicture;
    if (picture === old) return this;
    if (old && !nuvel.isDestroyed(old)) old.onEditablePictureChanged().remove(this.resetBox, this);
    picture?.onEditablePictureChanged().add(this.resetBox, this);
    this.editablePicture = picture;
    this.resetBox();
    this.onEditablePictureSelected().trigger(picture);
    return this;
  }

  private resetBox(): void {
    this.cropBox.setRectangle(this.getEffectiveCropping());
    this.invalidate();
  }

  private getPictureSize(): nuvel.Dimension {
    return this.editablePicture?.getPicture()?.getDimension() ?? nuvel.Dimension.EMPTY;
  }

  getQuarterTurns(): number {
    return this.editablePicture ? getQuarterTurns(this.editablePicture) : 0;
  }

  /** From the picture as it is stored to the picture as it is shown, or back. */
  private turn(size: nuvel.Dimension): nuvel.Dimension {
    return this.getQuarterTurns() % 2 === 1 ? size.swap() : size;
  }

  /** The pixels that the tool starts from. */
  getEffectiveCropping(): nuvel.Rectangle {
    const editable = this.editablePicture;
    if (!editable) return nuvel.Rectangle.EMPTY;
    const size = this.getPictureSize();
    const cropping = editable.getCropping();
    if (cropping) return cropping.toRectangle(size);
    const target = this.turn(editable.getTargetSize());
    const isCrosswise =
      size.getAspectRatio() === 1
        ? this.getQuarterTurns() % 2 === 1
        : (target.getAspectRatio() - 1) * (size.getAspectRatio() - 1) < 0;
    return (this.adaptsTargetSize && isCrosswise ? target.swap() : target).contain(size);
  }

  /** Null without a picture. */
  getCropping(): qem.io.Cropping | null {
    const size = this.getPictureSize();
    return size.isEmpty() ? null : qem.io.Cropping.fromBox(this.cropBox, size);
  }

  /** Width / height as the user sees them. */
  getAspectRatio(): number {
    return this.turn(new nuvel.Dimension(this.cropBox.width, this.cropBox.height)).getAspectRatio();
  }

  setAspectRatio(ratio: number): void {
    const area = this.turn(new nuvel.Dimension(ratio, 1)).contain(this.getPictureSize());
    this.cropBox.resizeTo(area.getWidth(), area.getHeight());
    this.editablePicture?.setCropping(this.getCropping());
    this.resetBox();
  }

  isAspectRatioLock(): boolean {
    return this.aspectRatioLock;
  }

  setAspectRatioLock(isLocked: boolean): void {
    this.aspectRatioLock = isLocked;
    this.invalidate();
  }

  setAdaptTargetSizeToPictureAR(adapts: boolean): void {
    this.adaptsTargetSize = adapts;
    this.resetBox();
  }

  /** CSS pixels for one pixel of the picture. */
  private getZoom(): number {
    const shown = this.turn(this.getPictureSize());
    const getRoom = (length: number) => Math.max(0, length - 2 * MARGIN);
    const area = shown.contain(getRoom(this.getWidth()), getRoom(this.getHeight()));
    return area.getWidth() / shown.getWidth();
  }

  /** From the zoomed picture as it is stored to the canvas. */
  private getTransform(): nuvel.graphics.Matrix3 {
    const { width, height } = this.getPictureSize().scale(this.getZoom()).toObject();
    return new nuvel.graphics.Matrix3()
      .translate(this.getWidth() / 2, this.getHeight() / 2)
      .rotate((this.getQuarterTurns() * Math.PI) / 2)
      .translate(-width / 2, -height / 2);
  }

  /** The crop box on the zoomed picture. */
  getShownBox(): nuvel.graphics.Box2 {
    const zoom = this.getZoom();
    const { x, y, width, height } = this.cropBox;
    return new nuvel.graphics.Box2(x * zoom, y * zoom, width * zoom, height * zoom);
  }

  protected override draw(): void {
    this.invalidate();
  }

  private paint(): void {
    const context = this.getContext2D();
    const editable = this.editablePicture;
    if (!context) return;
    context.resetTransform();
    context.clearRect(0, 0, this.element.width, this.element.height);
    if (!editable?.getPicture() || this.getSize().isEmpty()) return;

    const ratio = nuvel.ui.window.getDevicePixelRatio();
    const size = this.getSize().getMaximum() * ratio;
    const cached = editablePictureImageLoader.loadImage(editable, size, qem.imageCache);
    this.toggleClass("loading", cached.isLoading());
    if (cached.isLoading()) {
      cached.setPriority(FOREGROUND_PRIORITY);
      cached.onUpdate().remove(this.invalidate, this).addOnce(this.invalidate, this);
      return;
    }
    const image = cached.getImage();
    const { width, height } = this.getPictureSize().scale(this.getZoom()).toObject();
    new nuvel.graphics.Matrix3().scale(ratio).transform(this.getTransform()).applyToCanvas(context);
    context.imageSmoothingQuality = "high";
    if (image) context.drawImage(image, 0, 0, width, height);
    context.beginPath();
    context.rect(0, 0, width, height);
    this.getShownBox().toPolygon().draw(context, 1, true);
    context.fillStyle = "rgba(0, 0, 0, 0.5)";
    context.fill();
    if (this.startBox) return;
    const visible = this.handles.filter((handle) => handle.isVisible());
    for (const handle of visible) handle.drawOutline(context);
    for (const handle of visible) handle.draw(context, handle === this.activeHandle);
  }

  /** The resize handles lie on the frame, and win. */
  private updateActiveHandle(event: nuvel.ui.events.PointerEvent): void {
    if (this.startBox) return;
    const point = new nuvel.graphics.Vector2().setPoint(event.getPosition(this));
    const { x, y } = point.transform(this.getTransform().invert());
    const hit = (handle: Handle) => handle.isVisible() && handle.contains(x, y, event.isTouch());
    const [first, second] = this.handles.filter(hit);
    const handle = second ?? first ?? null;
    if (handle === this.activeHandle) return;
    this.activeHandle = handle;
    this.setCursor(handle?.getCursor() ?? null).invalidate();
  }

  private handlePointerDown(down: nuvel.ui.events.PointerDownEvent): void {
    if (this.startBox) return;
    this.updateActiveHandle(down);
    const handle = this.activeHandle;
    if (!handle) return;
    const start = this.cropBox.copy();
    const size = this.getPictureSize();
    this.startBox = start;
    down.onPointerMove().add((move) => {
      // A second finger has taken over.
      if (this.startBox !== start) return;
      const way = move.getDelta().rotate((-this.getQuarterTurns() * Math.PI) / 2);
      way.scale(1 / this.getZoom());
      this.cropBox =
        handle instanceof ResizeHandle
          ? resizeBox(start, way, handle.getAnchor(), size)
          : moveBox(start, way, size);
      this.invalidate();
    }, this);
    const end = () => this.endGesture(start);
    down.onPointerUp().add(end, this);
    down.onPointerCancel().add(end, this);
    this.invalidate();
    nuvel.ui.events.Event.PREVENT_AND_STOP(down);
  }

  /** What the first finger has done alone is taken back. */
  private handlePinch(pinch: nuvel.ui.events.PinchEvent<nuvel.ui.gestures.PinchContext>): void {
    const start = (this.startBox ?? this.cropBox).copy();
    const size = this.getPictureSize();
    if (size.isEmpty()) return;
    this.startBox = start;
    this.cropBox = start.copy();
    const context = pinch.getPinchContext();
    context.onChange().add((change) => {
      this.cropBox = scaleBox(start, change.getSpan() / pinch.getSpan(), size);
      this.invalidate();
    }, this);
    context.onEnd().add(() => this.endGesture(start), this);
    this.invalidate();
  }

  private endGesture(start: nuvel.graphics.Box2): void {
    if (this.startBox !== start) return;
    this.startBox = null;
    const { x, y, width, height } = this.cropBox;
    const change = [x - start.x, y - start.y, width - start.width, height - start.height];
    this.editablePicture?.setCropping(this.getCropping());
    this.invalidate();
    if (change.some(Boolean)) this.onChange().trigger(this);
  }
}
