import {
  ClipartElement,
  CropableElement,
  type Element,
  PictureElement,
  rendering,
  TextElement,
} from "../../composition";
import type { GestureCommand } from "../commands";
import { showToast } from "../dialogs";
import type { Editor } from "../editor/editor";
import { confirmFont, isFontMissing } from "../text-editor/font-changed-info-dialog";
import { HAS_MOVED, HIDDEN_RETRY } from "../viewer/viewer";
import {
  ContentGesture,
  type Gesture,
  MoveGesture,
  ResizeGesture,
  RotateGesture,
} from "./gestures";
import { AntennaRotateHandle, MoveHandle, ResizeHandle, RotateHandle } from "./handles";
import { CORNERS, type Context, HandleOperation, HudHandle } from "./handles/hud-handle";
import { hudConfig } from "./hud-config";
import { createPictureDrag } from "./picture-drag";
import { SnapFeedback } from "./snapping/snap-feedback";
import { SnapTargets } from "./snapping/snap-targets";
import { PictureControls } from "./toolbars/picture-controls";
import { ClipartToolbar, type HudToolbar, PictureToolbar, TextToolbar } from "./toolbars/toolbars";
import { PlacedTooltip } from "./tooltips";
import { WarningInfoDialog } from "./warning-info-dialog";
import "./hud.css";

type PointerEvent = nuvel.ui.events.PointerEvent;
type PointerDown = nuvel.ui.events.PointerDownEvent;

const { Vector2 } = nuvel.graphics;
const { NORTH_WEST, NORTH, NORTH_EAST, EAST, SOUTH_EAST, SOUTH, SOUTH_WEST, WEST } =
  nuvel.Direction;
const ANCHORS = [NORTH_WEST, NORTH, NORTH_EAST, EAST, SOUTH_EAST, SOUTH, SOUTH_WEST, WEST];
/** Milliseconds between the passes of pulsing feedback. */
const PULSE_STEP = 100;
/** Pixels: the tremor of a tap must not move or snap anything. */
const START_DISTANCE = 4;

/** The layer above the editor's canvas: frames, handles, snapping feedback and toolbars, and the gestures on them. */
export class Hud extends nuvel.ui.Component {
  static {
    nuvel.register(this, "qem.composer.Hud");
  }

  private readonly canvas = new nuvel.ui.Canvas();
  private readonly feedback: SnapFeedback;
  private readonly pictureToolbar: HudToolbar;
  private readonly clipartToolbar: HudToolbar;
  private readonly textToolbar: HudToolbar;
  private readonly pictureControls: PictureControls;
  private toolbar: HudToolbar | null = null;
  private controls: PictureControls | null = null;
  private handles: readonly HudHandle[] = [];
  private warningElements: readonly Element[] = [];
  private tooltips: readonly PlacedTooltip[] = [];
  /** What the mouse is over. */
  private active: HudHandle | Element | null = null;
  private lastPointerEvent: PointerEvent | null = null;
  private touchMode = window.matchMedia("(pointer: coarse)").matches;
  private command: GestureCommand | null = null;
  private gesture: Gesture | null = null;
  private dragging = false;

  constructor(private readonly editor: Editor) {
    super();
    this.append(this.canvas);
    this.feedback = new SnapFeedback(editor);
    this.pictureToolbar = new PictureToolbar(this);
    this.clipartToolbar = new ClipartToolbar(this);
    this.textToolbar = new TextToolbar(this);
    this.pictureControls = new PictureControls(this);
    this.canvas.onDraw().add(this.redrawInternal, this);
    this.onPointerMove().add(this.updateState, this);
    this.onPointerDown().add(this.handlePointerDown, this);
  }

  getEditor(): Editor {
    return this.editor;
  }

  isTouchMode(): boolean {
    return this.touchMode;
  }

  isDragging(): boolean {
    return this.dragging;
  }

  /** Whether a gesture or a drag runs. */
  isBusy(): boolean {
    return this.command !== null || this.dragging;
  }

  getHandles(): readonly HudHandle[] {
    return this.handles;
  }

  /** Builds handles, toolbar and controls for the editor's selection. */
  setup(): void {
    const selection = this.editor.getSelectedElements();
    const element = selection.at(-1) ?? null;
    this.handles = this.createHandles(selection);
    this.controls = this.showPanel(
      this.controls,
      element instanceof PictureElement && selection.length === 1 ? this.pictureControls : null,
      element,
    );
    this.toolbar = this.showPanel(this.toolbar, this.findToolbar(element), element);
    this.warningElements = this.editor.getWarningElements();
    this.updateState();
    this.redraw();
  }

