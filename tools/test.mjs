import { run } from "./setup.mjs";

const { requireChromium } = await import("./chromium.mjs");
await requireChromium();

/** Quick checks first, so that a type error shows within the first minute. */
const steps = [
  ["types and lint", "check.mjs"],
  ["unit tests", "unit.mjs"],
  ["build and whole-application tests", "e2e.mjs"],
];

const start = performance.now();
for (const [name, script] of steps) {
  console.log(`\n— ${name} —`);
  run(process.execPath, [`tools/${script}`]);
}
console.log(`\nEverything passed in ${Math.round((performance.now() - start) / 1000)} s.`);
