/*
 * Checks that the path of each listed font follows from its family name and style, and that the
 * list has the expected size.
 */
import { expect, it } from "vitest";
import list from "./fonts.json";

interface Family {
  readonly name: string;
  readonly fonts: readonly {
    readonly uri: string;
    readonly style?: { readonly weight?: number; readonly italic?: boolean };
  }[];
}

const families: readonly Family[] = list;

it("names every font file after its family and style", () => {
  const suffixes: Readonly<Record<string, string>> = {
    "400": "",
    "700": "_Bold",
    "400i": "_Italic",
    "700i": "_Bold_Italic",
    "300": "_Light",
  };

  const files = families.flatMap(({ name, fonts }) => {
    const folder = name.replaceAll(" ", "_");
    return fonts.map(({ uri, style }) => {
      // A missing style reads as weight 400, upright. Weight 700 in italics gives the key "700i";
      // a style without an entry puts "undefined" into the expected name and fails.
      const suffix = suffixes[`${style?.weight ?? 400}${style?.italic ? "i" : ""}`];
      expect(uri).toBe(`fonts/${folder}/${folder}${suffix}.ttf`);
      return uri;
    });
  });

  expect(families).toHaveLength(85);
  // The set counts distinct paths, so fonts that share a file count once.
  expect(new Set(files).size).toBe(135);
});