  private createHandles(selection: readonly Element[]): HudHandle[] {
    const last = selection.at(-1);
    if (!last) return [];
    const mayMove = selection.every((element) => element.isMoveAllowed());
    const mayMoveContent =
      selection.length === 1 && last instanceof CropableElement && last.isCropAllowed();
    const handles: HudHandle[] = selection.map(
      (element) => new MoveHandle(this, element, mayMove, mayMoveContent),
    );
    if (selection.every((element) => element.isRotateAllowed())) {
      const Handle = hudConfig.isAntennaRotate() ? AntennaRotateHandle : RotateHandle;
      handles.push(...[0, 1, 2, 3].map((type) => new Handle(this, last, type)));
    }
    if (selection.every((element) => element.isResizeAllowed())) {
      handles.push(...ANCHORS.map((anchor) => new ResizeHandle(this, last, anchor)));
    }
    return handles;
  }

  private findToolbar(element: Element | null): HudToolbar | null {
    if (element instanceof PictureElement) return this.pictureToolbar;
    if (element instanceof ClipartElement) return this.clipartToolbar;
    return element instanceof TextElement ? this.textToolbar : null;
  }

  /** A panel that stays isn't put in anew: it would lose the focus. */
  private showPanel<P extends HudToolbar | PictureControls>(
    shown: P | null,
    wanted: P | null,
    element: Element | null,
  ): P | null {
    if (shown !== wanted) {
      shown?.setCompositionElement(null);
      shown?.remove();
      // It gets its place when it is drawn. The click that ends a tap comes earlier, and must not find its buttons.
      if (wanted) this.append(wanted.setXY(0, -1000));
    }
    wanted?.setCompositionElement(element);
    return wanted;
  }

  /** Only before the screen is drawn: the panels measure themselves, which has the browser lay out the page. */
  private updatePanels(): void {
    this.controls?.update(this.toolbar);
    this.toolbar?.update();
  }

  override redraw(delay = 0): this {
    if (delay > 0) return super.redraw(delay);
    this.draw();
    return this;
  }

  protected override draw(): void {
    this.canvas.invalidate();
  }

  redrawInternal(): void {
    const context = this.canvas.getContext2D();
    if (!context) {
      this.redraw(HIDDEN_RETRY);
      return;
    }
    const ratio = nuvel.ui.window.getDevicePixelRatio();
    context.clearRect(0, 0, context.canvas.width, context.canvas.height);
    context.save();
    context.scale(ratio, ratio);
    if (!this.isBusy()) this.drawPageMarks(context);
    if (this.gesture?.command.hasEffect()) {
      this.feedback.setPulseColor(context);
      if (this.gesture.drawFeedback?.(context, this.feedback) && this.feedback.isPulsing())
        this.redraw(PULSE_STEP);
    }
    for (const handle of this.handles) handle.drawOutline(context);
    for (const handle of this.handles) handle.draw(context, handle === this.active);
    context.restore();
    this.updatePanels();
    this.updateTooltips();
  }

  /** Tells which of several pages is the selected one. */
  private drawPageMarks(context: Context): void {
    const { editor } = this;
    const viewPage = editor.getSelectedPage();
    if (!viewPage || viewPage.getView().countPages() < 2) return;
    const [page, leg] = [viewPage.getPage(), hudConfig.getPageMarkerSize()];
    context.beginPath();
    for (const [across, down] of CORNERS) {
      const x = editor.mapX(viewPage.getX() + (across > 0 ? page.getWidth() : 0));
      const y = editor.mapY(viewPage.getY() + (down > 0 ? page.getHeight() : 0));
      context.moveTo(x, y);
      context.lineTo(x - across * leg, y);
      context.lineTo(x, y - down * leg);
      context.closePath();
    }
    context.fillStyle = hudConfig.getFrameColor();
    context.fill();
    context.strokeStyle = hudConfig.getFrameOutlineColor();
    context.lineWidth = hudConfig.getFrameOutlineWidth();
    context.stroke();
  }

  isTooltipsEnabled(): boolean {
    return nuvel.config.getBoolean("qem.composer.editor.tooltipsEnabled", true);
  }

