import { isDevMode } from "@angular/core";

export interface TimeLoggerOptions {
  readonly disabled?: boolean;
  /** Prints a line at every event, not only the summary. */
  readonly traceAndLog?: boolean;
}

interface ObservedEvent {
  readonly eventTime: number;
  readonly msg: string;
}

/** A step that takes more milliseconds is printed in red. */
const SLOW = 1000;

/** Measures the steps of a long operation, in development mode only. */
export class TimeLogger {
  readonly observedEvents: ObservedEvent[] = [];
  readonly enabled: boolean;

  constructor(
    readonly name: string,
    private readonly cfg: TimeLoggerOptions = {},
  ) {
    this.enabled = !cfg.disabled && isDevMode();
    this.trace("TimeLogger started");
  }

  trace(msg: string): void {
    if (!this.enabled) return;
    const before = this.observedEvents.at(-1);
    const event = { eventTime: Date.now(), msg };
    this.observedEvents.push(event);
    if (!this.cfg.traceAndLog) return;
    const line = before ? this.buildLogLineForEvent(event, before) : msg;
    const isSlow = before && event.eventTime - before.eventTime > SLOW;
    this.printMsg(`${this.name} :: ${line}`, isSlow ? "red" : "black");
  }

  printSummary(): void {
    if (!this.enabled) return;
    const events = this.observedEvents;
    if (Date.now() - events.at(-1)!.eventTime > 10 || events.length === 1) this.trace("finish");
    const steps = events.slice(1).map((event, i) => this.buildLogLineForEvent(event, events[i]));
    const lines = [...steps, "=".repeat(37), this.getTotal()];
    this.printMsg(`Observed ${this.name}\n${lines.map((line) => `    ${line}\n`).join("")}`);
  }

  buildLogLineForEvent(event: ObservedEvent, before: ObservedEvent): string {
    return `${event.msg} :: ${this.timeDiff(event, before)}`;
  }

  getTotal(): string {
    const events = this.observedEvents;
    return `total execution time :: ${this.timeDiff(events.at(-1)!, events[0])}`;
  }

  timeDiff(a: ObservedEvent, b: ObservedEvent): string {
    return this.formatMillis(a.eventTime - b.eventTime);
  }

  formatMillis(millis: number): string {
    const time = Math.abs(millis);
    const part = (count: number, unit: string) =>
      count >= 1 ? `${Math.floor(count)}${unit} ` : "";
    const parts =
      part(time / 86_400_000, "d") +
      part((time % 86_400_000) / 3_600_000, "h") +
      part((time % 3_600_000) / 60_000, "m") +
      part((time % 60_000) / 1000, "s");
    return `${time}ms (${parts}${time % 1000}ms)`;
  }

  printMsg(msg: string, color = "black"): void {
    console.log("%c%s", `color: ${color}`, msg);
  }
}
