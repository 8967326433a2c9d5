import { expect, it } from "vitest";
import { Expression } from "../../../src/nuvel/core/expression";
import { products } from "../products";
import { olderDefinitions } from "./definitions";

type Template = Readonly<Record<string, string>> & {
  readonly viewPages: readonly Readonly<Record<string, string>>[];
};

interface Definition extends Readonly<Record<"pageCount" | "viewCount" | "spineSize", string>> {
  readonly views: readonly Template[];
  readonly pages: readonly Template[];
}

it.each(Object.keys(olderDefinitions))(
  "%s: every page lies in its views, built by one template",
  (id) => {
    const definition = olderDefinitions[id]?.() as Definition;
    const options = products.find(({ definitionId }) => definitionId === id)?.options ?? [];
    const defaults = Object.fromEntries(options.map(({ id, defaultValue }) => [id, defaultValue]));
    const counts = options.find(({ id }) => id === "pagecount")?.values ?? [{ id: "" }];

    for (const { id: pagecount } of counts) {
      const evaluate = (text: string, variables = {}) => new Expression(text).get(variables);
      const spineSize = evaluate(definition.spineSize, { pagecount });
      const pageCount = Number(evaluate(definition.pageCount, { pagecount }));
      const viewCount = Number(evaluate(definition.viewCount, { pagecount }));
      const find = (templates: readonly Template[], place: object) => {
        const fitting = templates.filter(({ mapping = "" }) => evaluate(mapping, place));
        expect(fitting).toHaveLength(1);
        return fitting[0]!;
      };
      const sizeOf = ({ width = "", height = "" }: Template) =>
        [width, height].map((side) => Number(evaluate(side, { ...defaults, spineSize })));

      const shown: number[] = [];
      for (let viewIndex = 0; viewIndex < viewCount; viewIndex++) {
        const view = find(definition.views, { viewIndex });
        const [width = 0, height = 0] = sizeOf(view);
        let x = 0;
        for (const place of view.viewPages) {
          const pageIndex = Number(evaluate(place["pageIndex"] ?? "", { viewIndex }));
          const [pageWidth = 0, pageHeight] = sizeOf(find(definition.pages, { pageIndex }));
          shown.push(pageIndex);
          expect([Number(place["x"]), pageHeight]).toEqual([x, height]);
          x += pageWidth;
        }
        expect(x).toBe(width);
      }
      expect(shown).toEqual(Array.from({ length: pageCount }, (_, i) => i));
    }
  },
);
