import { describe, expect, it } from "vitest";
import { round } from "@/zirca/math";
import { Dimension } from "@/zirca/math/Dimension";
import { Direction } from "@/zirca/math/Direction";
import type { PageLayout } from "../composition/layout/PageLayout";
import { Page } from "../composition/Page";
import { AutoGenerator } from "./AutoGenerator";
import { CellLayout } from "./CellLayout";

const generate = (columns: number, rows: number) =>
  AutoGenerator.generateCellLayoutsForSize(new Dimension(columns, rows));
const find = (id: string) =>
  generate(Number(id[0]), Number(id[2])).find((layout) => layout.getId() === id)!;

describe("the cell layouts of a grid", () => {
  it("come in the order and with the ids that designs store", () => {
    expect(generate(2, 2).map((layout) => layout.getId().slice(4))).toEqual([
      "4",
      "2BA",
      "1AB1",
      "BA2",
      "BABA",
      "AB2",
      "BB",
      "ABAB",
    ]);
  });

  it.each([
    [2, 3, 34],
    [3, 3, 322],
    [3, 4, 3164],
  ])("of %i by %i cells are %i different ones", (columns, rows, count) => {
    const hashes = generate(columns, rows).map((layout) => layout.getHash());
    expect([hashes.length, new Set(hashes).size]).toEqual([count, count]);
  });

  it.each([
    [0, 2, "positive"],
    [2.5, 2, "integer numbers"],
    [9, 1, "dangerously big"],
    [5, 4, "dangerously big"],
  ])("of %d by %d cells are refused", (columns, rows, reason) => {
    expect(() => generate(columns, rows)).toThrow(reason);
  });

  it("can be mirrored, and compared across grids", () => {
    expect(find("2x2-1AB1").mirrorHorizontally().getId()).toBe("2x2-AB2");
    expect(find("2x2-2BA").mirrorVertically().getId()).toBe("2x2-BA2");
    expect(find("2x3-ACAC").getHash()).toBe("2:0,0,2,1;2,0,2,1");
    expect(find("3x1-BA1").getHash()).toBe("2:0,0,3/2,1;3/2,0,3,1");
    for (const cells of generate(3, 2)) {
      const images = [cells, cells.mirrorHorizontally()];
      const hashes = images.flatMap((image) => [
        image.getHash(),
        image.mirrorVertically().getHash(),
      ]);
      expect(cells.getMirrorHashes()).toEqual(hashes);
    }
  });
});

describe("a cell layout on a page of 200 by 100 mm", () => {
  const page = new Page(200, 100);
  /** Left, top, right and bottom in millimetres. */
  const edges = (layout: PageLayout) =>
    layout
      .getAllElementLayouts()
      .map((slot) =>
        [-1, 1].flatMap((side) => [
          round((slot.getX() + (side * slot.getWidth()) / 2) * 200, 2),
          round((slot.getY() + (side * slot.getHeight()) / 2) * 100, 2),
        ]),
      );

  it("has the same margins and gaps in both directions", () => {
    expect(edges(find("2x2-1AB1").toPageLayout(page, 10, 4, { id: "a" }))).toEqual([
      [10, 10, 98, 48],
      [102, 10, 190, 90],
      [10, 52, 98, 90],
    ]);
  });

  it("doubles a gap only where there is one", () => {
    const spans = (columns: number) =>
      edges(
        new CellLayout(columns, 1).toPageLayout(page, 4, 4, { id: "a" }, null, null, [0.5]),
      ).map(([left, , right]) => [left, right]);
    expect(spans(4)).toEqual([
      [4, 48],
      [52, 96],
      [104, 148],
      [152, 196],
    ]);
    expect(spans(3)[1]).toEqual([69.33, 130.67]);
  });

  it.each([
    ["NORTH", [10, 10, 190, 30], [10, 33.2, 190, 90], 16],
    ["EAST", [145, 10, 190, 90], [10, 10, 141.4, 90], 64],
  ] as const)("puts a text band at the %s first", (side, text, picture, fontSize) => {
    const layout = new CellLayout(1, 1).toPageLayout(
      page,
      10,
      4,
      { id: "a" },
      Direction[side],
      0.25,
    );
    expect(edges(layout)).toEqual([text, picture]);
    expect(layout.getTextElementLayouts()[0].getFontSize()).toBe(fontSize);
  });
});
