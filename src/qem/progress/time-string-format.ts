import { register } from "@/nuvel/core/registry";
import { message } from "@/nuvel/core/text/messages";

/** Up to how many minutes which text holds, and the number that it names. */
const texts: readonly (readonly [below: number, key: string, argument: number | string])[] = [
  [1.5, "minute", 1],
  [3.5, "minutes", 2],
  [7.5, "minutes", 5],
  [12.5, "minutes", 10],
  [22.5, "minutes", 15],
  [37.5, "minutes", 30],
  [52.5, "minutes", 45],
  [75, "hour", 1],
  [105, "hours", "1 1/2"],
  [150, "hours", 2],
  [Number.POSITIVE_INFINITY, "moreThanHours", 2],
];

/** Words a remaining time as roughly as it is known. */
export class TimeStringFormat {
  static {
    register(this, "qem.progress.TimeStringFormat");
  }

  format(milliseconds: number, _deviation?: number): string {
    const minutes = milliseconds / 60_000;
    const [, key, argument] = texts.find(([below]) => minutes < below) ?? texts.at(-1)!;
    return message(`qem.progress.time.about.${key}`, argument);
  }
}
