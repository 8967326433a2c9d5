import type { Bytes } from "@/imaging/Bytes";
import { ICCProfile, type ICCProfileHeader } from "@/imaging/icc/ICCProfile";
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

const COLOR_TYPES: Readonly<Record<string, ColorType | undefined>> = {
  "RGB ": ColorType.RGB,
  GRAY: ColorType.GRAY,
  CMYK: ColorType.CMYK,
};

const CONNECTION_SPACES: Readonly<Record<string, ConnectionSpace | undefined>> = {
  "XYZ ": ConnectionSpace.XYZ,
  "Lab ": ConnectionSpace.LAB,
};

/** Fails when the profile's header is cut off. */
export function getIccInfo(profile: Bytes): IccInfo {
  const { version } = new ICCProfile(profile).getHeader();
  const view = new ICCProfileDataView(profile);
  return {
    version,
    dataSpace: COLOR_TYPES[view.getSignature(16)] ?? ColorType.OTHER,
    connectionSpace: CONNECTION_SPACES[view.getSignature(20)] ?? ConnectionSpace.OTHER,
  };
}

export function isIccSupportedInAllBrowsers({ version, connectionSpace }: IccInfo): boolean {
  return version[0] < 4 && connectionSpace === ConnectionSpace.XYZ;
}
