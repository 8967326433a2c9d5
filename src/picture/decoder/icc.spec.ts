/*
 * Checks the reading of ICC headers on profiles of 128 bytes that are put together in memory. Each
 * test sets only the fields it is about.
 */
import { describe, expect, it } from "vitest";
import {
  ColorType,
  ConnectionSpace,
  getIccInfo,
  isIccSupportedInAllBrowsers,
  parseIccHeader,
} from "./icc";

/** A header with the given bytes, each list at its offset. */
function createProfile(fields: Readonly<Record<number, string | readonly number[]>>) {
  // Bytes that no field covers stay zero, which the expected date and id below rely on.
  const profile = new Uint8Array(128);
  for (const [offset, value] of Object.entries(fields)) {
    profile.set(
      typeof value === "string" ? new TextEncoder().encode(value) : value,
      Number(offset),
    );
  }
  return profile;
}

describe("a colour profile", () => {
  // In the last row the fourth byte of the signature is zero instead of a blank, so the space is
  // not recognized.
  it.each([
    ["2.1 over XYZ", [2, 0x10], "XYZ ", ConnectionSpace.XYZ, true],
    ["4.3 over XYZ", [4, 0x30], "XYZ ", ConnectionSpace.XYZ, false],
    ["2.0 over Lab", [2, 0], "Lab ", ConnectionSpace.LAB, false],
    ["without blanks", [2, 0], "XYZ", ConnectionSpace.OTHER, false],
  ])("of version %s", (_, version, space, connectionSpace, supported) => {
    const info = getIccInfo(createProfile({ 8: version, 16: "RGB ", 20: space }));
    expect(info).toMatchObject({ dataSpace: ColorType.RGB, connectionSpace });
    expect(isIccSupportedInAllBrowsers(info)).toBe(supported);
  });

  it("has its dates, flags and fractions", () => {
    // 0x80 sets the highest bit of the flags. The bytes ff ff 80 00 are a signed fraction in
    // 65536ths: -32768 / 65536 = -0.5. A date of zeros is month 0 and day 0 of 1900, which rolls
    // back to 30 November 1899.
    const header = parseIccHeader(createProfile({ 44: [0x80], 68: [0xff, 0xff, 0x80, 0] }));
    expect(header).toMatchObject({
      dateTime: "1899-11-30T00:00:00.000Z",
      flags: { embeddedInFile: true, dependentOnColorData: false },
      pcsIlluminant: [-0.5, 0, 0],
      id: "0".repeat(32),
    });
  });

  it("that is cut off fails", () => {
    // The id takes the 16 bytes from 84 to 99, so 99 bytes are one too few.
    expect(() => getIccInfo(new Uint8Array(99))).toThrow(RangeError);
  });
});
