import { calendar } from "./calendar";
import { template } from "./elements";
import { type Format, packagesOf } from "./resources";

const layer = (...elements: readonly object[]) => [{ permissions: {}, elements }];

/** One page that is seen as it is. */
const flat = (
  title: string,
  [width, height]: readonly [number | string, number | string],
  elements: readonly object[],
  format?: Format,
) => ({
  pageCount: "1",
  viewCount: "1",
  spineSize: "0",
  usedOptions: [],
  views: [
    {
      mapping: "viewIndex==0",
      id: "front",
      width: `${width}`,
      height: `${height}`,
      title: { c: title },
      viewPages: [{ pageIndex: "0", x: "0", y: "0" }],
    },
  ],
  pages: [
    {
      mapping: "pageIndex==0",
      id: "front",
      width: `${width}`,
      height: `${height}`,
      tags: ["inner"],
      layers: layer(...elements),
    },
  ],
  packages: packagesOf(format),
});

const title = { family: "Playfair Display", size: 12 };

/** The cover is one page: back, spine and front. */
const book = {
  pageCount: "pagecount*1+1",
  viewCount: "pagecount/2+1",
  spineSize: "pagecount*0.1+2",
  usedOptions: ["pagecount"],
  views: [
    {
      mapping: "viewIndex==0",
      id: "cover",
      width: "420+spineSize",
      height: "210",
      title: { c: "Couverture" },
      viewPages: [{ pageIndex: "0", x: "0", y: "0" }],
    },
    {
      mapping: "viewIndex>0",
      id: "inner",
      width: "420",
      height: "210",
      titleExpression: "'Pages '+(i*2-1)+'-'+(i*2)",
      viewPages: [
        { pageIndex: "viewIndex*2-1", x: "0", y: "0" },
        { pageIndex: "viewIndex*2", x: "210", y: "0" },
      ],
    },
  ],
  pages: [
    {
      mapping: "pageIndex==0",
      id: "cover",
      width: "420+spineSize",
      height: "210",
      tags: ["cover"],
      layers: layer(
        { ...template.picture([315, 90, 160, 126]), x: "315+spineSize" },
        { ...template.text([315, 177, 168, 24], title), x: "315+spineSize" },
      ),
    },
    {
      mapping: "pageIndex>0",
      id: "inner",
      width: "210",
      height: "210",
      tags: ["inner"],
      layers: layer(template.picture([105, 105, 180, 180])),
    },
  ],
  packages: packagesOf("book"),
};

/** Without a cover: every page takes one picture. */
const booklet = {
  pageCount: "pagecount*1",
  viewCount: "pagecount/2",
  spineSize: "0",
  usedOptions: ["pagecount"],
  views: [
    {
      mapping: "viewIndex>=0",
      id: "inner",
      width: "300",
      height: "150",
      titleExpression: "'Pages '+(i*2+1)+'-'+(i*2+2)",
      viewPages: [
        { pageIndex: "viewIndex*2", x: "0", y: "0" },
        { pageIndex: "viewIndex*2+1", x: "150", y: "0" },
      ],
    },
  ],
  pages: [
    {
      mapping: "pageIndex>=0",
      id: "inner",
      width: "150",
      height: "150",
      tags: ["inner"],
      layers: layer(template.picture([75, 75, 134, 134])),
    },
  ],
  packages: packagesOf("booklet"),
};

/** How the older editors build their products, by definition id. */
export const olderDefinitions: Readonly<Record<string, () => unknown>> = {
  collage: () =>
    flat(
      "Pêle-mêle",
      [400, 300],
      [
        template.picture([107, 94, 194, 168]),
        template.picture([300, 94, 180, 168]),
        template.picture([72, 237, 124, 106]),
        template.picture([200, 237, 120, 106]),
        template.picture([328, 237, 124, 106]),
      ],
      "collage",
    ),
  placemat: () =>
    flat("Set de table", [420, 297], [template.picture([210, 148.5, 420, 297])], "placemat"),
  // Empty: the editor makes a grid of as many pictures as there are.
  "photo-grid": () => ({
    ...flat("Planche", ["width*1", "width*1.5"], []),
    usedOptions: ["width"],
  }),
  "greeting-card": () =>
    flat(
      "Carte",
      [105, 148],
      [
        template.picture([52.5, 58, 91, 102]),
        template.text([52.5, 128, 91, 26], { ...title, size: 8 }, ["Merci !"]),
      ],
      "card",
    ),
  calendar,
  "classic-book": () => book,
  booklet: () => booklet,
};
