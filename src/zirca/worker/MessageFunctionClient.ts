import { hasOffscreenCanvas } from "../graphics/graphicsDetection";
import type { FunctionClient } from "./FunctionClient";
import { startCall } from "./functionCall";

/** Calls functions that are served behind a worker or a message port. */
export class MessageFunctionClient implements FunctionClient {
  constructor(private readonly remote: Worker | MessagePort) {}

  supports(feature: string): boolean {
    return feature === "offscreen-canvas" && hasOffscreenCanvas();
  }

  async call(name: string, ...args: readonly unknown[]): Promise<unknown> {
    return startCall(this.remote, name, args).result;
  }

  close(): void {}
}
