import { existsSync } from "node:fs";
import { copyFile, mkdir, readdir, readFile, writeFile } from "node:fs/promises";
import { dirname } from "node:path";
import { inflateSync } from "node:zlib";
import { root } from "./setup.mjs";

const fonts = `${root}src/fonts/`;
const packages = `${fonts}node_modules/`;

/** Writes the files of the built-in font list, each family with its licence, into `targetFolder`. */
export async function copyFonts(targetFolder) {
  const families = JSON.parse(await readFile(`${fonts}fonts.json`, "utf8"));
  await Promise.all(families.map((family) => copyFamily(family, targetFolder)));
}

async function copyFamily({ name, fonts: files }, targetFolder) {
  const source = findSource(name);
  // The list names its files from the pages' folder, as "fonts/FAMILY/FILE".
  const target = (uri) => `${targetFolder}/${uri.replace(/^fonts\//, "")}`;
  const folder = dirname(target(files[0].uri));
  await mkdir(folder, { recursive: true });
  await Promise.all([
    copyFile(source.licence, `${folder}/LICENSE.txt`),
    ...files.map(({ uri, style }) => source.copy(style ?? {}, target(uri))),
  ]);
}

/** Most families come as TrueType files; a few are published, or complete, only as web fonts with Latin letters. */
function findSource(name) {
  const id = name === "RougeScript" ? "rouge-script" : name.toLowerCase().replaceAll(" ", "-");

  const trueType = `${packages}@expo-google-fonts/${id}/`;
  if (existsSync(trueType)) {
    return {
      licence: findLicence(name, `${trueType}LICENSE_FONT`),
      copy: async ({ weight = 400, italic = false }, target) => {
        const weights = { 300: "300Light", 400: "400Regular", 700: "700Bold" };
        const ending = `_${weights[weight]}${italic ? "_Italic" : ""}.ttf`;
        const files = await readdir(trueType, { recursive: true });
        await copyFile(trueType + files.find((file) => file.endsWith(ending)), target);
      },
    };
  }

  const webFont = `${packages}@fontsource/${id}/`;
  return {
    licence: findLicence(name, `${webFont}LICENSE`),
    copy: ({ weight = 400 }, target) =>
      unpackWebFont(
        existsSync(webFont)
          ? `${webFont}files/${id}-latin-${weight}-normal.woff`
          : `${packages}typeface-${id}/files/${id}-latin-${weight}.woff`,
        target,
      ),
  };
}

/** Where a package lacks its font's licence, the font file itself still names the copyright holder. */
function findLicence(name, file) {
  if (existsSync(file)) return file;
  return `${fonts}licences/${name === "Rochester" ? "Apache-2.0" : "OFL-1.1"}.txt`;
}

/** A WOFF file holds the tables of a TrueType file, each deflated where that makes it smaller. */
async function unpackWebFont(source, target) {
  const woff = await readFile(source);
  const count = woff.readUInt16BE(12);
  const tables = Array.from({ length: count }, (_, index) => {
    const entry = 44 + 20 * index;
    const start = woff.readUInt32BE(entry + 4);
    const packed = woff.subarray(start, start + woff.readUInt32BE(entry + 8));
    const length = woff.readUInt32BE(entry + 12);
    return {
      tag: woff.subarray(entry, entry + 4),
      checksum: woff.readUInt32BE(entry + 16),
      data: packed.length < length ? inflateSync(packed) : packed,
    };
  });

  const header = Buffer.alloc(12 + 16 * count);
  const power = Math.floor(Math.log2(count));
  woff.copy(header, 0, 4, 8);
  header.writeUInt16BE(count, 4);
  header.writeUInt16BE(16 * 2 ** power, 6);
  header.writeUInt16BE(power, 8);
  header.writeUInt16BE(16 * (count - 2 ** power), 10);

  const parts = [header];
  let offset = header.length;
  for (const [index, { tag, checksum, data }] of tables.entries()) {
    const entry = 12 + 16 * index;
    tag.copy(header, entry);
    header.writeUInt32BE(checksum, entry + 4);
    header.writeUInt32BE(offset, entry + 8);
    header.writeUInt32BE(data.length, entry + 12);
    const padding = (4 - (data.length % 4)) % 4;
    parts.push(data, Buffer.alloc(padding));
    offset += data.length + padding;
  }
  await writeFile(target, Buffer.concat(parts));
}
