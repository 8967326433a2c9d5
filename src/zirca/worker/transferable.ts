import { isImageBitmap, isImageData, isOffscreenCanvas } from "../graphics/graphicsDetection";
import { isRecord } from "../object";

/** What may be moved to another thread. A mark never keeps its object alive. */
const free = new WeakSet<Transferable>();

/** Whether the platform can move the value to another thread, which leaves nothing of it here. */
export function isTransferable(value: unknown): value is Transferable {
  return (
    value instanceof ArrayBuffer ||
    (typeof MessagePort !== "undefined" && value instanceof MessagePort) ||
    isImageBitmap(value) ||
    isOffscreenCanvas(value)
  );
}

/** What can be moved in any number of values: in lists, records, image data and typed arrays. */
export function getTransferables(...values: readonly unknown[]): Transferable[] {
  // Each once: the platform refuses a transfer list that names one object twice.
  const found = new Set<Transferable>();
  for (const value of values) collect(value, found);
  return [...found];
}

function collect(value: unknown, found: Set<Transferable>): void {
  if (ArrayBuffer.isView(value)) collect(value.buffer, found);
  else if (isImageData(value)) collect(value.data, found);
  else if (Array.isArray(value)) for (const item of value) collect(item, found);
  else if (isTransferable(value)) found.add(value);
  else if (isRecord(value)) for (const item of Object.values(value)) collect(item, found);
}

/** Of what can be moved, only what was marked with {@link transfer}. */
export function getFreeTransferables(...values: readonly unknown[]): Transferable[] {
  return getTransferables(...values).filter((transferable) => free.has(transferable));
}

/**
 * Allows that the value is moved, not copied, when it is next sent to another thread. Call it as the
 * last step of a function that gives away its result.
 */
export function transfer<T>(value: T): T {
  for (const transferable of getTransferables(value)) free.add(transferable);
  return value;
}
