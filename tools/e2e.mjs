import { runPackage } from "./setup.mjs";

const { requireChromium } = await import("./chromium.mjs");
await requireChromium();

const { buildApplication } = await import("./build.mjs");
await buildApplication({ withWebEdition: true });

runPackage("playwright", "test", "--config=e2e/playwright.config.ts", ...process.argv.slice(2));
