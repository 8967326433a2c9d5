import type { ExifTagGroup } from "./ExifTagGroup";
import type { ExifRawValue, ExifTagType } from "./ExifTagType";
import type { ExifValueConverter } from "./ExifValueConverter";

export interface ExifTagKind<Raw extends ExifRawValue = ExifRawValue, Value = unknown> {
  readonly tag: number;
  /** The type of new tags; a tag from a file keeps the type found there. */
  readonly type: ExifTagType;
  /** Without one, the raw value is the value. */
  readonly converter?: ExifValueConverter<Raw, Value>;
}

/** What is known of a tag. It selects the tags of its group and number, whatever their type. */
export interface ExifTagDef<Raw extends ExifRawValue = ExifRawValue, Value = unknown>
  extends ExifTagKind<Raw, Value> {
  readonly name: string;
  readonly group: ExifTagGroup;
}

const registry = new Map<ExifTagGroup, Map<number, ExifTagDef>>();

/** Defines a tag and records it. */
export function exifTagDef<Raw extends ExifRawValue, Value = Raw>(
  name: string,
  group: ExifTagGroup,
  tag: number,
  type: ExifTagType,
  converter?: ExifValueConverter<Raw, Value>,
): ExifTagDef<Raw, Value> {
  return recordExifTagDef({ name, group, tag, type, converter });
}

/** Makes a definition the one of its group and number. */
export function recordExifTagDef<Def extends ExifTagDef>(definition: Def): Def {
  const { group, tag } = definition;
  let definitions = registry.get(group);
  if (definitions === undefined) {
    definitions = new Map();
    registry.set(group, definitions);
  }
  definitions.set(tag, definition);
  return definition;
}

export function getExifTagDef(group: ExifTagGroup, tag: number): ExifTagDef | null {
  return registry.get(group)?.get(tag) ?? null;
}

type ExifTagDefs<Kinds> = {
  readonly [Name in keyof Kinds]: Kinds[Name] extends ExifTagKind<infer Raw, infer Value>
    ? ExifTagDef<Raw, Value>
    : never;
};

/** Defines the tags of one group by their names. */
export function defineExifTags<Kinds extends Readonly<Record<string, ExifTagKind>>>(
  group: ExifTagGroup,
  kinds: Kinds,
): ExifTagDefs<Kinds> {
  const definitions = Object.entries(kinds).map(([name, { tag, type, converter }]) => [
    name,
    exifTagDef(name, group, tag, type, converter),
  ]);
  return Object.fromEntries(definitions);
}
