/*
 * Checks the list helpers on small literal inputs, and the sort on larger generated ones. The
 * tables feed argument tuples straight into `equals` and `range`, so a shorter tuple also
 * exercises their default parameters. The sorting cases watch the swap callback as well as the
 * result, because callers may rely on either.
 */
import { describe, expect, it } from "vitest";
import { concatArrays, equals, isArrayLike, isTypedArray, range, sort, unique } from "./array";
import { IllegalArgumentError } from "./errors";

describe("array", () => {
  it("keeps the first of equal values and of equal ids", () => {
    const item = (id: number) => ({ getId: () => id });
    const [first, second, other] = [item(1), item(1), item(2)];
    expect(unique([first, second, other])).toEqual([first, other]);
    // Values are looked up in a `Set`, which treats NaN as equal to itself and -0 as equal to 0,
    // so the earlier 0 stays.
    expect(unique([Number.NaN, 0, Number.NaN, -0, null, null])).toEqual([Number.NaN, 0, null]);
  });

  // Start 5 with one-entry lists gives an end of 1, so nothing is compared and the answer is true.
  // Start 1 with length 1 compares index 1 alone, which hides the differing last entries.
  it.each([
    [
      "lists of different lengths",
      [
        [1, 2],
        [1, 2, 3],
      ],
      false,
    ],
    ["their common part", [[1, 2], [1, 2, 3], 0, 2], true],
    ["from a position on", [[0, 2], [1, 2], 1], true],
    ["beyond both ends", [[1], [2], 5], true],
    ["a length from a later start", [[0, 2, 3], [1, 2, 4], 1, 1], true],
  ] as [string, Parameters<typeof equals>, boolean][])("equals: %s", (_, args, expected) => {
    expect(equals(...args)).toBe(expected);
  });

  it("tells lists from records and typed arrays from byte views", () => {
    expect([[], new Uint8Array(1), document.body.childNodes].every(isArrayLike)).toBe(true);
    // The record fails because its own `length` is enumerable; the text and the function already
    // fail the `typeof` test.
    expect([{ length: 1 }, "text", null, () => 0].some(isArrayLike)).toBe(false);
    expect(isTypedArray(new Float32Array(1))).toBe(true);
    expect([new DataView(new ArrayBuffer(1)), new BigInt64Array(1), [1]].some(isTypedArray)).toBe(
      false,
    );
  });

  it("concatenates typed arrays into one of their kind and returns a single list itself", () => {
    const bytes = concatArrays(Uint16Array.of(1, 2, 3), Uint16Array.of(4, 5));
    expect(bytes).toEqual(Uint16Array.of(1, 2, 3, 4, 5));
    expect(concatArrays([1], [2, 3], 4)).toEqual([1, 2, 3, 4]);
    expect(concatArrays(bytes)).toBe(bytes);
    expect(() => concatArrays()).toThrow("At least one array must be specified");
  });

  it("sorts stably, and the reported swaps repeat the sort on a mirror", () => {
    // The keys take only 13 values over 200 entries, so many ties arise, and `i` shows whether
    // tied entries kept their order.
    const entries = Array.from({ length: 200 }, (_, i) => ({ key: (i * 7919) % 13, i }));
    const mirror = entries.slice();
    const sorted = sort(
      entries.slice(),
      (a, b) => a.key - b.key,
      (_, i, j) => {
        [mirror[i], mirror[j]] = [mirror[j], mirror[i]];
      },
    );
    expect(sorted).toEqual(entries.slice().sort((a, b) => a.key - b.key));
    expect(mirror).toEqual(sorted);
  });

  it("leaves a long list of equal entries alone", () => {
    const swaps: number[] = [];
    // With equal entries each pass splits off just the last one, so recursion instead of the list
    // of pending ranges would nest thousands deep here.
    const list = range(1, 5000);
    sort(
      list,
      () => 0,
      (_, i) => swaps.push(i),
    );
    expect(swaps).toEqual([]);
    expect(list).toEqual(range(1, 5000));
  });

  it.each([
    [[3, 3], [3]],
    [
      [0, 10, 4],
      [0, 4, 8],
    ],
    [
      [5, 1],
      [1, 2, 3, 4, 5],
    ],
    [
      [1, 5, -2],
      [5, 3, 1],
    ],
  ] as [Parameters<typeof range>, number[]][])("range(%s) is %s", (args, expected) => {
    expect(range(...args)).toEqual(expected);
  });

  it("adds steps up and refuses a step of 0", () => {
    expect(range(0, 1, 0.1)).toHaveLength(11);
    // Ten additions of 0.1 end just below 1, which still counts as within the end, hence 11
    // entries.
    expect(range(0, 1, 0.1).at(-1)).toBe(0.9999999999999999);
    expect(() => range(0, 1, 0)).toThrow(IllegalArgumentError);
  });
});
