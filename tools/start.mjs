import { existsSync, readdirSync, readFileSync, statSync, writeFileSync } from "node:fs";
import { root, startFolder } from "./folders.mjs";
import { requirePort } from "./port.mjs";
import { endWith } from "./setup.mjs";

const port = await requirePort();

/** What the build was made from. It lies in the build's folder, so that it is deleted with it. */
const note = `${startFolder}/sources.json`;
const sources = listSources();
if (!existsSync(note) || readFileSync(note, "utf8") !== sources) {
  const { buildApplication } = await import("./build.mjs");
  await buildApplication(startFolder);
  writeFileSync(note, sources);
}
const { startServer } = await import("./server.mjs");
const server = await startServer({ port, applicationFolder: startFolder });
console.log(`\nMervale Photo: ${server.url}\n${server.account}\nCtrl-C ends it.`);
endWith(() => server.close());

/** The settings and files that a build reads, with the time of each file's last change. */
function listSources() {
  const { NODE_ENV, RETAILER_HOST, CONTAINER_SCRIPT } = process.env;
  const files = ["src", "tools"].flatMap((folder) =>
    readdirSync(root + folder, { recursive: true }).map((file) => `${folder}/${file}`),
  );
  files.push(...readdirSync(root).filter((file) => file.endsWith(".json")));
  files.push("node_modules/.package-lock.json");
  // By `ctime`, since a file that is put in another's place keeps its `mtime`. Some editors lay links to nowhere.
  const times = files.map((file) => statSync(root + file, { throwIfNoEntry: false })?.ctimeMs);
  return JSON.stringify([NODE_ENV, RETAILER_HOST, CONTAINER_SCRIPT, files, times]);
}
