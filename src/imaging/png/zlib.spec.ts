import { expect, it } from "vitest";
import { deflate, inflate } from "./zlib";

it("gives back what was compressed, and refuses it when the checksum tells of damage", () => {
  const data = Uint8Array.from({ length: 100_000 }, (_, i) => (i * i) % 251);
  const compressed = deflate(data);
  expect(inflate(compressed)).toEqual(data);

  compressed[compressed.length - 1] ^= 1;
  expect(() => inflate(compressed)).toThrow("Compressed data are damaged");
});
