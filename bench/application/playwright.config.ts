import { defineConfig } from "@playwright/test";
import e2e from "../../e2e/playwright.config";

/** Measurements of the built application, one at a time. */
export default defineConfig({
  ...e2e,
  testMatch: "*.measure.ts",
  globalSetup: "../../e2e/server.ts",
  workers: 1,
  timeout: 600_000,
});