  createTooltips(): void {
    this.removeTooltips();
    const view = this.editor.getView();
    if (view && this.isTooltipsEnabled()) this.tooltips = PlacedTooltip.createAll(view);
    for (const tooltip of this.tooltips) this.append(tooltip);
  }

  removeTooltips(): void {
    for (const tooltip of this.tooltips) tooltip.remove().destroy();
    this.tooltips = [];
  }

  updateTooltips(): void {
    for (const tooltip of this.tooltips) tooltip.placeIn(this.editor);
  }

  getHandleAt(x: number, y: number): HudHandle | null {
    const point = new Vector2(x, y);
    const hit = this.handles.filter((handle) => handle.contains(point));
    const getDistance = (handle: ResizeHandle) => handle.getPosition().sub(point).getLength();
    return (
      hit.findLast(
        (handle) =>
          handle instanceof MoveHandle &&
          handle.element === this.editor.getSelectedElement() &&
          handle.hasInCore(point),
      ) ??
      hit
        .filter((handle) => handle instanceof ResizeHandle)
        .sort((a, b) => getDistance(a) - getDistance(b))[0] ??
      hit.at(-1) ??
      null
    );
  }

  getWarningElementAt(x: number, y: number): Element | null {
    const { editor } = this;
    const point = editor.mapToComposition(x, y);
    const iconSize = rendering.rendererConfig.getWarningIconSize() / editor.getZoom();
    const isHit = (element: Element) => {
      const [icon, viewPage] = [element.getWarningIconPos(), editor.findViewPageOf(element)];
      if (!icon || !viewPage) return false;
      const half = Math.min(element.getWidth(), element.getHeight(), iconSize) / 2;
      return (
        Math.abs(point.getX() - viewPage.getX() - icon.getX()) < half &&
        Math.abs(point.getY() - viewPage.getY() - icon.getY()) < half
      );
    };
    return this.warningElements.find(isHit) ?? null;
  }

  canOpenWarningInfoDialog(element: Element): boolean {
    return element.getValidator().hasProblems();
  }

  private toOverlay(event: PointerEvent): nuvel.graphics.Vector2 {
    return new Vector2().setPoint(event.getPosition(this));
  }

  /** Whether the pointer is on a handle for resizing or turning, which may lie beside the element. */
  isOnGrip(event: PointerEvent): boolean {
    const { x, y } = this.toOverlay(event);
    const handle = this.getHandleAt(x, y);
    return handle !== null && !(handle instanceof MoveHandle);
  }

  /** Returns what is under the pointer. Only a mouse highlights it. */
  updateState(event = this.lastPointerEvent): HudHandle | Element | null {
    if (this.isBusy() || !event) return null;
    this.lastPointerEvent = event;
    const { x, y } = this.toOverlay(event);
    const target = this.getWarningElementAt(x, y) ?? this.getHandleAt(x, y);
    const active = event.isMouse() ? target : null;
    if (active !== this.active) {
      this.active = active;
      const plain =
        active && !(active instanceof HudHandle) && this.canOpenWarningInfoDialog(active)
          ? "help"
          : "inherit";
      this.setCursor(active instanceof HudHandle ? active.getCursor() : plain).redraw();
    }
    return target;
  }

  handlePointerDown(down: PointerDown): void {
    if (this.isBusy() || down.getButton() !== 0 || !down.isPrimary()) return;
    this.touchMode = down.isTouch();
    const target = this.updateState(down);
    const mark = target instanceof MoveHandle ? this.findOtherMark(down) : null;
    if (mark) {
      this.editor.setSelectedElements([mark]);
      this.startOnHandle(this.handles[0], down);
    } else if (target instanceof HudHandle) {
      this.startOnHandle(target, down);
    } else if (target && this.canOpenWarningInfoDialog(target)) {
      nuvel.ui.events.Event.PREVENT_AND_STOP(down);
      new WarningInfoDialog(target).closeWith(this).open();
    }
  }

  /** The name or sticker that is seen on the selected photo, or beside the selected text's words. */
  private findOtherMark(down: PointerDown): Element | null {
    const { editor } = this;
    if (down.getModifiers() !== 0 || editor.getSelectedElements().length > 1) return null;
    const mark = editor.findMark(down);
    return mark?.isMoveAllowed() && !editor.isSelectedElement(mark) ? mark : null;
  }

