import { run, runPackage } from "./setup.mjs";

const { requireChromium } = await import("./chromium.mjs");
await requireChromium();
const { offerWebKit } = await import("./webkit.mjs");
offerWebKit();

// In a process of its own: the compiler would keep over a gigabyte from the browsers.
run(process.execPath, ["tools/build.mjs"]);

runPackage("playwright", "test", "--config=e2e/playwright.config.ts", ...process.argv.slice(2));
