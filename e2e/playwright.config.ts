import { defineConfig } from "@playwright/test";
import { findChromium } from "../tools/chromium.mjs";

export default defineConfig({
  testDir: ".",
  outputDir: "results",
  globalSetup: "./server.ts",
  fullyParallel: true,
  forbidOnly: !!process.env.CI,
  reporter: "list",
  use: {
    // Set by the global setup, before the tests' own processes start.
    baseURL: process.env.BASE_URL,
    locale: "fr-FR",
    screenshot: "only-on-failure",
    launchOptions: { executablePath: findChromium() },
  },
});
