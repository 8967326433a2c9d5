/** One way to run the editors: in the page itself, or with the help of something that must be installed. */
export interface Client {
  /** In upper case, such as "HTML". */
  getType(): string;
  /** Comfort clients can do more than standard ones. */
  isComfort(): boolean;
  /** Finds out once whether the client can run here. */
  check(callback: ClientCallback, needCanvas2D?: boolean): void;
  /** The next check looks again. */
  reset(): void;
  isChecked(): boolean;
  isAvailable(): boolean;
  /** Why the client can't run here: a class of the check's dialog, which then explains it. */
  getProblem(): ClientProblem | null;
}

export type ClientCallback = (available: boolean, client: Client) => void;

export const clientProblems = [
  "java-not-available",
  "java-too-old",
  "activex-not-available",
  "canvas-not-available",
] as const;
export type ClientProblem = (typeof clientProblems)[number];

const clients = new Map<string, Client>();

export function registerClient(client: Client): void {
  clients.set(client.getType(), client);
}

/** The client of a kind, in either case. */
export function get(type: string): Client | null {
  return clients.get(type.toUpperCase()) ?? null;
}
