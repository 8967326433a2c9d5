import type { ExtendedDataView } from "@/zirca/ExtendedDataView";

/** 64 divisors, row by row from the lowest frequency on. */
export type QuantizationTable = readonly number[];

/** By table number; numbers without a table are left out. */
export type QuantizationTables = readonly (QuantizationTable | undefined)[];

/** Where the n-th value in a file belongs in a block. */
const ZIG_ZAG = [
  0, 1, 8, 16, 9, 2, 3, 10, 17, 24, 32, 25, 18, 11, 4, 5, 12, 19, 26, 33, 40, 48, 41, 34, 27, 20,
  13, 6, 7, 14, 21, 28, 35, 42, 49, 56, 57, 50, 43, 36, 29, 22, 15, 23, 30, 37, 44, 51, 58, 59, 52,
  45, 38, 31, 39, 46, 53, 60, 61, 54, 47, 55, 62, 63,
];

/** The example tables of the JPEG standard, from which nearly every encoder derives its own. */
const LUMINANCE: QuantizationTable = [
  16, 11, 10, 16, 24, 40, 51, 61, 12, 12, 14, 19, 26, 58, 60, 55, 14, 13, 16, 24, 40, 57, 69, 56,
  14, 17, 22, 29, 51, 87, 80, 62, 18, 22, 37, 56, 68, 109, 103, 77, 24, 35, 55, 64, 81, 104, 113,
  92, 49, 64, 78, 87, 103, 121, 120, 101, 72, 92, 95, 98, 112, 100, 103, 99,
];
const CHROMINANCE: QuantizationTable = [
  17, 18, 24, 47, 99, 99, 99, 99, 18, 21, 26, 66, 99, 99, 99, 99, 24, 26, 56, 99, 99, 99, 99, 99,
  47, 66, 99, 99, 99, 99, 99, 99, 99, 99, 99, 99, 99, 99, 99, 99, 99, 99, 99, 99, 99, 99, 99, 99,
  99, 99, 99, 99, 99, 99, 99, 99, 99, 99, 99, 99, 99, 99, 99, 99,
];

/** Reads the payload of a segment with any number of tables. */
export function parseJPEGQuantizationTables(
  view: ExtendedDataView,
  size: number,
): QuantizationTables {
  const tables: QuantizationTable[] = [];
  let position = 0;
  while (position < size) {
    const info = view.getUint8(position++);
    const hasWideValues = info >> 4 !== 0;
    const table = new Array<number>(64).fill(0);
    for (const index of ZIG_ZAG) {
      table[index] = hasWideValues ? view.getUint16(position) : view.getUint8(position);
      position += hasWideValues ? 2 : 1;
    }
    tables[info & 15] = table;
  }
  return tables;
}

/** What the tables of an image are compared by. */
interface Measure {
  /** The sum of a few values that tell qualities well apart. */
  readonly probe: number;
  readonly total: number;
}

function getMeasure(tables: QuantizationTables): Measure {
  const [luminance, chrominance] = tables;
  const sum = (values: readonly number[]) => values.reduce((total, value) => total + value, 0);
  let probe = luminance === undefined ? 0 : luminance[2] + luminance[53];
  if (chrominance !== undefined) probe += chrominance[0] + chrominance[63];
  return { probe, total: tables.reduce((total, table) => total + (table ? sum(table) : 0), 0) };
}

/** The scaling by which the common encoders make their tables for a quality from 1 to 100. */
function scaleTable(table: QuantizationTable, quality: number): QuantizationTable {
  const scale = quality < 50 ? Math.trunc(5000 / quality) : 200 - 2 * quality;
  return table.map((value) => Math.min(Math.max(Math.trunc((value * scale + 50) / 100), 1), 255));
}

/** Entry `quality - 1` holds what the example tables measure at that quality. */
function createThresholds(tables: QuantizationTable[]): readonly Measure[] {
  return Array.from({ length: 100 }, (_, i) =>
    getMeasure(tables.map((table) => scaleTable(table, i + 1))),
  );
}

interface Thresholds {
  readonly gray: readonly Measure[];
  readonly color: readonly Measure[];
}

let thresholds: Thresholds | undefined;

function getThresholds(): Thresholds {
  if (thresholds === undefined) {
    thresholds = {
      gray: createThresholds([LUMINANCE]),
      color: createThresholds([LUMINANCE, CHROMINANCE]),
    };
  }
  return thresholds;
}

/** The quality at which an image was compressed, from 0.01 to 1; 0 when its tables don't tell it. */
export function estimateJPEGQuality(tables: QuantizationTables): number {
  if (tables[0] === undefined) return 0;
  const { gray, color } = getThresholds();
  const entries = tables[1] === undefined ? gray : color;

  const { probe, total } = getMeasure(tables);
  const index = entries.findIndex((entry) => probe >= entry.probe || total >= entry.total);
  if (index < 0) return 0;
  const entry = entries[index];
  const quality = index + 1;
  const isMatch = probe <= entry.probe && total <= entry.total;
  return isMatch || quality >= 51 ? quality / 100 : 0;
}
