const { NORTH, SOUTH, EAST, WEST } = nuvel.Direction;

/** Where a box grows while the anchor stays: 1 to the right or down, −1 to the left or up, 0 not on that axis. */
export function getGrowth(anchor: nuvel.Direction): [x: number, y: number] {
  const along = (start: number, end: number) =>
    Number((anchor & start) !== 0) - Number((anchor & end) !== 0);
  return [along(WEST, EAST), along(NORTH, SOUTH)];
}
