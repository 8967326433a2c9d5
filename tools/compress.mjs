import { createHash, randomUUID } from "node:crypto";
import { existsSync } from "node:fs";
import { copyFile, mkdir, readdir, readFile, rename, rm, writeFile } from "node:fs/promises";
import { promisify } from "node:util";
import { brotliCompress, gzip } from "node:zlib";
import { cacheFolder } from "./folders.mjs";

/** Both at their best, which is too slow for a server that compresses while it answers. */
const compressors = {
  br: promisify(brotliCompress),
  gz: (body) => promisify(gzip)(body, { level: 9 }),
};

const TEXT = /\.(html|js|css|json|svg|txt|ttf|wasm)$/;

/**
 * Lays compressed copies beside the text files below a folder. Most files are as the last build left them. The smallest
 * get theirs too: a web server that holds an older build's would go on sending those.
 */
export async function compressFiles(folder) {
  const cache = `${cacheFolder}/compressed`;
  await mkdir(cache, { recursive: true });
  const files = (await readdir(folder, { recursive: true })).filter((file) => TEXT.test(file));
  const used = new Set();
  await Promise.all(
    files.map(async (file) => {
      const body = await readFile(`${folder}/${file}`);
      const hash = createHash("sha1").update(body).digest("hex");
      for (const [ending, compress] of Object.entries(compressors)) {
        const name = `${hash}.${ending}`;
        used.add(name);
        if (!existsSync(`${cache}/${name}`)) {
          // An interrupted build leaves no half a copy.
          const part = `${cache}/${randomUUID()}`;
          await writeFile(part, await compress(body));
          await rename(part, `${cache}/${name}`);
        }
        await copyFile(`${cache}/${name}`, `${folder}/${file}.${ending}`);
      }
    }),
  );
  for (const name of await readdir(cache)) if (!used.has(name)) await rm(`${cache}/${name}`);
}
