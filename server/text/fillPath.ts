import type { PathCommand } from "opentype.js";
import { badRequest } from "../http/Failure";

/** Steps of a curve: enough for letters that fill a page. */
const STEPS = 12;

/** Pixels that all edges together may cross: some hundred letters as large as the largest picture. */
const MAX_CROSSED = 20_000_000;

/**
 * How much of each pixel the outline covers, 0 to 1, row by row. Every edge adds its signed area to
 * the pixels it crosses; summing them up from the left gives what lies inside.
 */
export function fillPath(
  commands: readonly PathCommand[],
  width: number,
  height: number,
): Float32Array {
  const stride = width + 2;
  const areas = new Float32Array(stride * height);
  let crossed = 0;

  const line = (fromX: number, fromY: number, toX: number, toY: number) => {
    if (fromY === toY) return;
    const direction = fromY < toY ? 1 : -1;
    const [x0, y0, x1, y1] = direction > 0 ? [fromX, fromY, toX, toY] : [toX, toY, fromX, fromY];
    const slope = (x1 - x0) / (y1 - y0);
    for (let row = Math.max(0, Math.floor(y0)); row < Math.min(height, Math.ceil(y1)); row++) {
      const top = Math.max(y0, row);
      const bottom = Math.min(y1, row + 1);
      const a = clamp(x0 + (top - y0) * slope, width);
      const b = clamp(x0 + (bottom - y0) * slope, width);
      const [left, right] = a < b ? [a, b] : [b, a];
      const weight = direction * (bottom - top);
      crossed += 1 + right - left;
      if (crossed > MAX_CROSSED) throw badRequest("The letters of this text are too large");
      let covered = 0;
      for (let x = Math.floor(left); covered < 1; x++) {
        // The share of this edge that has passed by the pixel's right border, and where on average.
        const end = Math.min(right, x + 1);
        const start = Math.max(left, x);
        const share = right > left ? (end - start) / (right - left) : 1;
        const inside = x + 1 - (start + end) / 2;
        const i = row * stride + x;
        areas[i] = areas[i]! + weight * share * inside;
        areas[i + 1] = areas[i + 1]! + weight * share * (1 - inside);
        covered = end < right ? 0 : 1;
      }
    }
  };

  let [x, y, startX, startY] = [0, 0, 0, 0];
  const lineTo = (toX: number, toY: number) => {
    line(x, y, toX, toY);
    [x, y] = [toX, toY];
  };
  for (const command of commands) {
    if (command.type === "Z") {
      lineTo(startX, startY);
    } else if (command.type === "M") {
      [x, y, startX, startY] = [command.x, command.y, command.x, command.y];
    } else if (command.type === "L") {
      lineTo(command.x, command.y);
    } else {
      const [fromX, fromY] = [x, y];
      for (let step = 1; step <= STEPS; step++) {
        const t = step / STEPS;
        const s = 1 - t;
        if (command.type === "Q") {
          lineTo(
            s * s * fromX + 2 * s * t * command.x1 + t * t * command.x,
            s * s * fromY + 2 * s * t * command.y1 + t * t * command.y,
          );
        } else {
          const [a, b, c, d] = [s * s * s, 3 * s * s * t, 3 * s * t * t, t * t * t];
          lineTo(
            a * fromX + b * command.x1 + c * command.x2 + d * command.x,
            a * fromY + b * command.y1 + c * command.y2 + d * command.y,
          );
        }
      }
    }
  }

  const covers = new Float32Array(width * height);
  for (let row = 0; row < height; row++) {
    let sum = 0;
    for (let column = 0; column < width; column++) {
      sum += areas[row * stride + column]!;
      covers[row * width + column] = Math.min(1, Math.abs(sum));
    }
  }
  return covers;
}

const clamp = (x: number, width: number) => Math.min(width, Math.max(0, x));
