export interface SizeRecord {
  readonly width: number;
  readonly height: number;
}

/** Texts by locale; "c" holds for every locale without a text of its own. */
export type LocalizedText = Readonly<Record<string, string>>;

/** Option id to value id. */
export type OptionChoice = Readonly<Record<string, string>>;
