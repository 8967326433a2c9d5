import { ListenerList } from "../core/listener-list";
import type { Component } from "./component";

/** Markup such as `data-on-tap="app.open"` has that global function called on taps. */
export function connectDataEvents(component: Component): void {
  for (const [key, functionName] of Object.entries(component.getDataset())) {
    if (!/^on[A-Z]/.test(key) || !functionName) {
      continue;
    }
    const handler = (...args: unknown[]) => {
      const handle = findGlobal(functionName);
      if (typeof handle === "function") {
        handle.apply(component, args);
      }
    };
    const accessor = (component as unknown as Record<string, unknown>)[key];
    const list = typeof accessor === "function" ? accessor.call(component) : null;
    if (list instanceof ListenerList) {
      list.add(handler);
    } else {
      component.on(key.charAt(2).toLowerCase() + key.slice(3), handler);
    }
  }
}

/** What a dotted name leads to from the global root. It is looked up, never evaluated. */
function findGlobal(name: string): unknown {
  return name
    .split(".")
    .reduce<unknown>(
      (holder, segment) => (holder as Record<string, unknown> | null | undefined)?.[segment],
      globalThis,
    );
}
