import { Layer } from "@/duvane/scene/Layer";
import { SizedNode } from "@/duvane/scene/SizedNode";
import type { Time } from "@/duvane/scene/Time";
import type { AnyCanvasContext2D } from "@/zirca/graphics";
import { getAngleDelta } from "@/zirca/math";
import type { AffineTransform } from "@/zirca/math/AffineTransform";
import { Direction } from "@/zirca/math/Direction";
import type { Point } from "@/zirca/math/Point";
import { getDevicePixelRatio } from "@/zirca-ui/window";
import type { PageElement } from "../../composition/PageElement";
import type { SnapAngle } from "../../composition/snap/SnapAngle";
import type { SnapLine } from "../../composition/snap/SnapLine";
import type { SnapSize } from "../../composition/snap/SnapSize";
import type { PageGroupNode } from "../../rendering/page/PageGroupNode";

export const TransformationType = { NONE: 0, MOVE: 1, RESIZE: 2, ROTATE: 3 } as const;
export type TransformationType = (typeof TransformationType)[keyof typeof TransformationType];

/** In milliseconds. */
const FADE_DURATION = 400;
/** Of the colour, in radians a second. */
const PULSE_SPEED = Math.PI;
/** In CSS pixels. */
const POINT_RADIUS = 5;
// Of the size markers, in pixels of the canvas.
const TICK_REACH = 8;
const MARKER_SHORTENING = 10;

const TOLERANCE = 0.001;
const QUARTER_TURN = Math.PI / 2;

/** Shows during a gesture what it snaps to: lines and points, equal sizes and equal angles. */
export class SnapLineNode extends SizedNode {
  /** Like the lines, in the coordinates of the element's page. */
  private snapPoints: readonly Point[] = [];
  private resizeDirection = Direction.CENTER;
  private startTime = 0;
  private blendFactor = 0;

  constructor(
    private readonly pageGroupNode: PageGroupNode,
    private readonly transformingElement: PageElement,
    private readonly transformationType: TransformationType,
    private snapLines: readonly SnapLine[] = [],
    private readonly snapSizes: readonly SnapSize[] = [],
    private readonly snapAngles: readonly SnapAngle[] = [],
  ) {
    super(pageGroupNode.getWidth(), pageGroupNode.getHeight());
    this.setLayers(Layer.GUIDE);
  }

  getSnapLines(): SnapLine[] {
    return [...this.snapLines];
  }

  setSnapLines(lines: readonly SnapLine[], points: readonly Point[] = []): this {
    this.snapLines = lines;
    this.snapPoints = points;
    return this;
  }

  setResizeDirection(direction: Direction): this {
    this.resizeDirection = direction;
    return this;
  }

  /** For diagnostics: marks every element, snapped or not. */
  getDrawAll(): boolean {
    return Reflect.get(globalThis, "debugSnapLines") === true;
  }

  override update(time: Time): void {
    this.startTime ||= time.getNow();
    const age = time.getNow() - this.startTime;
    this.setOpacity(age / FADE_DURATION);
    this.blendFactor = 0.5 - 0.5 * Math.cos((PULSE_SPEED * age) / 1000);
  }

  /** Never finishes, which keeps the colour pulsing. */
  override draw(context: AnyCanvasContext2D, transform: AffineTransform): boolean {
    const { transformationType: type } = this;
    if (!this.transformingElement.isOnPage()) return false;
    const { snapLinePrimaryColor, snapLineSecondaryColor } = this.pageGroupNode.getConfig();
    const color = snapLinePrimaryColor
      .toRGBA()
      .blend(snapLineSecondaryColor.toRGBA(), this.blendFactor)
      .toCSS();
    const ratio = getDevicePixelRatio();
    context.save();
    context.strokeStyle = color;
    context.fillStyle = color;
    context.lineWidth = ratio;
    context.beginPath();
    if (type === TransformationType.MOVE || type === TransformationType.RESIZE)
      this.drawLines(context, transform, ratio);
    if (type === TransformationType.RESIZE) this.traceEqualSizes(context, transform);
    if (type === TransformationType.ROTATE) this.traceEqualAngles(context, transform);
    context.stroke();
    context.restore();
    return false;
  }

