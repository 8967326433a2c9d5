import "../testing/late";
import { expect, it } from "vitest";
import { UserEvent, UserEvents } from ".";

type Changes = Partial<Parameters<typeof UserEvent.fromObject>[0]>;

const march = (day: number, year = 2020) => new Date(year, 2, day).getTime();
const event = (id: number, changes: Changes) =>
  new UserEvent({ id, origin: "USER", startDate: march(1), ...changes });

it.each<[keyof typeof UserEvents, Changes, Changes]>([
  ["sortByDate", { startDate: march(3, 1999) }, { startDate: march(4, 1980) }],
  ["sortByEndDate", { endDate: march(5) }, { startDate: march(6) }],
  ["sortByOrigin", { startDate: march(9) }, { origin: "ICS" }],
  [
    "sortByOrigin",
    { origin: "QEM", originName: "birthdays" },
    { origin: "QEM", originName: "Holidays" },
  ],
  ["sortByHighlight", { startDate: march(9) }, { highlighted: true }],
  ["sortByPicture", { startDate: march(9) }, { hasPicture: true }],
  ["sortByDate", { description: "Z" }, { description: "a" }],
  ["sortByDate", { id: 9 }, { id: 10 }],
])("%s puts %j before %j", (order, first, second) => {
  const [a, b] = [event(2, first), event(1, second)];
  expect(UserEvents[order](a, b)).toBeLessThan(0);
  expect(UserEvents[order](b, a)).toBeGreaterThan(0);
});
