export type TextArgument = string | number;

/** A value that can't stand in a message is reported and left out. */
export function toTextArgument(value: unknown, index: number, key: unknown): TextArgument {
  if (typeof value === "string" || typeof value === "number") return value;
  console.warn(
    `Text key argument (Index: ${index}) for text key "${key}" is neither a string, nor a number:`,
    value,
  );
  return "";
}
