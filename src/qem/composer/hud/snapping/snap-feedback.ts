import type { Element } from "../../../composition";
import type { Editor } from "../../editor/editor";
import { type Context, traceDisc } from "../handles/hud-handle";
import { hudConfig } from "../hud-config";
import type { SnapLines } from "./snap-lines";
import { ANGLE_GRID, type SnapKind, snapToGrid } from "./snap-targets";

type Vector = nuvel.graphics.Vector2;

/** Shows what a gesture has snapped to. */
export class SnapFeedback {
  private readonly color1 = hudConfig.getSnapLineColor1();
  private readonly color2 = hudConfig.getSnapLineColor2();
  private readonly sizeIcon = new nuvel.graphics.Path(hudConfig.getSizeSnapIcon());
  private readonly angleIcon = new nuvel.graphics.Path(hudConfig.getAngleSnapIcon());

  constructor(private readonly editor: Editor) {}

  isPulsing(): boolean {
    return !this.color1.equals(this.color2);
  }

  /** From one colour to the other and back in 800 ms. */
  setPulseColor(context: Context): void {
    const share = 1 - Math.abs(((Date.now() / 4) % 200) / 100 - 1);
    const { color1: from, color2: to } = this;
    const mix = (channel: "getRed" | "getGreen" | "getBlue") =>
      Math.floor(from[channel]() + (to[channel]() - from[channel]()) * share);
    context.fillStyle = `rgb(${mix("getRed")}, ${mix("getGreen")}, ${mix("getBlue")})`;
    context.strokeStyle = context.fillStyle;
  }

  /** The points are in view coordinates. Returns whether a line is hit. */
  drawSnapLines(context: Context, lines: SnapLines, points: readonly Vector[]): boolean {
    const { editor } = this;
    const viewport = editor.getViewport();
    const hits: Vector[] = [];
    context.fillStyle = context.strokeStyle;
    for (let i = 0; i < lines.size(); i++) {
      const line = lines.get(i);
      if (!line.checkHit(points, hits)) continue;
      if (line.isVertical())
        context.fillRect(Math.round(editor.mapX(line.getPosition())), 0, 1, viewport.getHeight());
      else context.fillRect(0, Math.round(editor.mapY(line.getPosition())), viewport.getWidth(), 1);
    }
    for (const hit of hits) {
      traceDisc(context, hit.set(editor.mapX(hit.x), editor.mapY(hit.y)), 3);
      context.fill();
    }
    return hits.length > 0;
  }

  /** Returns whether there is any mark. */
  drawMarks(context: Context, snappings: ReadonlyMap<SnapKind, readonly Element[]>): boolean {
    context.lineWidth = 2;
    for (const [kind, elements] of snappings) {
      for (const element of elements) {
        if (kind === "angle") this.drawMark(context, element, this.angleIcon, 0);
        if (kind === "width" || kind === "size") this.drawMark(context, element, this.sizeIcon, 0);
        if (kind === "height" || kind === "size")
          this.drawMark(context, element, this.sizeIcon, Math.PI / 2);
      }
    }
    return snappings.size > 0;
  }

  private drawMark(
    context: Context,
    element: Element,
    icon: nuvel.graphics.Path,
    turn: number,
  ): void {
    const { editor } = this;
    const viewPage = editor.findViewPageOf(element);
    if (!viewPage) return;
    const size = 0.75 * element.getSize().getMinimum() * editor.getZoom();
    context.save();
    context.translate(
      editor.mapX(viewPage.getX() + element.getX()),
      editor.mapY(viewPage.getY() + element.getY()),
    );
    context.rotate(element.getRotation() + turn);
    context.scale(size, size);
    icon.apply(context, null, true);
    context.restore();
    context.stroke();
  }

  /** The angle grid on the circle on which the pointer started. `start` and `current` lead from the centre to it. */
  drawRotateSnapPoints(
    context: Context,
    centre: Vector,
    start: Vector,
    current: Vector,
    startRotation: number,
    turn: number,
  ): void {
    const radius = start.getLength();
    const snapped = snapToGrid(startRotation, turn);
    const startAngle = Math.atan2(start.y, start.x);
    const paint = (angle: number, opacity: number, trace: () => void) => {
      context.save();
      context.translate(centre.x, centre.y);
      context.rotate(angle);
      context.globalAlpha = opacity;
      context.beginPath();
      trace();
      context.fill();
      context.stroke();
      context.restore();
    };
    const traceMarker = (side: number) => () => {
      context.moveTo(radius + 10 * side, 0);
      context.lineTo(radius + 30 * side, -5);
      context.lineTo(radius + 30 * side, 5);
      context.closePath();
    };
    context.fillStyle = this.color1.toCSS();
    context.strokeStyle = this.color2.toCSS();
    context.lineWidth = 1;
    paint(startAngle + snapped, 1, traceMarker(-1));
    paint(Math.atan2(current.y, current.x), 1, traceMarker(1));
    for (let step = -2; step <= 2; step++) {
      const angle = snapped + step * ANGLE_GRID;
      const nearness = 1 - Math.abs(nuvel.math.getAngleDelta(turn, angle)) / (2.5 * ANGLE_GRID);
      paint(startAngle + angle, nuvel.math.clamp(Math.round(100 * nearness) / 100, 0, 1), () =>
        context.arc(radius, 0, 5, 0, 2 * Math.PI),
      );
    }
  }
}
