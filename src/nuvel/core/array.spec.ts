import { expect, it } from "vitest";
import { readInt, writeInt } from "./array";

it("reads and writes integers in both byte orders", () => {
  expect(readInt([0, 0, 1, 0], 0, 4, true)).toBe(256);
  expect(readInt([0, 0, 1, 0], 0, 4, false)).toBe(65536);
  const bytes = new Uint8Array(6);
  writeInt(0xfffefdfc, bytes, 1, 4, true);
  expect([...bytes]).toEqual([0, 0xff, 0xfe, 0xfd, 0xfc, 0]);
  expect(readInt(bytes, 1, 4, true)).toBe(0xfffefdfc);
});
