import { equals } from "@/zirca/array";
import { cacheResult } from "@/zirca/cache";
import { isEqual } from "@/zirca/protocols";
import type { Bytes } from "../Bytes";
import { ICCProfileDataView } from "./ICCProfileDataView";

export interface ICCProfileHeader {
  readonly size: number;
  readonly cmmType: string;
  /** Major and minor version, fix level, and two bytes without a meaning yet. */
  readonly version: readonly [number, number, number, number];
  readonly deviceClass: string;
  /** The colour space of the image's data, such as "RGB", "GRAY" or "CMYK". */
  readonly dataSpace: string;
  readonly connectionSpace: string;
  readonly dateTime: Date;
  readonly signature: string;
  readonly primaryPlatform: string;
  readonly flags: {
    readonly embeddedInFile: boolean;
    readonly dependentOnColorData: boolean;
  };
  readonly deviceManufacturer: string;
  readonly deviceModel: string;
  readonly deviceAttributes: {
    readonly transparency: boolean;
    readonly matte: boolean;
    readonly negativeMediaPolarity: boolean;
    readonly blackAndWhiteMedia: boolean;
  };
  readonly renderingIntent: number;
  readonly pcsIlluminant: readonly [number, number, number];
  readonly creator: string;
  readonly id: string;
}

/** The colour profile embedded in an image. */
export class ICCProfile {
  constructor(
    private readonly data: Bytes,
    /** Only some files name their profile. */
    private readonly name: string | null = null,
  ) {}

  /** The names don't count. */
  equals(other: unknown): boolean {
    return isEqual(this, other, ({ data }) => equals(this.data, data));
  }

  getData(): Bytes {
    return this.data;
  }

  getName(): string | null {
    return this.name;
  }

  @cacheResult
  getHeader(): ICCProfileHeader {
    const view = new ICCProfileDataView(this.data);
    // Of the flag fields, the last byte holds the lowest bits.
    return {
      size: view.getUint32(0),
      cmmType: view.getSignature(4),
      version: view.getVersion(8),
      deviceClass: view.getSignature(12),
      dataSpace: view.getColorSpace(16),
      connectionSpace: view.getColorSpace(20),
      dateTime: view.getDateTime(24),
      signature: view.getSignature(36),
      primaryPlatform: view.getSignature(40),
      flags: {
        embeddedInFile: view.getBit(47, 0),
        dependentOnColorData: view.getBit(47, 1),
      },
      deviceManufacturer: view.getSignature(48),
      deviceModel: view.getSignature(52),
      deviceAttributes: {
        transparency: view.getBit(63, 0),
        matte: view.getBit(63, 1),
        negativeMediaPolarity: view.getBit(63, 2),
        blackAndWhiteMedia: view.getBit(63, 3),
      },
      renderingIntent: view.getUint32(64),
      pcsIlluminant: view.getXYZ(68),
      creator: view.getSignature(80),
      id: view.getId(84),
    };
  }

  /** Newer versions, and profiles that go by way of Lab, are not understood everywhere. */
  isSupportedInAllBrowsers(): boolean {
    const { version, connectionSpace } = this.getHeader();
    return version[0] < 4 && connectionSpace === "XYZ";
  }
}
