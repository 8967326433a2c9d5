import { Queue } from "../async";
import type { FunctionClient } from "./FunctionClient";

/** Limits how many calls run at once behind another client, which it owns. */
export class QueueFunctionClient implements FunctionClient {
  private readonly queue: Queue;
  private finishedCalls = 0;
  private failedCalls = 0;

  constructor(
    private readonly client: FunctionClient,
    maxRunning: number,
  ) {
    this.queue = new Queue(maxRunning);
  }

  supports(feature: string): boolean {
    return this.client.supports(feature);
  }

  async call(name: string, ...args: readonly unknown[]): Promise<unknown> {
    const result = this.queue.add(() => this.client.call(name, ...args));
    this.finishedCalls++;
    try {
      return await result;
    } catch (error) {
      this.failedCalls++;
      throw error;
    }
  }

  close(): void {
    this.client.close();
  }

  getRunningCalls(): number {
    return this.queue.getRunning();
  }

  getMaxRunningCalls(): number {
    return this.queue.getMaxRunning();
  }

  getWaitingCalls(): number {
    return this.queue.getWaiting();
  }

  /** How many calls were handed to the queue, whatever became of them. */
  getFinishedCalls(): number {
    return this.finishedCalls;
  }

  getFailedCalls(): number {
    return this.failedCalls;
  }
}
