import { type FunctionTable, serveCall } from "./functionCall";

/**
 * Serves named functions to another thread. Each call starts as its message arrives; limiting the
 * calls that run at once is the work of the calling side.
 */
export class MessageFunctionServer {
  private handler: ((event: Event) => void) | null = null;
  private messagePort: MessagePort | null = null;

  constructor(private readonly funcs: FunctionTable) {}

  /** Listens on the port, or else for what the owner of this worker posts to it. */
  start(port: MessagePort | null = null): this {
    this.close();
    this.handler = (event) => void serveCall(this.funcs, (event as MessageEvent).data);
    this.messagePort = port;
    (port ?? globalThis).addEventListener("message", this.handler);
    port?.start();
    return this;
  }

  /** Stops listening; the port stays open. */
  close(): this {
    if (this.handler !== null) {
      (this.messagePort ?? globalThis).removeEventListener("message", this.handler);
      this.handler = null;
      this.messagePort = null;
    }
    return this;
  }
}
