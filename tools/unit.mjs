import { readdirSync, statSync } from "node:fs";
import { root, runPackage } from "./setup.mjs";
import { projectOf } from "./testProjects.mjs";

const { requireChromium } = await import("./chromium.mjs");
await requireChromium();

/** Only with a slash does `src/zirca` leave out `src/zirca-ui`. */
function toPrefix(path) {
  const isFolder = statSync(root + path, { throwIfNoEntry: false })?.isDirectory();
  return isFolder ? `${path.replace(/\/+$/, "")}/` : path;
}

function testsIn(folder) {
  return readdirSync(root + folder, { recursive: true })
    .filter((file) => file.endsWith(".spec.ts") && !file.includes("node_modules"))
    .map((file) => `${folder}/${file.replaceAll("\\", "/")}`);
}

// `npm run unit -- src/zirca -t undo` runs the tests below these paths and passes the other words to Vitest.
const isPath = (word) => /^(src|server)(\/|$)/.test(word);
const words = process.argv.slice(2);
const options = words.filter((word) => !isPath(word));
const prefixes = words.filter(isPath).map(toPrefix);
const tests = [...testsIn("src"), ...testsIn("server")].filter(
  (file) => prefixes.length === 0 || prefixes.some((prefix) => file.startsWith(prefix)),
);
if (tests.length === 0) {
  console.error(`There are no tests in ${prefixes.join(", ")}.`);
  process.exit(1);
}

function runTests(files) {
  if (files.length === 0) return;
  const projects = [...new Set(files.map(projectOf))].map((name) => `--project=${name}`);
  runPackage("vitest", "run", ...projects, ...options, ...prefixes);
}

// Angular's compiler blocks the thread that serves the pages of all other tests, so it gets a process of its own.
const angularTests = tests.filter((file) => projectOf(file) === "angular");
runTests(tests.filter((file) => !angularTests.includes(file)));
process.env.ANGULAR_TESTS = angularTests.join(",");
runTests(angularTests);
