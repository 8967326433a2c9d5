import { expect, it, vi } from "vitest";
import { vrxApp } from "../../vrx/VistrelXApp";
import { startOlderFramework } from "../testing/olderFramework";
import "./filters";
import { localizeBytes } from "./formatBytes";

nuvel.messages["app.price.free.text"] = "Free";
vi.spyOn(vrxApp, "locale", "get").mockReturnValue("fr_FR");
const date = new Date(2026, 11, 24, 18, 5, 9);

it.each<[string, unknown, unknown]>([
  ["formatPrice", 0, "Free"],
  ["formatPrice", "0", nuvel.formatter.formatPrice(0)],
  ["formatPrice", "12.5", nuvel.formatter.formatPrice(12.5)],
  ["formatPrice", "12,5", ""],
  ["formatPrice", null, ""],
  ["formatBytes", 0, "0 KB"],
  ["formatBytes", 1, "0.1 KB"],
  ["formatBytes", 1025, "1.1 KB"],
  ["formatBytes", 1.5 * 1024 ** 2, "1.5 MB"],
  ["formatBytes", 5 * 1024 ** 5, "5120 TB"],
  ["hasProperties", Object.create({ inherited: 1 }), false],
  ["hasProperties", { own: undefined }, true],
  ["trim", "  a b ", "a b"],
  ["localizeDate", date, "24/12/2026"],
  ["localizeTimestamp", date.getTime(), "24/12/2026 18:05:09"],
])("%s of %o", (name, value, expected) => {
  const $filter = startOlderFramework().injector.get<angular.IFilterService>("$filter");
  expect($filter<(value: unknown) => unknown>(name)(value)).toBe(expected);
});

it("writes the size of a file as customers do", () => {
  expect(localizeBytes(1.5 * 1024 ** 2)).toBe("1,5\u202fMo");
});
