import { runPackage } from "./setup.mjs";

const { requireChromium } = await import("./chromium.mjs");
await requireChromium();
// Some cases tell more than their times, which would else not be shown.
const options = ["--run", "--project=bench", "--silent=false"];
runPackage("vitest", "bench", ...options, ...process.argv.slice(2));
