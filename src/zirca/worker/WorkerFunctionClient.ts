import { IllegalStateError, IOError } from "../errors";
import { type PendingCall, startCall } from "./functionCall";
import { MessageFunctionClient } from "./MessageFunctionClient";

/**
 * Owns the worker whose functions it calls. No call stays without an outcome: a worker that is closed
 * or breaks down fails its calls.
 */
export class WorkerFunctionClient extends MessageFunctionClient {
  private readonly worker: Worker;
  private readonly pendingCalls = new Set<PendingCall>();
  private hasReplied = false;
  /** Why the worker answers no more. */
  private end: Error | null = null;

  constructor(url: string | URL, options?: WorkerOptions) {
    const worker = new Worker(url, options);
    super(worker);
    this.worker = worker;
    worker.addEventListener("error", (event) => {
      const reason = event.message || "the script can't be loaded";
      const error = new IOError(`Worker '${url}' failed: ${reason}`, event);
      // One that never replied has most likely failed to start and will not listen later either.
      if (!this.hasReplied) this.end = error;
      this.failCalls(error);
    });
  }

  override async call(name: string, ...args: readonly unknown[]): Promise<unknown> {
    if (this.end !== null) throw this.end;
    const call = startCall(this.worker, name, args);
    this.pendingCalls.add(call);
    try {
      return await call.result;
    } finally {
      if (this.pendingCalls.delete(call)) this.hasReplied = true;
    }
  }

  override close(): void {
    this.worker.terminate();
    this.end = new IllegalStateError("Worker is closed");
    this.failCalls(this.end);
  }

  private failCalls(error: Error): void {
    const calls = [...this.pendingCalls];
    this.pendingCalls.clear();
    for (const call of calls) call.fail(error);
  }
}
