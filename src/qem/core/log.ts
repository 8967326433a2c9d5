type LogLevel = "debug" | "info" | "warn" | "error";

/** Codes lead support to the place in the program, whatever language the text has. */
export function log(code: string, level: LogLevel, text: string): void {
  console[level](`${code}: ${text}`);
}
