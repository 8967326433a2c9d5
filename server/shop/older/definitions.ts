import { type Box, template } from "./elements";
import { type Format, packagesOf } from "./resources";

const layer = (...elements: readonly object[]) => [{ permissions: {}, elements }];

/** One page that is seen as it is. */
const flat = (
  title: string,
  [width, height]: readonly [number, number],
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

const grid = (columns: number, rows: number, width: number, height: number, gap: number) => {
  const [w, h] = [
    (width - gap * (columns + 1)) / columns,
    (height - gap * (rows + 1)) / rows,
  ] as const;
  return Array.from({ length: columns * rows }, (_, i) => {
    const [column, row] = [i % columns, Math.floor(i / columns)];
    const box: Box = [gap + w / 2 + column * (w + gap), gap + h / 2 + row * (h + gap), w, h];
    return template.picture(box);
  });
};

const MONTHS = [
  "Janvier",
  "Février",
  "Mars",
  "Avril",
  "Mai",
  "Juin",
  "Juillet",
  "Août",
  "Septembre",
  "Octobre",
  "Novembre",
  "Décembre",
];

const SPACE = "\u00a0";

/** The weeks of a month in columns of even width, Monday first. */
function weeksOf(year: number, month: number): readonly string[] {
  const first = (new Date(Date.UTC(year, month, 1)).getUTCDay() + 6) % 7;
  const days = new Date(Date.UTC(year, month + 1, 0)).getUTCDate();
  const cells = ["L", "M", "M", "J", "V", "S", "D", ...Array<string>(first).fill("")];
  for (let day = 1; day <= days; day++) cells.push(`${day}`);
  while (cells.length % 7 > 0) cells.push("");
  return Array.from({ length: cells.length / 7 }, (_, week) =>
    cells
      .slice(week * 7, week * 7 + 7)
      .map((cell) => cell.padStart(2, SPACE))
      .join(SPACE.repeat(2)),
  );
}

/** Calendars are bought for the coming year, from summer on. */
function calendarYear(today = new Date()): number {
  return today.getMonth() >= 6 ? today.getFullYear() + 1 : today.getFullYear();
}

function calendar() {
  const year = calendarYear();
  const title = { family: "Playfair Display", size: 12 };
  // Figures of one width keep the days under each other.
  const days = { family: "Inconsolata", size: 7, lineHeight: 12 };
  const pages = ["Couverture", ...MONTHS];
  return {
    pageCount: `${pages.length}`,
    viewCount: `${pages.length}`,
    spineSize: "0",
    usedOptions: [],
    views: pages.map((name, i) => ({
      mapping: `viewIndex==${i}`,
      id: `page-${i}`,
      width: "210",
      height: "297",
      title: { c: name },
      viewPages: [{ pageIndex: `${i}`, x: "0", y: "0" }],
    })),
    pages: pages.map((name, i) => ({
      mapping: `pageIndex==${i}`,
      id: `page-${i}`,
      width: "210",
      height: "297",
      tags: [i === 0 ? "cover" : "inner"],
      layers:
        i === 0
          ? layer(
              template.picture([105, 125, 180, 220]),
              template.text([105, 264, 180, 30], { ...title, size: 18 }, [`${year}`]),
            )
          : layer(
              template.picture([105, 85, 190, 150]),
              template.text([105, 176, 180, 18], title, [`${name} ${year}`]),
              template.text([105, 238, 180, 98], days, weeksOf(year, i - 1)),
            ),
    })),
    packages: packagesOf("calendar"),
  };
}

const book = {
  pageCount: "pagecount*1+1",
  viewCount: "pagecount/2+1",
  spineSize: "pagecount*0.1+2",
  usedOptions: ["pagecount"],
  views: [
    {
      mapping: "viewIndex==0",
      id: "cover",
      width: "420",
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
      width: "420",
      height: "210",
      tags: ["cover"],
      layers: layer(
        template.picture([315, 90, 160, 126]),
        template.text([315, 177, 168, 24], { family: "Playfair Display", size: 12 }),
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
        template.picture([327, 237, 126, 106]),
      ],
    ),
  placemat: () => flat("Set de table", [420, 297], [template.picture([210, 148.5, 420, 297])]),
  "photo-grid": () => flat("Planche", [200, 300], grid(3, 4, 200, 300, 4)),
  "greeting-card": () =>
    flat(
      "Carte",
      [105, 148],
      [
        template.picture([52.5, 58, 91, 102]),
        template.text([52.5, 128, 91, 26], { family: "Playfair Display", size: 8 }, [
          "Bonne année !",
        ]),
      ],
      "card",
    ),
  calendar,
  "classic-book": () => book,
};
