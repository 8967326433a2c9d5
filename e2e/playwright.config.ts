import { defineConfig } from "@playwright/test";
import { getLaunchOptions } from "../tools/chromium.mjs";
import { cacheFolder } from "../tools/folders.mjs";

export default defineConfig({
  testDir: ".",
  outputDir: `${cacheFolder}/e2e-results`,
  globalSetup: "./server.ts",
  fullyParallel: true,
  forbidOnly: !!process.env.CI,
  reporter: "list",
  // Limits that only a hang reaches, however busy the machine is.
  timeout: 300_000,
  expect: { timeout: 60_000 },
  use: {
    // Set by the global setup, before the tests' own processes start.
    baseURL: process.env.BASE_URL,
    locale: "fr-FR",
    actionTimeout: 120_000,
    screenshot: "only-on-failure",
    launchOptions: getLaunchOptions(),
  },
});
