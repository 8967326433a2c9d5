/*
 * Turns path text into a list of commands with absolute coordinates, so that drawing and measuring
 * have few cases to handle. A cursor moves through the text with sticky patterns, and each round
 * of the main loop reads one command with its operands. The pen position, the start of the subpath
 * and the last control point carry over between rounds, as relative, closing and smooth commands
 * depend on them.
 */
import { type Arc, getEllipse } from "./arc";

export type PathCommand =
  | readonly [letter: "M" | "L", x: number, y: number]
  | readonly [letter: "Q", x1: number, y1: number, x: number, y: number]
  | readonly [letter: "C", x1: number, y1: number, x2: number, y2: number, x: number, y: number]
  | readonly [letter: "A", ...arc: Arc]
  | readonly [letter: "Z"];

/**
 * Matches just at `lastIndex` and stops where a second sign or point begins: "30-20" is 30 and
 * -20, "1.5.5" is 1.5 and .5.
 */
const number = /[\s,]*([-+]?(?:\d+\.?\d*|\.\d+)(?:e[-+]?\d+)?)/iy;
/** The flags of an arc may stand without any space: "a1 1 0 01.5.5". */
const flag = /[\s,]*([01])/y;
const letter = /[\s,]*([MLHVCSQTAZ])/iy;
const rest = /[\s,]*$/y;

/** Reads SVG path data into absolute commands of a few kinds. */
export function parsePath(text: string): PathCommand[] {
  const commands: PathCommand[] = [];
  let position = 0;
  let x = 0;
  let y = 0;
  let startX = 0;
  let startY = 0;
  /** The last control point, which a smooth curve of the same kind mirrors. */
  let controlX = 0;
  let controlY = 0;
  let command = "";

  const read = (pattern: RegExp): string | null => {
    // The patterns are shared between calls, so the index is set each time. The position moves on
    // a match alone, which lets another pattern try the same place.
    pattern.lastIndex = position;
    const match = pattern.exec(text);
    if (match) {
      position = pattern.lastIndex;
    }
    // `rest` has no group and yields an empty string, which must stay distinct from null for no
    // match.
    return match && (match[1] ?? "");
  };
  const operand = (pattern = number): number => {
    const value = read(pattern);
    if (value === null) {
      throw new SyntaxError(`Number expected at "${text.slice(position, position + 20)}"`);
    }
    return Number(value);
  };

  // Blank text ends here at once and gives an empty list.
  while (read(rest) === null) {
    const next = read(letter);
    if (next === null) {
      // More operands repeat the command; after a move they are lines.
      if (command === "" || command === "Z" || command === "z") {
        throw new SyntaxError(`Command expected at "${text.slice(position, position + 20)}"`);
      }
      // "m10 10 30 5" thus draws a relative line from (10, 10) to (40, 15).
      command = command === "M" ? "L" : command === "m" ? "l" : command;
    } else if (commands.length === 0 && next !== "M" && next !== "m") {
      throw new SyntaxError("A path begins with a move");
    }
    // Taken before the command changes, as smooth curves need to know what came before them.
    const previous = command.toUpperCase();
    command = next ?? command;
    const kind = command.toUpperCase();
    const isRelative = command !== kind;
    // Fixed for the whole command: all points of a relative curve count from where it starts, not
    // from each other.
    const originX = isRelative ? x : 0;
    const originY = isRelative ? y : 0;
    const nextX = () => originX + operand();
    const nextY = () => originY + operand();

    switch (kind) {
      case "M":
        x = startX = nextX();
        y = startY = nextY();
        commands.push(["M", x, y]);
        break;
      case "L":
        x = nextX();
        y = nextY();
        commands.push(["L", x, y]);
        break;
      case "H":
        x = nextX();
        commands.push(["L", x, y]);
        break;
      case "V":
        y = nextY();
        commands.push(["L", x, y]);
        break;
      case "C":
      case "S": {
        const isSmooth = kind === "S";
        const mirrors = previous === "C" || previous === "S";
        // Must come before the control point is overwritten. At (70, 60) with a last control point
        // of (60, 10), the mirrored one is (80, 110).
        const x1 = isSmooth ? (mirrors ? 2 * x - controlX : x) : nextX();
        const y1 = isSmooth ? (mirrors ? 2 * y - controlY : y) : nextY();
        controlX = nextX();
        controlY = nextY();
        x = nextX();
        y = nextY();
        commands.push(["C", x1, y1, controlX, controlY, x, y]);
        break;
      }
      case "Q":
      case "T": {
        const isSmooth = kind === "T";
        const mirrors = previous === "Q" || previous === "T";
        // The mirrored point is stored too, so a chain of T commands keeps swinging from side to
        // side.
        controlX = isSmooth ? (mirrors ? 2 * x - controlX : x) : nextX();
        controlY = isSmooth ? (mirrors ? 2 * y - controlY : y) : nextY();
        x = nextX();
        y = nextY();
        commands.push(["Q", controlX, controlY, x, y]);
        break;
      }
      case "A": {
        const rx = Math.abs(operand());
        const ry = Math.abs(operand());
        const rotation = (-operand() * Math.PI) / 180;
        // With the number pattern "01.5.5" would begin with 01.5 and swallow both flags.
        const largeArc = operand(flag) === 1;
        const sweep = operand(flag) === 1;
        const endX = nextX();
        const endY = nextY();
        const arc = getEllipse(x, y, endX, endY, rx, ry, rotation, largeArc, sweep);
        // Without an ellipse the arc becomes a straight line to the same end point.
        commands.push(arc ? ["A", ...arc] : ["L", endX, endY]);
        x = endX;
        y = endY;
        break;
      }
      case "Z":
        // A relative command after the close counts from the start of the subpath.
        x = startX;
        y = startY;
        commands.push(["Z"]);
    }
  }
  return commands;
}
