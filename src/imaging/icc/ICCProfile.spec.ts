/*
 * Builds a 128-byte profile header by hand and checks what ICCProfile makes of it: the decoded
 * fields, the browser check, the failure on short data, and equality. The tests start from
 * createProfile, whose defaults pass the browser check, and override just the field they are
 * about.
 */
import { describe, expect, it } from "vitest";
import { ExtendedDataView } from "@/zirca/ExtendedDataView";
import { ICCProfile } from "./ICCProfile";

interface Fields {
  readonly version?: readonly [number, number];
  readonly dataSpace?: string;
  readonly connectionSpace?: string;
}

/**
 * The second version byte, 0x10, holds minor version 1 and fix level 0, one in each half.
 */
function createProfile({
  version = [2, 0x10],
  dataSpace = "RGB ",
  connectionSpace = "XYZ ",
}: Fields = {}): ICCProfile {
  const data = new Uint8Array(128);
  const view = new ExtendedDataView(data);
  view.setUint8Array(8, version);
  view.setNullTerminatedString(16, dataSpace);
  view.setNullTerminatedString(20, connectionSpace);
  view.setUint16Array(24, [2024, 1, 15, 12, 30, 0]);
  view.setUint8(47, 1);
  // 9 is binary 1001, so bits 0 and 3 are set: transparency and black-and-white media.
  view.setUint8(63, 9);
  // Three numbers of four bytes: 0xf6d6 / 65536 is about 0.9642, then 1 + 0, then -1 + 0x8000 /
  // 65536 = -0.5.
  view.setUint8Array(68, [0, 0, 0xf6, 0xd6, 0, 1, 0, 0, 0xff, 0xff, 0x80, 0]);
  // The last of the id's 16 bytes, 84 to 99.
  view.setUint8(99, 0xab);
  return new ICCProfile(data);
}

describe("a profile's header", () => {
  it("tells its fields", () => {
    const header = createProfile().getHeader();
    expect(header).toMatchObject({
      version: [2, 1, 0, 0],
      dataSpace: "RGB",
      connectionSpace: "XYZ",
      dateTime: new Date("2024-01-15T12:30:00Z"),
      flags: { embeddedInFile: true, dependentOnColorData: false },
      deviceAttributes: {
        transparency: true,
        matte: false,
        negativeMediaPolarity: false,
        blackAndWhiteMedia: true,
      },
      id: `${"0".repeat(30)}ab`,
    });
    const [x, y, z] = header.pcsIlluminant;
    expect(x).toBeCloseTo(0.9642, 4);
    expect([y, z]).toEqual([1, -0.5]);
    expect(createProfile({ dataSpace: "YCbr" }).getHeader().dataSpace).toBe("YCbCr");
  });

  it("tells which profiles every browser understands", () => {
    expect(createProfile().isSupportedInAllBrowsers()).toBe(true);
    expect(createProfile({ version: [4, 0] }).isSupportedInAllBrowsers()).toBe(false);
    expect(createProfile({ connectionSpace: "Lab " }).isSupportedInAllBrowsers()).toBe(false);
  });

  it("cannot be read from a cut-off profile", () => {
    // One byte short: the id would need byte 99.
    const cutOff = new ICCProfile(createProfile().getData().slice(0, 99));
    expect(() => cutOff.getHeader()).toThrow(RangeError);
  });
});

it("profiles are equal whatever their names", () => {
  const profile = createProfile();
  expect(profile.equals(new ICCProfile(profile.getData().slice(), "sRGB"))).toBe(true);
  expect(profile.equals(createProfile({ version: [4, 0] }))).toBe(false);
});
