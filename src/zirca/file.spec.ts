/*
 * Reads one small blob through each of the four readers, whole and in part, and checks cancelling
 * and the cached answer of `hasFileConstructor`.
 */
import { describe, expect, it, vi } from "vitest";
import { Cancel, CancelToken } from "./async";
import {
  readFileAsArrayBuffer,
  readFileAsBinaryString,
  readFileAsDataURL,
  readFileAsText,
} from "./file";

/**
 * Four bytes but three characters: 0xc3 0xa9 is "é" in UTF-8, so counting bytes and counting
 * characters give different results.
 */
const blob = new Blob([Uint8Array.of(0x61, 0xc3, 0xa9, 0x62)], { type: "image/x" });

describe("reading a blob", () => {
  it("in every form", async () => {
    expect(new Uint8Array(await readFileAsArrayBuffer(blob))).toEqual(
      Uint8Array.of(0x61, 0xc3, 0xa9, 0x62),
    );
    expect(await readFileAsBinaryString(blob)).toBe("a\xc3\xa9b");
    expect(await readFileAsText(blob)).toBe("aéb");
    // From byte 3 only 0x62 is left, which is "Yg==" in Base64; the type must survive the slicing.
    expect(await readFileAsDataURL(blob, { start: 3 })).toBe("data:image/x;base64,Yg==");
  });

  it("in part", async () => {
    expect(await readFileAsText(blob, { start: 1, end: 3 })).toBe("é");
    expect(await readFileAsText(blob, { start: -1 })).toBe("b");
    expect(await readFileAsText(blob, { end: 1 })).toBe("a");
  });

  it("ends with the token's reason when cancelled", async () => {
    const { token, cancel } = CancelToken.source();
    const reading = readFileAsText(blob, { cancelToken: token });
    cancel("enough");
    await expect(reading).rejects.toEqual(new Cancel("enough"));
  });
});

it("warns once when files can't be made", async () => {
  // The query makes it a copy of our own, which has not tried yet.
  const { hasFileConstructor }: typeof import("./file") = await import("./file?new" as string);
  const warn = vi.spyOn(console, "warn").mockImplementation(() => {});
  // Takes the arguments without throwing but keeps neither name nor time, which leads to the first
  // of the two warnings.
  vi.stubGlobal("File", class {});
  expect([hasFileConstructor(), hasFileConstructor()]).toEqual([false, false]);
  vi.unstubAllGlobals();
  // The real constructor is back, yet the first answer stays.
  expect(hasFileConstructor()).toBe(false);
  expect(warn).toHaveBeenCalledOnce();
});
