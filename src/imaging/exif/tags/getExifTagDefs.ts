/*
 * Finds the table of definitions that belongs to a group. Importing this module also loads all
 * five tables, and building them enters their definitions in the registry that `getExifTagDef`
 * searches.
 */
import { IllegalArgumentError } from "@/zirca/errors";
import type { ExifTagDef } from "./ExifTagDef";
import { ExifTagGroup } from "./ExifTagGroup";
import { gpsInfoTagDefs } from "./gpsInfoTagDefs";
import { imageTagDefs } from "./imageTagDefs";
import { iopTagDefs } from "./iopTagDefs";
import { photoTagDefs } from "./photoTagDefs";
import { thumbnailTagDefs } from "./thumbnailTagDefs";

/**
 * The Record type makes the compiler ask for a table whenever a group is added.
 */
const tables: Readonly<Record<ExifTagGroup, Readonly<Record<string, ExifTagDef>>>> = {
  [ExifTagGroup.Image]: imageTagDefs,
  [ExifTagGroup.Thumbnail]: thumbnailTagDefs,
  [ExifTagGroup.Photo]: photoTagDefs,
  [ExifTagGroup.Iop]: iopTagDefs,
  [ExifTagGroup.GPSInfo]: gpsInfoTagDefs,
};

/** The definitions of one group by name. */
export function getExifTagDefs(group: ExifTagGroup): Readonly<Record<string, ExifTagDef>> {
  // A group cast from a plain number, such as 5, has no table.
  const table = tables[group];
  if (table === undefined) throw new IllegalArgumentError(`Unknown Exif tag group: ${group}`);
  return table;
}
