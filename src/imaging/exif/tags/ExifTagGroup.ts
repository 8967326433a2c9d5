/** The directory that a tag belongs to. The members' names are part of every tag's name. */
export enum ExifTagGroup {
  /** IFD0 */
  Image = 0,
  /** IFD1 */
  Thumbnail = 1,
  /** The Exif IFD */
  Photo = 2,
  /** The Interoperability IFD */
  Iop = 3,
  /** The GPS IFD */
  GPSInfo = 4,
}
