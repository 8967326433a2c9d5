import { readFileSync } from "node:fs";
import { cacheFolder } from "./folders.mjs";
import { runPackage } from "./setup.mjs";

const { requireChromium } = await import("./chromium.mjs");
await requireChromium();
const results = `${cacheFolder}/bench.json`;
// Some cases tell more than their times, which would otherwise not be shown.
const options = ["--run", "--project=bench", "--silent=false", `--outputJson=${results}`];
runPackage("vitest", "bench", ...options, ...process.argv.slice(2));

/** The first case of a group is ours, and the others are what it is held against. */
function toRow({ fullName, benchmarks: [ours, ...others] }) {
  // The clock's steps are too coarse for the median of a very short case.
  const getTime = ({ mean, median }) => (ours.median < 2 ? mean : median);
  const ratios = others.map(
    (other) => `${(getTime(ours) / getTime(other)).toFixed(2)} × ${other.name}`,
  );
  const time = Number(getTime(ours).toPrecision(2));
  return `| ${fullName.split(" > ").at(-1)} | ${time} | ${ratios.join("; ")} |`;
}

const groups = JSON.parse(readFileSync(results, "utf8")).files.flatMap((file) => file.groups);
console.log(["| Case | ms | Against |", "| --- | --- | --- |", ...groups.map(toRow)].join("\n"));
