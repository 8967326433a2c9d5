import { expect, it } from "vitest";
import { ExtendedDataView } from "@/zirca/ExtendedDataView";
import { estimateJPEGQuality, parseJPEGQuantizationTables } from "./quality";

/** The tables that a common encoder wrote at this quality, as they stand in the file. */
async function encodeTables(quality: number): Promise<Uint8Array> {
  const canvas = new OffscreenCanvas(8, 8);
  canvas.getContext("2d")!.fillRect(0, 0, 8, 8);
  const blob = await canvas.convertToBlob({ type: "image/jpeg", quality: quality / 100 });
  const data = new Uint8Array(await blob.arrayBuffer());
  const tables: number[] = [];
  for (let i = 2; data[i + 1] !== 0xda; i += 2 + ((data[i + 2] << 8) | data[i + 3])) {
    if (data[i + 1] === 0xdb)
      tables.push(...data.subarray(i + 4, i + 2 + ((data[i + 2] << 8) | data[i + 3])));
  }
  return Uint8Array.from(tables);
}

const estimate = (payload: Uint8Array) =>
  estimateJPEGQuality(parseJPEGQuantizationTables(new ExtendedDataView(payload), payload.length));

it("the quality is found again, with and without tables for colour", async () => {
  for (let quality = 1; quality <= 100; quality++) {
    const tables = await encodeTables(quality);
    expect(tables).toHaveLength(130);
    expect(estimate(tables)).toBe(quality / 100);
    expect(estimate(tables.subarray(0, 65))).toBe(quality / 100);
  }
});

it.each<[string, number, ...number[][]]>([
  ["tables of ones", 1, [0, 1, 1], [1, 1, 1]],
  ["no table for luminance", 0, [1, 9, 9]],
  ["no table at all", 0],
  ["a high probe under a low total", 0, [0, 1, 255], [1, 1, 255]],
])("%s have the quality %d", (_, quality, ...tables) => {
  // Each table is given by its number, its values and the few that are looked at first.
  const payload = tables.flatMap(([number, value, probe]) => {
    const values = new Array(64).fill(value);
    for (const position of number === 0 ? [5, 49, 50, 51, 52, 53] : [0, 63])
      values[position] = probe;
    return [number, ...values];
  });
  expect(estimate(Uint8Array.from(payload))).toBe(quality);
});

it("tables can have 16 bits a value", () => {
  const payload = Uint8Array.from([0x13, ...new Array(64).fill([1, 2]).flat()]);
  const tables = parseJPEGQuantizationTables(new ExtendedDataView(payload), payload.length);
  expect(tables[3]).toEqual(new Array(64).fill(258));
  expect(() => estimate(payload.subarray(0, 100))).toThrow(RangeError);
});
