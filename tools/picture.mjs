import "./setup.mjs";

/** Takes the picture of the running application that the README shows. */
const { chromium } = await import("playwright-core");
const { getLaunchOptions, requireChromium } = await import("./chromium.mjs");
const { startServer } = await import("./server.mjs");

await requireChromium();
const server = await startServer();
const browser = await chromium.launch(getLaunchOptions());
const page = await browser.newPage({ viewport: { width: 1280, height: 840 }, locale: "fr-FR" });
await page.goto(server.url);
await page.waitForFunction(
  () => document.querySelectorAll(".category-tiles img.loaded").length > 2,
);
await page.screenshot({ path: "docs/start.png", animations: "disabled" });
await browser.close();
await server.close();
