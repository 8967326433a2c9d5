import { isRecord, map } from "../object";
import { getFreeTransferables, transfer } from "./transferable";

// The messages by which one thread calls functions of another. Both sides are built from this file.

/** Functions by name. A callback is served under the empty name. */
export type FunctionTable = Readonly<Record<string, (...args: never[]) => unknown>>;

interface FunctionCallRequest {
  /** Where the one reply goes. */
  readonly sender: MessagePort;
  readonly func: string;
  readonly args: readonly unknown[];
}

/** Stands for a function among the arguments. */
interface CallbackRecord {
  readonly callback: MessagePort;
}

type FunctionCallReply = { readonly result: unknown } | { readonly error: string };

/** A call that waits for its reply. */
export interface PendingCall {
  readonly result: Promise<unknown>;
  /** Gives up waiting. */
  fail(error: unknown): void;
}

/** Calls a function behind a worker or port. Throws when the arguments can't be copied. */
export function startCall(
  remote: Worker | MessagePort,
  name: string,
  args: readonly unknown[],
): PendingCall {
  const { port1: sender, port2: replies } = new MessageChannel();
  const close = () => {
    sender.close();
    replies.close();
  };
  const request: FunctionCallRequest = {
    sender: transfer(sender),
    func: name,
    args: prepareAll(args),
  };
  try {
    remote.postMessage(request, getFreeTransferables(request));
  } catch (error) {
    close();
    throw error;
  }

  let fail!: (error: unknown) => void;
  const result = new Promise<unknown>((resolve, reject) => {
    fail = (error) => {
      close();
      reject(error);
    };
    replies.onmessage = ({ data }: MessageEvent<{ result?: unknown; error?: string | null }>) => {
      close();
      if (data.error === undefined || data.error === null) resolve(data.result);
      else reject(new Error(data.error));
    };
    replies.onmessageerror = () => fail(new Error(`The reply of '${name}' can't be decoded`));
  });
  return { result, fail };
}

/** Serves a message when it is a request; other messages pass untouched. */
export async function serveCall(functions: FunctionTable, message: unknown): Promise<void> {
  if (!isRequest(message)) return;
  const { sender, args } = message;
  try {
    const result = await find(functions, message.func || "")(...(restoreAll(args) as never[]));
    reply(sender, { result });
  } catch (error) {
    reply(sender, { error: textOf(error) });
  }
}

function isRequest(message: unknown): message is FunctionCallRequest {
  return isRecord(message) && message.sender instanceof MessagePort && Array.isArray(message.args);
}

function find(functions: FunctionTable, name: string): FunctionTable[string] {
  if (!Object.hasOwn(functions, name)) throw new Error(`There is no remote function '${name}'`);
  return functions[name];
}

function reply(sender: MessagePort, message: FunctionCallReply): void {
  sender.postMessage(message, getFreeTransferables(message));
}

function textOf(error: unknown): string {
  return String((error as Partial<Error> | null | undefined)?.message || error);
}

function prepareAll(values: readonly unknown[]): unknown[] {
  return values.map(prepare);
}

function prepare(value: unknown): unknown {
  if (Array.isArray(value)) return prepareAll(value);
  if (typeof value === "function") return createCallback(value as FunctionTable[string]);
  return isRecord(value) ? map(value, prepare) : value;
}

function createCallback(func: FunctionTable[string]): CallbackRecord {
  const { port1, port2 } = new MessageChannel();
  // Never closed here: the other side may call back for as long as it keeps its port.
  port2.onmessage = ({ data }) => void serveCall({ "": func }, data);
  return { callback: transfer(port1) };
}

function restoreAll(values: readonly unknown[]): unknown[] {
  return values.map(restore);
}

function restore(value: unknown): unknown {
  if (Array.isArray(value)) return restoreAll(value);
  if (!isRecord(value)) return value;
  const { callback } = value;
  if (!(callback instanceof MessagePort)) return map(value, restore);
  return async (...args: readonly unknown[]) => startCall(callback, "", args).result;
}
