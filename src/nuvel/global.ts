import jQuery from "jquery";
import { messages, setMessages } from "./core/text/messages";
import * as nuvel from "./index";

type Namespace = Record<string, unknown>;

/** Modules are sealed; the older code and the message scripts expect namespaces that they can add to. */
export function toNamespace(module: object): Namespace {
  const isModule = (value: unknown): value is object =>
    Object.prototype.toString.call(value) === "[object Module]";
  return Object.fromEntries(
    Object.entries(module).map(([name, value]) => [
      name,
      isModule(value) ? toNamespace(value) : value,
    ]),
  );
}

const namespace = toNamespace(nuvel);
Object.defineProperty(namespace, "messages", {
  enumerable: true,
  get: () => messages,
  set: setMessages,
});

// The older screen framework, which loads later, uses the same copy of the DOM library.
Object.assign(globalThis, { nuvel: namespace, jQuery, $: jQuery });
