import { readFile, stat } from "node:fs/promises";
import { extname, join, resolve, sep } from "node:path";
import { isMissing } from "../storage/isMissing";
import { type Answer, type Encoding, FOREVER, file, REVALIDATE } from "./Answer";

const types: Readonly<Record<string, string>> = {
  ".html": "text/html; charset=utf-8",
  ".js": "text/javascript; charset=utf-8",
  ".mjs": "text/javascript; charset=utf-8",
  ".css": "text/css; charset=utf-8",
  ".json": "application/json; charset=utf-8",
  ".map": "application/json; charset=utf-8",
  ".svg": "image/svg+xml",
  ".png": "image/png",
  ".jpg": "image/jpeg",
  ".webp": "image/webp",
  ".gif": "image/gif",
  ".ico": "image/x-icon",
  ".wasm": "application/wasm",
  ".ttf": "font/ttf",
  ".woff2": "font/woff2",
  ".glb": "model/gltf-binary",
  ".txt": "text/plain; charset=utf-8",
};

/** Only in these folders does the build put a hash of the content into the names. */
const HASHED = /(^|\/)(scripts|styles|assets)\/.*-[\w-]{8}\.\w+(\.map)?$/;

/** Of the copies that the build lays beside a text file. */
const ENDINGS: Readonly<Record<Encoding, string>> = { br: ".br", gzip: ".gz" };

export class StaticFiles {
  readonly #folder: string;

  constructor(folder: string) {
    this.#folder = resolve(folder);
  }

  /** Undefined when there is no such file in the folder. */
  async answer(path: string): Promise<Answer | undefined> {
    const target = join(this.#folder, path);
    if (path.includes("\0") || !(target + sep).startsWith(this.#folder + sep)) return undefined;
    try {
      if (!(await stat(target)).isFile()) return undefined;
      const type = types[extname(target).toLowerCase()] ?? "application/octet-stream";
      return {
        ...file(type, await readFile(target), HASHED.test(path) ? FOREVER : REVALIDATE),
        compressed: (encoding) => readFile(target + ENDINGS[encoding]).catch(() => undefined),
      };
    } catch (error) {
      if (isMissing(error)) return undefined;
      throw error;
    }
  }

  /** The application's page: its routes are known to itself alone, so it answers for all of them. */
  async page(): Promise<Answer | undefined> {
    return await this.answer("index.html");
  }
}
