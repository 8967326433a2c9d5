import type { ServerResponse } from "node:http";
import { setTimeout as wait } from "node:timers/promises";
import type { Answer } from "./Answer";
import { isRecord } from "./Call";
import { badRequest } from "./Failure";

/** A failure that tests ask for. */
export interface Fault {
  /** Start of the paths that it hits, without a leading slash; empty for all. */
  readonly path: string;
  /** All methods when absent. */
  readonly method?: string;
  /** How many requests it hits; 1 when absent, 0 for all until faults are cleared. */
  readonly times?: number;
  /** Milliseconds by which the answer comes late. */
  readonly delay?: number;
  /** Answers with this in place of the real answer; the request is not carried out. */
  readonly status?: number;
  /** Body of that answer: text goes out as it is, anything else as JSON. */
  readonly body?: unknown;
  /** Cuts the connection: before the request is carried out, or after it, so that only the answer is lost. */
  readonly drop?: "before" | "after";
  /** Cuts all connections and starts the server again from its data folder; the request is not carried out. */
  readonly restart?: boolean;
}

/** Faults that wait for their requests, first come, first served. */
export class Faults {
  #faults: { readonly fault: Fault; left: number }[] = [];

  add(fault: Fault): void {
    this.#faults.push({ fault, left: fault.times ?? 1 });
  }

  clear(): void {
    this.#faults = [];
  }

  take(method: string, path: string): Fault | undefined {
    const place = this.#faults.findIndex(
      ({ fault }) =>
        path.startsWith(fault.path) && (fault.method === undefined || fault.method === method),
    );
    const entry = this.#faults[place];
    if (!entry) return undefined;
    if (entry.left === 1) this.#faults.splice(place, 1);
    else if (entry.left > 1) entry.left--;
    return entry.fault;
  }
}

/** Waits no longer than the client, nor than the server that is asked to end. */
export async function delayOf(fault: Fault, response: ServerResponse): Promise<void> {
  const gone = new AbortController();
  response.once("close", () => gone.abort());
  await wait(fault.delay, null, { signal: gone.signal }).catch(() => null);
}

export function answerOf(fault: Fault): Answer | undefined {
  if (fault.status === undefined) return undefined;
  const text = typeof fault.body === "string";
  return {
    status: fault.status,
    type: text ? "text/plain; charset=utf-8" : "application/json; charset=utf-8",
    body: text ? (fault.body as string) : JSON.stringify(fault.body ?? null),
    headers: { "cache-control": "no-store" },
  };
}

export function readFault(value: unknown): Fault {
  if (!isRecord(value) || typeof value["path"] !== "string") {
    throw badRequest(`A fault needs a path: ${JSON.stringify(value)}`);
  }
  return { ...value, path: value["path"].replace(/^\/+/, "") };
}
