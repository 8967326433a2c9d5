import { defineExifTags } from "./ExifTagDef";
import { ExifTagGroup } from "./ExifTagGroup";
import { ascii, bytes, rational, rationals, uint8, uint16, undefinedBytes } from "./kinds";

/** The tags of the GPS IFD. */
export const gpsInfoTagDefs = defineExifTags(ExifTagGroup.GPSInfo, {
  GPSVersionID: bytes(0),
  GPSLatitudeRef: ascii(1),
  GPSLatitude: rationals(2),
  GPSLongitudeRef: ascii(3),
  GPSLongitude: rationals(4),
  GPSAltitudeRef: uint8(5),
  GPSAltitude: rational(6),
  GPSTimeStamp: rationals(7),
  GPSSatellites: ascii(8),
  GPSStatus: ascii(9),
  GPSMeasureMode: ascii(10),
  GPSDOP: rational(11),
  GPSSpeedRef: ascii(12),
  GPSSpeed: rational(13),
  GPSTrackRef: ascii(14),
  GPSTrack: rational(15),
  GPSImgDirectionRef: ascii(16),
  GPSImgDirection: rational(17),
  GPSMapDatum: ascii(18),
  GPSDestLatitudeRef: ascii(19),
  GPSDestLatitude: rationals(20),
  GPSDestLongitudeRef: ascii(21),
  GPSDestLongitude: rationals(22),
  GPSDestBearingRef: ascii(23),
  GPSDestBearing: rational(24),
  GPSDestDistanceRef: ascii(25),
  GPSDestDistance: rational(26),
  GPSProcessingMethod: undefinedBytes(27),
  GPSAreaInformation: undefinedBytes(28),
  GPSDateStamp: ascii(29),
  GPSDifferential: uint16(30),
});
