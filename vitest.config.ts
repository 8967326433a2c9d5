import { fileURLToPath } from "node:url";
import { parseArgs } from "node:util";
import { playwright } from "@vitest/browser-playwright";
import { defineConfig } from "vitest/config";
import { findChromium } from "./tools/chromium.mjs";
import { testServer } from "./tools/test-server.mjs";

const executablePath = findChromium();

/** Each project needs a browser instance object of its own: Vitest writes into it. */
const browser = () => ({
  enabled: true,
  headless: true,
  screenshotFailures: false,
  provider: playwright({ launchOptions: { executablePath } }),
  instances: [{ browser: "chromium" as const }],
});

/** Runs beside the others of this kind only, once the pages of the application have left the processor. */
const lightLoad = { maxWorkers: 3, sequence: { groupOrder: 1 } };

const alias = { "@": fileURLToPath(new URL("./src", import.meta.url)) };

async function createAppProject() {
  const { default: angular } = await import("@analogjs/vite-plugin-angular");
  const { zoneAwareFunctions } = await import("./tools/zoneAwareFunctions.mjs");
  return {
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
  };
}

/** Whether a run names other projects only: it then starts without Angular's compiler, a second earlier. */
function isWithoutApp(): boolean {
  const options = { project: { type: "string", multiple: true } } as const;
  const { project } = parseArgs({ options, strict: false }).values;
  return project?.every((name) => /^(zirca|code|server|bench)$/.test(String(name))) ?? false;
}

export default defineConfig({
  test: {
    // What the tested code logs matters only where a test fails.
    silent: "passed-only",
    projects: [
      {
        resolve: { alias },
        cacheDir: ".cache/vitest-zirca",
        test: {
          name: "zirca",
          include: ["src/zirca/**/*.spec.ts"],
          // Most modules here have no state: the files share a few pages, which load each module once.
          isolate: false,
          ...lightLoad,
          restoreMocks: true,
          unstubGlobals: true,
          browser: browser(),
        },
      },
      {
        resolve: { alias },
        cacheDir: ".cache/vitest-code",
        plugins: [testServer()],
        test: {
          name: "code",
          include: ["src/**/*.spec.ts"],
          exclude: ["src/app/**", "src/zirca/**"],
          browser: browser(),
        },
      },
      ...(isWithoutApp() ? [] : [createAppProject()]),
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
        test: {
          name: "server",
          include: ["server/**/*.spec.ts"],
          environment: "node",
          ...lightLoad,
        },
      },
    ],
  },
});