  private startOnHandle(handle: HudHandle, down: PointerDown): void {
    const { editor } = this;
    const { element } = handle;
    const view = editor.getView();
    const hasModifier = down.getModifiers() !== 0;
    const operation = handle.getOperation(hasModifier);
    if (!view || editor.isBusy()) return;
    if (operation === HandleOperation.MOVE_CONTENT) {
      this.startContentMove(element, down);
      return;
    }
    if (
      operation === HandleOperation.RESIZE &&
      element instanceof TextElement &&
      isFontMissing(element)
    ) {
      nuvel.ui.events.Event.PREVENT_AND_STOP(down);
      confirmFont(editor, element, () => element.change());
      return;
    }
    // A month's names and stickers mark its days, and the editor doesn't know where these are.
    const marksDay =
      operation === HandleOperation.MOVE &&
      !(element instanceof PictureElement) &&
      element.getPage()?.isMonth();
    const targets =
      hudConfig.getSnapLines() && !hasModifier && !marksDay
        ? new SnapTargets(view, editor.getSelectedElements())
        : null;
    if (operation === HandleOperation.ROTATE) {
      this.startGesture(
        new RotateGesture(
          editor,
          element,
          handle.getElementPosition(),
          this.toOverlay(down),
          targets,
        ),
        down,
      );
      return;
    }
    this.startGesture(
      handle instanceof ResizeHandle
        ? new ResizeGesture(editor, element, handle.anchor, targets)
        : new MoveGesture(editor, targets),
      down,
    );
    if (targets) editor.getRenderer().setSnapElement(editor.getSelectedElement());
  }

  /** Lets the pointer move the picture inside its frame. */
  startContentMove(element: Element, down: PointerDown): void {
    if (
      !(element instanceof CropableElement) ||
      !element.isCropAllowed() ||
      this.isBusy() ||
      this.editor.isBusy()
    )
      return;
    this.startGesture(new ContentGesture(this.editor, element), down);
    this.editor.getRenderer().setCroppingElement(element);
  }

  private startGesture(gesture: Gesture, down: PointerDown): void {
    this.setCommand(gesture.command);
    this.gesture = gesture;
    const pointer = down.getContext();
    // Another command or a second finger may have ended the gesture while its pointer is still down.
    down.onPointerMove().add((move) => {
      if (move.getDelta().getLength() >= START_DISTANCE) pointer.setAttribute(HAS_MOVED, true);
      if (this.gesture !== gesture || !pointer.getAttribute(HAS_MOVED)) return;
      gesture.step(move);
      this.editor.doCommand(gesture.command);
    }, this);
    const finish = () => this.gesture === gesture && this.finishCommand();
    down.onPointerUp().add(finish, this);
    down.onPointerCancel().add(finish, this);
  }

  getCommand(): GestureCommand | null {
    return this.command;
  }

  /** While a command is set, its elements announce nothing: previews, prices and screens follow once, at its end. */
  setCommand(command: GestureCommand | null): void {
    if (command) this.editor.finalizeReusableCommand();
    const former = this.command;
    this.command = command;
    this.gesture = null;
    for (const element of command?.getElements() ?? []) element.beginUpdate();
    for (const element of former?.getElements() ?? []) element.endUpdate();
    this.editor.redraw();
  }

  /** Records the running gesture as one undo step. */
  finishCommand(): void {
    const { command, editor } = this;
    if (!command) return;
    editor.getRenderer().setSnapElement(null);
    editor.getRenderer().setCroppingElement(null);
    this.setCommand(null);
    command.finalize();
    editor.doCommand(command);
  }

  /** Drags the picture out of an element. A tap would drop it onto whatever lies under the button. */
  startDrag(element: Element, down: PointerDown): void {
    const drag =
      element instanceof PictureElement && !this.isBusy() ? createPictureDrag(element, down) : null;
    if (!drag) return;
    const setDragging = (dragging: boolean) => {
      this.dragging = dragging;
      this.updatePanels();
      this.redraw();
    };
    drag.onDone().add(() => setDragging(false), this);
    let hasMoved = false;
    down.onPointerMove().add((move) => {
      if (hasMoved || move.getDelta().getLength() < START_DISTANCE) return;
      hasMoved = true;
      setDragging(true);
      drag.start();
    }, this);
    down.onPointerUp().add(() => hasMoved || showToast("qem.composer.dragElement.tooltip"), this);
  }

  override destroy(): void {
    for (const panel of [
      this.pictureToolbar,
      this.clipartToolbar,
      this.textToolbar,
      this.pictureControls,
    ])
      panel.destroy();
    super.destroy();
  }
}
