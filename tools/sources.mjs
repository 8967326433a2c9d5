import { readdirSync, readFileSync } from "node:fs";
import { root } from "./folders.mjs";

/** The files under `src` whose path from there matches, with their texts. */
export function readSources(pattern) {
  return readdirSync(`${root}src`, { recursive: true })
    .map((file) => file.replaceAll("\\", "/"))
    .filter((file) => pattern.test(file) && !file.includes("node_modules"))
    .map((file) => ({ file, text: readFileSync(`${root}src/${file}`, "utf8") }));
}
