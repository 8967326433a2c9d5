import { defineExifTags } from "./ExifTagDef";
import { ExifTagGroup } from "./ExifTagGroup";
import { imageTagDefs } from "./imageTagDefs";

/** The tags of IFD1: the same as those of IFD0. */
export const thumbnailTagDefs = defineExifTags(ExifTagGroup.Thumbnail, imageTagDefs);
