/** The global scope: that of the page, or the worker's own inside a worker. */
export const global = globalThis as unknown as Record<string, unknown>;

/** Registers a value under a dotted path in the global scope, replacing an earlier one. */
export function expose(path: string, value: NonNullable<unknown>): void;
/** Registers the decorated class under a dotted path in the global scope. */
export function expose(path: string): (target: object) => void;
export function expose(path: string, value?: unknown): ((target: object) => void) | undefined {
  if (value === undefined || value === null) return (target) => register(path, target);
  register(path, value);
}

function register(path: string, value: unknown): void {
  const pieces = path.split(".");
  const name = pieces.pop();
  if (!name) return;

  let scope = global;
  for (const piece of pieces) {
    scope[piece] ??= {};
    scope = scope[piece] as Record<string, unknown>;
  }
  scope[name] = value;
}
