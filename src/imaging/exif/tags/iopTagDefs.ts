import { defineExifTags } from "./ExifTagDef";
import { ExifTagGroup } from "./ExifTagGroup";
import { ascii, uint32, undefinedBytes } from "./kinds";

/** The tags of the Interoperability IFD. */
export const iopTagDefs = defineExifTags(ExifTagGroup.Iop, {
  InteroperabilityIndex: ascii(1),
  InteroperabilityVersion: undefinedBytes(2),
  RelatedImageFileFormat: ascii(4096),
  RelatedImageWidth: uint32(4097),
  RelatedImageLength: uint32(4098),
});
