import { IllegalEnumError } from "../errors";

const NORTH = 1;
const SOUTH = 2;
const EAST = 4;
const WEST = 8;
/** No edge flag, and yet not 0, so that a direction always counts as given. */
const CENTER = 16;

/** An edge, a corner (the union of its two edges) or the centre: test edges with `direction & Direction.WEST`. */
export type Direction = number;

const clockwise = [
  NORTH | WEST,
  NORTH,
  NORTH | EAST,
  EAST,
  SOUTH | EAST,
  SOUTH,
  SOUTH | WEST,
  WEST,
];

const names = new Map<Direction, string>([
  [CENTER, "center"],
  [NORTH, "north"],
  [EAST, "east"],
  [WEST, "west"],
  [SOUTH, "south"],
  [NORTH | EAST, "north-east"],
  [SOUTH | EAST, "south-east"],
  [NORTH | WEST, "north-west"],
  [SOUTH | WEST, "south-west"],
]);

export const Direction = {
  NORTH,
  SOUTH,
  EAST,
  WEST,
  NORTH_EAST: NORTH | EAST,
  NORTH_WEST: NORTH | WEST,
  SOUTH_EAST: SOUTH | EAST,
  SOUTH_WEST: SOUTH | WEST,
  CENTER,

  isEdge(direction: Direction): boolean {
    return Direction.isHorizontal(direction) || Direction.isVertical(direction);
  },

  isCorner(direction: Direction): boolean {
    return clockwise.indexOf(direction) % 2 === 0;
  },

  /** The east or west edge; a corner is neither horizontal nor vertical. */
  isHorizontal(direction: Direction): boolean {
    return direction === EAST || direction === WEST;
  },

  isVertical(direction: Direction): boolean {
    return direction === NORTH || direction === SOUTH;
  },

  /** The octant counted clockwise from north-west (0); one octant is 45 degrees. */
  toAngle(direction: Direction): number {
    const octant = clockwise.indexOf(direction);
    if (octant < 0) {
      throw new IllegalEnumError(`No angle for direction ${direction}`);
    }
    return octant;
  },

  toClass(direction: Direction, prefix = "", suffix = ""): string {
    const name = names.get(direction);
    if (name === undefined) {
      throw new IllegalEnumError(`No class name for direction ${direction}`);
    }
    return prefix + name + suffix;
  },
};
