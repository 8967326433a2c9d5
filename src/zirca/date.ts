/** The kinds of clock, the coarsest first. */
export const ClockType = { STANDARD: 0, PERFORMANCE: 1, PROCESS: 2 } as const;
export type ClockType = (typeof ClockType)[keyof typeof ClockType];

const clocks: Record<ClockType, () => number> = {
  [ClockType.STANDARD]: () => Date.now(),
  [ClockType.PERFORMANCE]: () => performance.now(),
  [ClockType.PROCESS]: () => {
    const [seconds, nanoseconds] = process.hrtime();
    return seconds * 1000 + nanoseconds / 1_000_000;
  },
};

const readClock = clocks[chooseClock()];
const wallClockOffset = Date.now() - readClock();

function chooseClock(): ClockType {
  if (typeof performance !== "undefined") return ClockType.PERFORMANCE;
  if (typeof process !== "undefined" && "hrtime" in process) return ClockType.PROCESS;
  return ClockType.STANDARD;
}

/** Milliseconds of the finest clock there is, counted from a moment of its own. */
export function getHighResTime(): number {
  return readClock();
}

/** Milliseconds since 1970 with fractions. Later changes of the device's clock don't show. */
export function getTimestamp(): number {
  return readClock() + wallClockOffset;
}

const DAY = 24 * 60 * 60 * 1000;

/** The ISO 8601 week of the date's local calendar day: a week belongs to the year of its Thursday. */
export function getWeekNumber(date: Date): number {
  // Counted in UTC, where every day has 24 hours.
  const thursday = new Date(Date.UTC(date.getFullYear(), date.getMonth(), date.getDate()));
  thursday.setUTCDate(thursday.getUTCDate() - ((date.getDay() + 6) % 7) + 3);
  const newYear = Date.UTC(thursday.getUTCFullYear(), 0, 1);
  return Math.floor((thursday.getTime() - newYear) / DAY / 7) + 1;
}
