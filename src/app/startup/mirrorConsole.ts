import { _osx, _win32 } from "../utils/globals";

const levels = ["log", "debug", "info", "warn", "error"] as const;

function asText(value: unknown): string {
  if (value == null) return "";
  const { toJSON, toObject } = value as { toJSON?: () => unknown; toObject?: () => unknown };
  try {
    if (typeof toJSON === "function") return JSON.stringify(toJSON.call(value));
    if (typeof toObject === "function") return JSON.stringify(toObject.call(value));
    return String(value);
  } catch {
    // Whoever writes a line to the console must not fail over it.
    return Object.prototype.toString.call(value);
  }
}

/** The desktop containers keep the console's lines in their log files. */
export function mirrorConsole(runtime: "osx" | "windows"): void {
  for (const level of levels) {
    const print = console[level];
    console[level] = (...values: unknown[]) => {
      const line = values.map(asText).join(" # ");
      if (runtime === "osx") _osx?.general.log(`[${level}] ${line}`);
      else _win32?.general.log(level, line);
      print.apply(console, values);
    };
  }
}
