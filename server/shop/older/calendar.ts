import { paths } from "../../../src/qem/core/paths";
import type { Fonts } from "../../text/Fonts";
import { drawMonth, drawYear, monthSheet, nameMonth, yearSheet } from "../drawings/calendar";
import { template } from "./elements";
import { packagesOf } from "./resources";
import { uri } from "./uri";

const MONTHS = Array.from({ length: 12 }, (_, i) => i + 1);

const view = (index: number, title: string, overlay: object) => ({
  mapping: `viewIndex==${index}`,
  id: `page-${index}`,
  width: "210",
  height: "297",
  title: { c: title },
  viewPages: [{ pageIndex: `${index}`, x: "0", y: "0" }],
  overlay,
});

const page = (mapping: string, id: string, tag: string, ...elements: readonly object[]) => ({
  mapping,
  id,
  width: "210",
  height: "297",
  tags: [tag],
  layers: [{ permissions: {}, elements }],
});

/** A drawing over the page. The days stay in place whatever layout the page takes. */
const drawingAt = (name: string, y: number, { width, height }: typeof monthSheet) => ({
  tiles: [
    {
      area: { x: (210 - width) / 2, y, width, height },
      location: paths.design.resourceImage(uri("views", name), "%SIZE%"),
    },
  ],
});

/** Calendars are bought for the coming year, from summer on. */
function calendarYear(today = new Date()): number {
  return today.getMonth() >= 6 ? today.getFullYear() + 1 : today.getFullYear();
}

export function calendar() {
  const year = calendarYear();
  const nameOf = (month: number) => `${year}-${month}`;
  return {
    pageCount: "13",
    viewCount: "13",
    spineSize: "0",
    usedOptions: [],
    views: [
      view(0, "Couverture", drawingAt(`${year}`, 268, yearSheet)),
      ...MONTHS.map((month) => {
        const title = nameMonth(new Date(Date.UTC(year, month - 1)));
        // Lower, the toolbar of a name in the fifth week hides it; higher, no new text has room under the photo.
        return view(month, title, drawingAt(nameOf(month), 174, monthSheet));
      }),
    ],
    pages: [
      page("pageIndex==0", "cover", "cover", template.picture([105, 125, 180, 220])),
      page("pageIndex>0", "month", "inner", template.picture([105, 89, 182, 150])),
    ],
    packages: packagesOf("calendar"),
  };
}

/** The drawings of `calendar` by the last part of their URLs. */
export function drawCalendarSheet(name: string, fonts: Fonts): string | undefined {
  const [, year, month] = /^(\d{4})(?:-(\d{1,2}))?$/.exec(name) ?? [];
  if (!year) return undefined;
  if (!month) return drawYear(Number(year), fonts);
  return MONTHS.includes(Number(month)) ? drawMonth(Number(year), Number(month), fonts) : undefined;
}
