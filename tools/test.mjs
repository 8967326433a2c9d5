import { run, runTogether } from "./setup.mjs";

const { requireChromium } = await import("./chromium.mjs");
await requireChromium();

const start = performance.now();
// First, so that a type error shows within the first minute. Both are mostly the work of one thread.
console.log("\n— types, lint and build —");
await runTogether("tools/check.mjs", "tools/build.mjs");
console.log("\n— unit tests —");
run(process.execPath, ["tools/unit.mjs"]);
console.log("\n— whole-application tests —");
run(process.execPath, ["tools/e2e.mjs"]);
console.log(`\nEverything passed in ${Math.round((performance.now() - start) / 1000)} s.`);
