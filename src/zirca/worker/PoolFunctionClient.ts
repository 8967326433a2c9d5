/*
 * Spreads calls over several clients, each with a queue of its own. A call goes to the client with
 * the least load at that moment and stays there, even if another becomes free first. The counts
 * are sums over all the queues.
 */
import type { FunctionClient } from "./FunctionClient";
import { QueueFunctionClient } from "./QueueFunctionClient";

export interface PoolOptions {
  /** The number of clients; 1 when absent. */
  readonly clients?: number;
  /** How many calls each client runs at once; unlimited when absent. */
  readonly concurrency?: number;
}

/** Spreads calls over several clients by their load. */
export class PoolFunctionClient implements FunctionClient {
  private readonly clients: readonly QueueFunctionClient[];

  constructor(
    clientFactory: () => FunctionClient,
    { clients = 1, concurrency = Number.POSITIVE_INFINITY }: PoolOptions = {},
  ) {
    // At least one client is made, even for 0: `supports` reads the first, and `reduce` without a
    // start value throws on an empty list.
    this.clients = Array.from(
      { length: Math.max(1, clients) },
      () => new QueueFunctionClient(clientFactory(), Math.max(1, concurrency)),
    );
  }

  supports(feature: string): boolean {
    // The first speaks for all, since one factory makes them.
    return this.clients[0].supports(feature);
  }

  async call(name: string, ...args: readonly unknown[]): Promise<unknown> {
    return this.getBestClient().call(name, ...args);
  }

  close(): void {
    for (const client of this.clients) client.close();
  }

  /** The client with the fewest calls, the earliest among equals. */
  getBestClient(): QueueFunctionClient {
    return this.clients.reduce((best, client) => (getLoad(client) < getLoad(best) ? client : best));
  }

  getClients(): QueueFunctionClient[] {
    return [...this.clients];
  }

  getRunningCalls(): number {
    return this.sum((client) => client.getRunningCalls());
  }

  getMaxRunningCalls(): number {
    return this.sum((client) => client.getMaxRunningCalls());
  }

  getWaitingCalls(): number {
    return this.sum((client) => client.getWaitingCalls());
  }

  /**
   * Includes calls that still run or wait, as each counts once its queue has it.
   */
  getFinishedCalls(): number {
    return this.sum((client) => client.getFinishedCalls());
  }

  getFailedCalls(): number {
    return this.sum((client) => client.getFailedCalls());
  }

  private sum(count: (client: QueueFunctionClient) => number): number {
    return this.clients.reduce((sum, client) => sum + count(client), 0);
  }
}

/**
 * Waiting calls count too, or clients at their limit would look equally busy however long their
 * queues are.
 */
function getLoad(client: QueueFunctionClient): number {
  return client.getRunningCalls() + client.getWaitingCalls();
}
