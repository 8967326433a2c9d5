import { fileURLToPath } from "node:url";
import angular from "@analogjs/vite-plugin-angular";
import { playwright } from "@vitest/browser-playwright";
import { defineConfig } from "vitest/config";
import { findChromium } from "./tools/chromium.mjs";
import { testServer } from "./tools/test-server.mjs";
import { zoneAwareFunctions } from "./tools/zoneAwareFunctions.mjs";

const executablePath = findChromium();

/** Each project needs a browser instance object of its own: Vitest writes into it. */
const browser = () => ({
  enabled: true,
  headless: true,
  screenshotFailures: false,
  provider: playwright({ launchOptions: { executablePath } }),
  instances: [{ browser: "chromium" as const }],
});

const alias = { "@": fileURLToPath(new URL("./src", import.meta.url)) };

export default defineConfig({
  test: {
    // What the tested code logs matters only where a test fails.
    silent: "passed-only",
    projects: [
      {
        resolve: { alias },
        cacheDir: ".cache/vitest-code",
        plugins: [testServer()],
        test: {
          name: "code",
          include: ["src/**/*.spec.ts"],
          exclude: ["src/app/**"],
          browser: browser(),
        },
      },
      {
        resolve: { alias },
        cacheDir: ".cache/vitest-app",
        // The search for packages overlooks those that only name what is injected. Found later, they reload tests.
        optimizeDeps: {
          include: ["common", "common/http", "core", "forms", "platform-browser", "router"].map(
            (entry) => `@angular/${entry}`,
          ),
        },
        plugins: [angular({ tsconfig: "tsconfig.app.json", jit: false }), zoneAwareFunctions()],
        test: {
          name: "app",
          include: ["src/app/**/*.spec.ts"],
          // What the page loads before the application: the older framework and the older libraries.
          setupFiles: ["src/app/vendors/vendors.ts", "src/qem/global.ts", "src/app/test-setup.ts"],
          browser: browser(),
        },
      },
      {
        resolve: { alias },
        test: {
          name: "bench",
          include: [],
          benchmark: { include: ["bench/**/*.bench.ts"] },
          browser: browser(),
        },
      },
      {
        resolve: { alias },
        test: { name: "server", include: ["server/**/*.spec.ts"], environment: "node" },
      },
    ],
  },
});
