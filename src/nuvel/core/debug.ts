import { COMPONENT_KEY } from "./component-key";
import { isDestroyed } from "./defer";
import { NuvelObject } from "./object";
import { register } from "./registry";

/** An aid for the console: which toolkit objects are alive? */
export class Debug {
  static {
    register(this, "nuvel.Debug");
  }

  /** The components in document order, then what the global names lead to. */
  static getObjects(): NuvelObject[] {
    const found = new Set<NuvelObject>();
    for (const element of document.querySelectorAll("*")) {
      const component = (element as unknown as Record<string, unknown>)[COMPONENT_KEY];
      if (component instanceof NuvelObject) {
        found.add(component);
      }
    }
    scan(globalThis, found, new Set());
    return [...found].filter((object) => !isDestroyed(object));
  }
}

/** Follows plain records, such as namespaces. Getters are left alone: some of the window's have effects. */
function scan(holder: object, found: Set<NuvelObject>, visited: Set<object>): void {
  visited.add(holder);
  for (const { value } of Object.values(Object.getOwnPropertyDescriptors(holder))) {
    if (value instanceof NuvelObject) {
      found.add(value);
    } else if (isRecord(value) && !visited.has(value)) {
      scan(value, found, visited);
    }
  }
}

function isRecord(value: unknown): value is object {
  return (
    typeof value === "object" &&
    value !== null &&
    [Object.prototype, null].includes(Object.getPrototypeOf(value))
  );
}
