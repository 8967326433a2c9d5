import { runPackage } from "./setup.mjs";

const { requireChromium } = await import("./chromium.mjs");
await requireChromium();
runPackage("vitest", "bench", "--run", "--project=bench", ...process.argv.slice(2));
