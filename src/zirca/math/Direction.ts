import { IllegalArgumentError } from "../errors";

/** The compass directions as bits: a diagonal is the sum of its two sides. */
export enum Direction {
  CENTER = 0,
  WEST = 1,
  EAST = 2,
  NORTH = 4,
  SOUTH = 8,
  NORTH_WEST = 5,
  SOUTH_WEST = 9,
  NORTH_EAST = 6,
  SOUTH_EAST = 10,
}

/** Clockwise in steps of 45 degrees. */
const STEPS = [
  Direction.NORTH_WEST,
  Direction.NORTH,
  Direction.NORTH_EAST,
  Direction.EAST,
  Direction.SOUTH_EAST,
  Direction.SOUTH,
  Direction.SOUTH_WEST,
  Direction.WEST,
] as const;

interface Texts {
  /** Also the form in stored designs. */
  readonly name: string;
  readonly cursor: string;
  readonly bidirectionalCursor: string;
}

const TEXTS: Readonly<Partial<Record<number, Texts>>> = {
  [Direction.CENTER]: texts("center", "crosshair", "crosshair"),
  [Direction.WEST]: texts("west", "w-resize", "ew-resize"),
  [Direction.EAST]: texts("east", "e-resize", "ew-resize"),
  [Direction.NORTH]: texts("north", "n-resize", "ns-resize"),
  [Direction.SOUTH]: texts("south", "s-resize", "ns-resize"),
  [Direction.NORTH_WEST]: texts("north-west", "nw-resize", "nwse-resize"),
  [Direction.SOUTH_WEST]: texts("south-west", "sw-resize", "nesw-resize"),
  [Direction.NORTH_EAST]: texts("north-east", "ne-resize", "nesw-resize"),
  [Direction.SOUTH_EAST]: texts("south-east", "se-resize", "nwse-resize"),
};

function texts(name: string, cursor: string, bidirectionalCursor: string): Texts {
  return { name, cursor, bidirectionalCursor };
}

export namespace Direction {
  /** Reads the names of the members and of stored designs, in any letter case. */
  // biome-ignore lint/suspicious/noShadowRestrictedNames: callers write Direction.valueOf
  export function valueOf(name: string): Direction {
    const key = name.toUpperCase().replace("-", "_");
    const direction: unknown = Direction[key as keyof typeof Direction];
    // The members' numbers are keys too, and give names.
    if (typeof direction !== "number") {
      throw new IllegalArgumentError(`Invalid direction name: ${name}`);
    }
    return direction;
  }

  export function isCorner(direction: Direction): boolean {
    return isDirection(direction) && isHorizontal(direction) && isVertical(direction);
  }

  export function isEdge(direction: Direction): boolean {
    return isDirection(direction) && isHorizontal(direction) !== isVertical(direction);
  }

  /** Also true for the diagonals. */
  export function isHorizontal(direction: Direction): boolean {
    return (direction & (Direction.WEST | Direction.EAST)) !== 0;
  }

  /** Also true for the diagonals. */
  export function isVertical(direction: Direction): boolean {
    return (direction & (Direction.NORTH | Direction.SOUTH)) !== 0;
  }

  export function toCursor(direction: Direction, bidirectional = false): string {
    const found = TEXTS[direction];
    return (bidirectional ? found?.bidirectionalCursor : found?.cursor) ?? "crosshair";
  }

  export function toCSS(direction: Direction, prefix = "", suffix = ""): string {
    const found = TEXTS[direction];
    if (found === undefined) {
      throw new IllegalArgumentError(`No CSS class name for direction ${direction}`);
    }
    return `${prefix}${found.name}${suffix}`;
  }

  /** The number of 45 degree steps clockwise from north-west. */
  export function toAngle(direction: Direction): number {
    const step = (STEPS as readonly Direction[]).indexOf(direction);
    if (step === -1) throw new IllegalArgumentError(`No angle found for direction: ${direction}`);
    return step;
  }

  /** Any number of steps, turning round and round; fractions are cut off. */
  export function fromAngle(step: number): Direction {
    return STEPS[step & 7];
  }

  /** By steps of 45 degrees, clockwise. */
  export function rotate(direction: Direction, steps: number): Direction {
    return direction === Direction.CENTER ? direction : fromAngle(toAngle(direction) + steps);
  }

  export function invert(direction: Direction): Direction {
    return rotate(direction, 4);
  }

  export function toJSON(direction: Direction): string {
    return toCSS(direction);
  }

  export function fromJSON(json: string): Direction {
    return valueOf(json);
  }

  function isDirection(direction: number): boolean {
    return TEXTS[direction] !== undefined;
  }
}
