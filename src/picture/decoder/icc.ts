/*
 * Reads the header at the start of an ICC profile and reduces it to the few facts that matter for
 * showing an image in a browser. parseIccHeader() takes the fields from their fixed offsets,
 * getIccInfo() turns the signatures among them into enum values, and isIccSupportedInAllBrowsers()
 * judges by the result.
 */
import type { Bytes } from "@/imaging/Bytes";
import type { ICCProfileHeader } from "@/imaging/icc/ICCProfile";
import { ICCProfileDataView } from "@/imaging/icc/ICCProfileDataView";

export enum ColorType {
  RGB = "RGB",
  GRAY = "Gray",
  CMYK = "CMYK",
  OTHER = "Other",
}

/** The colour space by which a profile connects its own to others. */
export enum ConnectionSpace {
  XYZ = "XYZ",
  LAB = "Lab",
  OTHER = "Other",
}

/** What decides how well a browser shows an image with a profile. */
export interface IccInfo {
  readonly version: ICCProfileHeader["version"];
  readonly dataSpace: ColorType;
  readonly connectionSpace: ConnectionSpace;
}

/** A profile's header as it stands in the file: signatures keep their blanks. */
export interface IccHeader extends Omit<ICCProfileHeader, "cmmType" | "dateTime"> {
  readonly preferredCmmType: string;
  /** ISO 8601, in UTC. */
  readonly dateTime: string;
}

/**
 * The keys are whole signatures of four characters, so the blank in "RGB " counts. A signature
 * that is not listed ends up as OTHER in getIccInfo().
 */
const COLOR_TYPES: Readonly<Record<string, ColorType | undefined>> = {
  "RGB ": ColorType.RGB,
  GRAY: ColorType.GRAY,
  CMYK: ColorType.CMYK,
};

const CONNECTION_SPACES: Readonly<Record<string, ConnectionSpace | undefined>> = {
  "XYZ ": ConnectionSpace.XYZ,
  "Lab ": ConnectionSpace.LAB,
};

/** Fails when the header is cut off. */
export function parseIccHeader(profile: Bytes): IccHeader {
  const view = new ICCProfileDataView(profile);
  // The first argument is the byte offset in the profile. For getBit() the second is the bit,
  // counted from the lowest: 0x80 at offset 44 sets bit 7. The last field read ends at byte 99,
  // and a profile shorter than that fails as a whole, even if only its version is wanted.
  return {
    size: view.getUint32(0),
    preferredCmmType: view.getSignature(4),
    version: view.getVersion(8),
    deviceClass: view.getSignature(12),
    dataSpace: view.getSignature(16),
    connectionSpace: view.getSignature(20),
    dateTime: view.getDateTime(24).toISOString(),
    signature: view.getSignature(36),
    primaryPlatform: view.getSignature(40),
    flags: {
      embeddedInFile: view.getBit(44, 7),
      dependentOnColorData: view.getBit(44, 6),
    },
    deviceManufacturer: view.getSignature(48),
    deviceModel: view.getSignature(52),
    deviceAttributes: {
      transparency: view.getBit(56, 7),
      matte: view.getBit(56, 6),
      negativeMediaPolarity: view.getBit(56, 5),
      blackAndWhiteMedia: view.getBit(56, 4),
    },
    renderingIntent: view.getUint32(64),
    pcsIlluminant: view.getXYZ(68),
    creator: view.getSignature(80),
    id: view.getId(84),
  };
}

export function getIccInfo(profile: Bytes): IccInfo {
  const { version, dataSpace, connectionSpace } = parseIccHeader(profile);
  return {
    version,
    dataSpace: COLOR_TYPES[dataSpace] ?? ColorType.OTHER,
    connectionSpace: CONNECTION_SPACES[connectionSpace] ?? ConnectionSpace.OTHER,
  };
}

/**
 * Both conditions must hold: version 2.1 over XYZ passes, while 4.3 over XYZ and 2.0 over Lab do
 * not. The data space plays no part.
 */
export function isIccSupportedInAllBrowsers({ version, connectionSpace }: IccInfo): boolean {
  return version[0] < 4 && connectionSpace === ConnectionSpace.XYZ;
}
