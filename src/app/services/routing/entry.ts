/** What each of the application's entries in the browser's history says of its place there. */
export interface Entry {
  /** The router's number of the entry, by which it finds back when a screen refuses to be left. */
  readonly ɵrouterPageId: number;
  /** The URL of the entry below. The first one has none. */
  readonly previousUrl?: string;
  /** The number of the last entry, beyond which there is nothing to go forward to. */
  readonly lastPage: number;
}

/** The entry that the browser shows. Others can't be read. */
export function readEntry({ state }: Pick<History, "state">): Entry {
  return { ɵrouterPageId: 0, lastPage: 0, ...state };
}