  /** Fills the points, and leaves the lines as the path. */
  private drawLines(context: AnyCanvasContext2D, transform: AffineTransform, ratio: number): void {
    const offset = this.transformingElement.getPage().getPosition();
    const toCanvas = (point: Point) => {
      const { x, y } = point.add(offset).transform(transform);
      return [toCrisp(x, ratio), toCrisp(y, ratio)] as const;
    };
    for (const point of this.snapPoints) {
      const [x, y] = toCanvas(point);
      context.moveTo(x, y);
      context.arc(x, y, POINT_RADIUS * ratio, 0, 2 * Math.PI);
    }
    context.fill();
    context.beginPath();
    for (const line of this.snapLines) {
      context.moveTo(...toCanvas(line.getValue().getRenderStartPoint()));
      context.lineTo(...toCanvas(line.getValue().getRenderEndPoint()));
    }
  }

  private traceEqualSizes(context: AnyCanvasContext2D, transform: AffineTransform): void {
    const { transformingElement: element, snapSizes, resizeDirection: direction } = this;
    const drawAll = this.getDrawAll();
    if (!drawAll && snapSizes.length === 0) return;
    const hasOwnSize = snapSizes.some(
      (size) => size.getElements().includes(element) && size.getSnapDistance(element) < TOLERANCE,
    );
    for (const isWidth of [true, false]) {
      const measure = (subject: PageElement) =>
        isWidth ? subject.getWidth() : subject.getHeight();
      const isCompared = isWidth
        ? Direction.isHorizontal(direction)
        : Direction.isVertical(direction);
      const marked = this.getOthers().filter(
        (other) =>
          drawAll || (isCompared && Math.abs(measure(other) - measure(element)) < TOLERANCE),
      );
      if (drawAll || hasOwnSize || marked.length > 0) marked.push(element);
      for (const subject of marked) traceSize(context, transform, subject, isWidth);
    }
  }

  private traceEqualAngles(context: AnyCanvasContext2D, transform: AffineTransform): void {
    const angle = this.transformingElement.getRotation();
    const drawAll = this.getDrawAll();
    if (!drawAll && !this.snapAngles.some((snap) => snap.isDuplicateOfValue(angle))) return;
    const marked = this.getOthers().filter(
      (other) => drawAll || isAngleAligned(angle, other.getRotation()),
    );
    if (drawAll || marked.length > 0) marked.push(this.transformingElement);
    for (const subject of marked) traceRightAngle(context, transform, subject, angle);
  }

  private getOthers(): PageElement[] {
    const editor = this.pageGroupNode.getViewNode().getSceneInteractor()?.getEditor();
    return this.pageGroupNode
      .getPageGroup()
      .getStack()
      .filter(
        (element) => element !== this.transformingElement && !editor?.isElementSelected(element),
      );
  }
}

/** The nearest place where a line of this width covers whole pixels. */
function toCrisp(position: number, lineWidth: number): number {
  return Math.round(position - lineWidth / 2) + lineWidth / 2;
}

/** Whether the angles differ by whole quarter turns. */
function isAngleAligned(a: number, b: number): boolean {
  const rest = Math.abs(getAngleDelta(a, b)) % QUARTER_TURN;
  return rest < TOLERANCE || rest > QUARTER_TURN - TOLERANCE;
}

function enter(
  context: AnyCanvasContext2D,
  transform: AffineTransform,
  element: PageElement,
  angle: number,
): void {
  context.save();
  transform.apply(context);
  context.translate(element.getAbsoluteX(), element.getAbsoluteY());
  context.rotate(angle);
}

/** A measuring line with a tick at each end, near the top or the left of the element. */
function traceSize(
  context: AnyCanvasContext2D,
  transform: AffineTransform,
  element: PageElement,
  isWidth: boolean,
): void {
  const scale = transform.getScaleX();
  const size = isWidth ? element.getSize() : element.getSize().swap();
  const tick = TICK_REACH / scale;
  const reach = (size.getWidth() - MARKER_SHORTENING / scale) / 2;
  const y = 2 * tick - 0.45 * size.getHeight();
  enter(context, transform, element, element.getRotation() - (isWidth ? 0 : QUARTER_TURN));
  context.moveTo(-reach, y);
  context.lineTo(reach, y);
  for (const x of [-reach, reach]) {
    context.moveTo(x, y - tick);
    context.lineTo(x, y + tick);
  }
  context.restore();
}

function traceRightAngle(
  context: AnyCanvasContext2D,
  transform: AffineTransform,
  element: PageElement,
  angle: number,
): void {
  const leg = 0.8 * element.getSize().min();
  enter(context, transform, element, angle);
  context.translate(-leg / 2, leg / 2);
  context.moveTo(0, -leg);
  context.lineTo(0, 0);
  context.lineTo(leg, 0);
  context.moveTo(0, -0.6 * leg);
  context.arc(0, 0, 0.6 * leg, -QUARTER_TURN, 0);
  context.restore();
}
