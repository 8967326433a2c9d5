const COPY = 1;
const MOVE = 2;
const LINK = 4;

/** What a drag may do or has done with the data: a set of bits. */
export type TransferMode = number;

const effects = new Map<string, TransferMode>([
  ["none", 0],
  ["copy", COPY],
  ["link", LINK],
  ["move", MOVE],
  ["copyMove", COPY | MOVE],
  ["linkMove", LINK | MOVE],
  ["copyLink", COPY | LINK],
]);

export const TransferMode = {
  NONE: 0,
  COPY,
  MOVE,
  LINK,
  COPY_OR_MOVE: COPY | MOVE,
  LINK_OR_MOVE: LINK | MOVE,
  COPY_OR_LINK: COPY | LINK,
  ANY: COPY | MOVE | LINK,

  /** The browser's own words for its drags. */
  fromEffect(effect: string): TransferMode {
    return effects.get(effect) ?? TransferMode.ANY;
  },

  toEffect(mode: TransferMode): string {
    return [...effects].find(([, value]) => value === mode)?.[0] ?? "all";
  },
};
