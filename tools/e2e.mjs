import { runPackage } from "./setup.mjs";

const { requireChromium } = await import("./chromium.mjs");
await requireChromium();
const { offerWebKit } = await import("./webkit.mjs");
offerWebKit();

runPackage("playwright", "test", "--config=e2e/playwright.config.ts", ...process.argv.slice(2));
