import { beforeAll } from "vitest";
import { session } from "../core/session";
import { setBaseUrl } from "../core/urls";

/** A failure that the platform server is to show; the members are those of its path "test/faults". */
export interface Fault {
  readonly path: string;
  readonly method?: string;
  readonly times?: number;
  readonly delay?: number;
  readonly status?: number;
  readonly body?: unknown;
  readonly drop?: "before" | "after";
  readonly restart?: boolean;
}

/** Gives the tests of one file a real platform server of their own, with an open session. */
export function useShop(): void {
  beforeAll(async () => {
    const { ok, statusText } = await fetch("/test/shop", { method: "POST" });
    if (!ok) throw new Error(`No server for the tests: ${statusText}`);
    setBaseUrl(`${location.origin}/`);
    await session.open();
  }, 60_000);
}

export async function addFault(fault: Fault): Promise<void> {
  await fetch("/test/faults", {
    method: "POST",
    headers: { "Content-Type": "application/json" },
    body: JSON.stringify(fault),
  });
}

export async function clearFaults(): Promise<void> {
  await fetch("/test/faults", { method: "DELETE" });
}
