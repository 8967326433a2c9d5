import type { DimensionRecord, PointRecord } from "@/nuvel/core/geometry";

// Designs come from servers, devices and imported files: a damaged one must fail here, not print wrongly.

function fail(name: string, value: unknown): never {
  const shown = JSON.stringify(value)?.slice(0, 100);
  throw new nuvel.IllegalArgumentError(`Invalid ${name} in a stored design: ${shown}`);
}

export function readNumber(name: string, value: unknown): number {
  const number = typeof value === "string" ? Number.parseFloat(value) : value;
  return typeof number === "number" && Number.isFinite(number) ? number : fail(name, value);
}

export function readText(name: string, value: unknown): string {
  return typeof value === "string" ? value : fail(name, value);
}

export function readRecord<R extends object>(name: string, value: R): R {
  return typeof value === "object" && value !== null ? value : fail(name, value);
}

export function readList<R extends object, T>(
  name: string,
  records: readonly R[],
  type: { fromObject(record: R): T },
): T[] {
  if (!Array.isArray(records)) fail(name, records);
  return records.map((record) => type.fromObject(readRecord(name, record)));
}

export function readPoint(record: PointRecord): nuvel.Point {
  const { x, y } = readRecord("position", record);
  return new nuvel.Point(readNumber("x", x), readNumber("y", y));
}

export function readSize(record: DimensionRecord): nuvel.Dimension {
  const { width, height } = readRecord("size", record);
  const size = new nuvel.Dimension(readNumber("width", width), readNumber("height", height));
  return size.getMinimum() < 0 ? fail("size", record) : size;
}
