import { readdirSync, readFileSync } from "node:fs";
import { posix } from "node:path";
import { root } from "./folders.mjs";

/** Relative imports that leave their top folder under `src`. The lint's order of layers sees only "@/…". */
export function findEscapingImports() {
  const files = readdirSync(`${root}src`, { recursive: true })
    .map((file) => file.replaceAll("\\", "/"))
    .filter((file) => file.endsWith(".ts") && !file.includes("node_modules"));
  return files.flatMap((file) => {
    const layer = `${file.split("/")[0]}/`;
    const source = readFileSync(`${root}src/${file}`, "utf8");
    return [...source.matchAll(/(?:from |import |import\()"(\.\.[^"]*)"/g)]
      .filter(([, path]) => !`${posix.join(posix.dirname(file), path)}/`.startsWith(layer))
      .map(([, path]) => `src/${file} imports "${path}" from outside src/${layer}`);
  });
}
