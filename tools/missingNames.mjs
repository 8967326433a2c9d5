import { existsSync, readFileSync } from "node:fs";
import { root } from "./folders.mjs";
import { readSources } from "./sources.mjs";

/** A key that is looked up on the spot. */
const shownKey =
  /(?<=\.message\(\s*")[\w.-]+(?="[,)])|(?<=(?<!\+\s*)["'])\w[\w.-]+(?=["']\s*\|\s*(?:message|lingo))/g;
/** A key of the application's, or the start that several share. */
const namedKey = /(?<=["'])app(?:\.[\w-]+){2,}(?=["'](?!\s*\+))/g;
const namedPicture = /(?<=["'(]\/?)images\/[\w/-]+(?:\.\w+)?(?=["')](?!\s*\+))/g;

/** What no file of the pictures stands for: where the older libraries would look for some, and what a build draws. */
const OTHER_PATHS = ["images/resources", "images/icons.json"];

/**
 * The message keys and pictures that the code names and that don't exist. Those that it puts together
 * are watched by the whole-application tests.
 */
export function findMissingNames() {
  const sources = readSources(/(?<!\.spec)\.(ts|html|css)$/);
  const keys = sources
    .filter(({ file }) => file.startsWith("locales/fr/"))
    .flatMap(({ text }) => text.match(/(?<=^ {2}")[^"]+(?=":)/gm) ?? []);
  const icons = JSON.parse(readFileSync(`${root}src/app/images/icons.json`, "utf8"));
  const isPicture = (path) =>
    OTHER_PATHS.includes(path) ||
    Object.hasOwn(icons, path.replace(/^images\/|\.svg$/g, "")) ||
    ["", ".svg"].some((ending) => existsSync(`${root}src/app/public/${path}${ending}`));
  const rules = [
    [shownKey, (name) => keys.includes(name)],
    [namedKey, (name) => keys.some((key) => `${key}.`.startsWith(`${name}.`))],
    [namedPicture, isPicture],
  ];

  const missing = sources
    .filter(({ file }) => !file.includes("/testing/"))
    .flatMap(({ file, text }) =>
      rules.flatMap(([pattern, exists]) =>
        (text.match(pattern) ?? [])
          .filter((name) => !exists(name))
          .map((name) => `src/${file} names "${name}", which doesn't exist`),
      ),
    );
  const repeated = keys
    .filter((key, index) => keys.indexOf(key) !== index)
    .map((key) => `src/locales/fr has two texts for "${key}"`);
  return [...new Set(missing), ...repeated];
}
