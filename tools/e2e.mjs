import { runPackage } from "./setup.mjs";

const { requireChromium } = await import("./chromium.mjs");
await requireChromium();
const { offerOtherBrowsers } = await import("./otherBrowsers.mjs");
offerOtherBrowsers();

runPackage("playwright", "test", "--config=e2e/playwright.config.ts", ...process.argv.slice(2));
