import { IllegalArgumentError } from "@/zirca/errors";

/** One command of SVG path data; a lower-case type counts from the current point. */
export type PathCommand =
  | { type: "M" | "m" | "L" | "l" | "T" | "t"; x: number; y: number }
  | { type: "H" | "h"; x: number }
  | { type: "V" | "v"; y: number }
  | { type: "C" | "c"; x1: number; y1: number; x2: number; y2: number; x: number; y: number }
  | { type: "S" | "s"; x2: number; y2: number; x: number; y: number }
  | { type: "Q" | "q"; x1: number; y1: number; x: number; y: number }
  | PathArc
  | { type: "Z" | "z" };

export interface PathArc {
  type: "A" | "a";
  rx: number;
  ry: number;
  /** In degrees. */
  xAxisRotation: number;
  /** Flags are set by any number but 0. */
  largeArcFlag: number;
  sweepFlag: number;
  x: number;
  y: number;
}

type PathField = "x" | "y" | "x1" | "y1" | "x2" | "y2" | keyof Omit<PathArc, "type">;

/** The numbers of a command in the order of its text. */
const fieldsByType: Readonly<Record<string, readonly PathField[]>> = {
  M: ["x", "y"],
  L: ["x", "y"],
  H: ["x"],
  V: ["y"],
  C: ["x1", "y1", "x2", "y2", "x", "y"],
  S: ["x2", "y2", "x", "y"],
  Q: ["x1", "y1", "x", "y"],
  T: ["x", "y"],
  A: ["rx", "ry", "xAxisRotation", "largeArcFlag", "sweepFlag", "x", "y"],
  Z: [],
};

function getFields(type: string): readonly PathField[] | undefined {
  return fieldsByType[type.toUpperCase()];
}

function getNumbers(command: PathCommand): Readonly<Record<PathField, number>> {
  return command as unknown as Readonly<Record<PathField, number>>;
}

function toCommand(type: string, entries: Iterable<readonly [PathField, number]>): PathCommand {
  return { type, ...Object.fromEntries(entries) } as unknown as PathCommand;
}

/** Characters that belong to no number are skipped, and so are numbers that fill no command. */
export function parsePathCommands(text: string): PathCommand[] {
  if (text === "") return [];
  return text
    .trim()
    .split(/(?=[MLZHVCSQTA])/i)
    .flatMap(parseCommands);
}

/** Numbers may repeat after one letter: each group of them makes a command. */
function parseCommands(text: string): PathCommand[] {
  const letter = text.charAt(0);
  const fields = getFields(letter);
  if (fields === undefined) throw new IllegalArgumentError(`Unknown path command: ${letter}`);
  if (fields.length === 0) return [toCommand(letter, [])];

  const numbers = text.match(/[+-]?\d*\.?\d+(?:e[+-]?\d+)?/gi)?.map(Number) ?? [];
  const commands: PathCommand[] = [];
  let type = letter;
  for (let start = 0; start + fields.length <= numbers.length; start += fields.length) {
    commands.push(
      toCommand(
        type,
        fields.map((field, index) => [field, numbers[start + index]]),
      ),
    );
    // Further points after a move are lines.
    if (letter === "M") type = "L";
    if (letter === "m") type = "l";
  }
  return commands;
}

export function formatPathCommands(commands: readonly PathCommand[]): string {
  return commands
    .map((command) => {
      const fields = getFields(command.type);
      if (fields === undefined) throw new IllegalArgumentError("Unknown path command");
      const numbers = getNumbers(command);
      return command.type + fields.map((field) => numbers[field]).join(",");
    })
    .join(" ");
}

/** A scaled copy, relative commands included. */
export function scalePathCommands(
  commands: readonly PathCommand[],
  sx: number,
  sy = sx,
): PathCommand[] {
  return commands.map((command) =>
    mapNumbers(command, (field, value) => {
      switch (field) {
        case "x":
        case "x1":
        case "x2":
        case "rx":
          return value * sx;
        case "y":
        case "y1":
        case "y2":
        case "ry":
          return value * sy;
        default:
          return value;
      }
    }),
  );
}

/** A moved copy. Relative commands keep their offsets, but the first one counts from the origin. */
export function translatePathCommands(
  commands: readonly PathCommand[],
  dx: number,
  dy = dx,
): PathCommand[] {
  return commands.map((command, index) =>
    mapNumbers(command, (field, value) => {
      const isRelative = command.type === command.type.toLowerCase();
      if (isRelative && index > 0) return value;
      switch (field) {
        case "x":
        case "x1":
        case "x2":
          return value + dx;
        case "y":
        case "y1":
        case "y2":
          return value + dy;
        default:
          return value;
      }
    }),
  );
}

function mapNumbers(
  command: PathCommand,
  mapper: (field: PathField, value: number) => number,
): PathCommand {
  const numbers = getNumbers(command);
  const fields = getFields(command.type) ?? [];
  return toCommand(
    command.type,
    fields.map((field) => [field, mapper(field, numbers[field])]),
  );
}
