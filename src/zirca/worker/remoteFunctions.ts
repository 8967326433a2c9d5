import { IllegalStateError } from "../errors";
import type { FunctionClient } from "./FunctionClient";
import type { FunctionTable } from "./functionCall";

type RemoteFunction<F extends FunctionTable[string]> = (
  ...args: Parameters<F>
) => Promise<Awaited<ReturnType<F>>>;

interface Connection<Functions extends FunctionTable> {
  /** Sends calls to the client from now on. An earlier client stays open. */
  connect(client: FunctionClient): RemoteFunctions<Functions>;
  /** Runs calls locally again, where they can. */
  disconnect(close?: boolean): RemoteFunctions<Functions>;
}

export type RemoteFunctions<Functions extends FunctionTable> = {
  readonly [Name in keyof Functions]: RemoteFunction<Functions[Name]>;
} & Omit<Connection<Functions>, keyof Functions>;

/**
 * Functions that run behind the connected client when it supports what they require, and locally
 * otherwise, with the same arguments and result. Given by name only, they have no local form.
 */
export function createRemoteFunctions<Functions extends FunctionTable>(
  funcs: Functions | readonly (keyof Functions & string)[],
  requirements: { readonly [Name in keyof Functions]?: readonly string[] } = {},
): RemoteFunctions<Functions> {
  let current: FunctionClient | null = null;

  const functions = {
    connect(client: FunctionClient) {
      current = client;
      return this;
    },
    disconnect(close = false) {
      if (close) current?.close();
      current = null;
      return this;
    },
  };

  const names = Array.isArray(funcs) ? (funcs as readonly string[]) : Object.keys(funcs);
  const locals = (Array.isArray(funcs) ? {} : funcs) as FunctionTable;
  const entries = names.map((name) => [
    name,
    async (...args: never[]) => {
      const client = current;
      const required = requirements[name] ?? [];
      if (client !== null && required.every((feature) => client.supports(feature))) {
        return client.call(name, ...args);
      }
      const local = locals[name];
      if (local) return local(...args);
      throw new IllegalStateError("Remote function is not connected to a client");
    },
  ]);
  return Object.assign(functions, Object.fromEntries(entries)) as RemoteFunctions<Functions>;
}
