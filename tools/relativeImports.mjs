import { posix } from "node:path";
import { readSources } from "./sources.mjs";

/** Relative imports that leave their top folder under `src`. The lint's order of layers sees only "@/…". */
export function findEscapingImports() {
  return readSources(/\.ts$/).flatMap(({ file, text }) => {
    const layer = `${file.split("/")[0]}/`;
    return [...text.matchAll(/(?:from |import |import\()"(\.\.[^"]*)"/g)]
      .filter(([, path]) => !`${posix.join(posix.dirname(file), path)}/`.startsWith(layer))
      .map(([, path]) => `src/${file} imports "${path}" from outside src/${layer}`);
  });
}
