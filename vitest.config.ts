import { playwright } from "@vitest/browser-playwright";
import type { Plugin } from "vite";
import { defineConfig } from "vitest/config";
import { getLaunchOptions } from "./tools/chromium.mjs";
import { cacheFolder, root } from "./tools/folders.mjs";
import { icons } from "./tools/icons.mjs";
import {
  angularFolders,
  angularSetupFiles,
  findAngularPackages,
  statelessFolders,
  writeAngularTsconfig,
} from "./tools/testProjects.mjs";
import { testServer } from "./tools/testServer.mjs";

/** Each project needs a browser instance object of its own: Vitest writes into it. */
const browser = () => ({
  enabled: true,
  headless: true,
  screenshotFailures: false,
  provider: playwright({ launchOptions: getLaunchOptions() }),
  instances: [{ browser: "chromium" as const }],
});

const { SECONDS, SEED, REPEAT } = process.env;
const seconds = Number(SECONDS ?? 30);

/**
 * How fast-check plays random histories: the same ones for half a minute, or new ones for as many SECONDS as are given.
 * SEED and REPEAT, the path that a failure names, play that failure again.
 */
const histories = {
  numRuns: 1_000_000_000,
  interruptAfterTimeLimit: seconds * 1000,
  seed: Number(SEED ?? (SECONDS ? Date.now() % 2 ** 31 : 1)),
  ...(REPEAT && { path: REPEAT }),
};

declare module "vitest" {
  interface ProvidedContext {
    readonly histories: typeof histories;
  }
}

/** Limits that only a hang reaches, however busy the machine is. */
const patience = {
  provide: { histories },
  testTimeout: 90_000 + seconds * 1000,
  hookTimeout: 90_000,
  expect: { poll: { timeout: 30_000, interval: 20 } },
};

/** Runs beside the others of this kind only, once the isolated pages have left the processor. */
const lightLoad = { maxWorkers: 3, sequence: { groupOrder: 1 } };

const alias = { "@": `${root}src` };
const testsIn = (folders: readonly string[]) => folders.map((folder) => `${folder}/**/*.spec.ts`);

/** Set by `npm run unit`, which runs them in a process of their own. */
const angularTests = process.env.ANGULAR_TESTS?.split(",");

/**
 * Angular's compiler starts with the first module and blocks the thread that also serves the pages. One that waits for
 * its connection for more than a minute never runs its tests, so all pages wait until everything is compiled.
 */
function compileBeforePages(): Plugin {
  let compiled: Promise<unknown> | undefined;
  return {
    name: "compile-before-pages",
    configureServer(vite) {
      vite.middlewares.use((_call, _response, next) => {
        // A failure is reported by the tests, whose modules fail as well.
        compiled ??= vite.transformRequest(`/${angularSetupFiles[0]}`).catch(() => {});
        compiled.then(() => next());
      });
    },
  };
}

async function createAngularProject(tests: readonly string[]) {
  const { default: angular } = await import("@analogjs/vite-plugin-angular");
  const { zoneAwareFunctions } = await import("./tools/zoneAwareFunctions.mjs");
  return {
    resolve: { alias },
    cacheDir: `${cacheFolder}/vitest-angular`,
    // The search for packages overlooks those that only name what is injected. Found later, they reload tests.
    optimizeDeps: { include: [...findAngularPackages(), "fast-check"] },
    plugins: [
      angular({ tsconfig: writeAngularTsconfig(tests), jit: false }),
      compileBeforePages(),
      zoneAwareFunctions(),
      testServer(),
      icons(),
    ],
    test: {
      name: "angular",
      include: testsIn(angularFolders),
      setupFiles: angularSetupFiles,
      ...patience,
      browser: browser(),
    },
  };
}

const plainProjects = [
  {
    resolve: { alias },
    cacheDir: `${cacheFolder}/vitest-stateless`,
    test: {
      name: "stateless",
      include: testsIn(statelessFolders),
      isolate: false,
      ...lightLoad,
      ...patience,
      restoreMocks: true,
      unstubGlobals: true,
      browser: browser(),
    },
  },
  {
    resolve: { alias },
    cacheDir: `${cacheFolder}/vitest-code`,
    // Found late, by a cache from before the first test that names it, it would reload that.
    optimizeDeps: { include: ["fast-check"] },
    plugins: [testServer()],
    test: {
      name: "code",
      include: testsIn(["src"]),
      exclude: ["**/node_modules/**", ...testsIn([...angularFolders, ...statelessFolders])],
      ...patience,
      browser: browser(),
    },
  },
  {
    resolve: { alias },
    cacheDir: `${cacheFolder}/vitest-bench`,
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
      include: testsIn(["server"]),
      environment: "node",
      ...lightLoad,
      ...patience,
    },
  },
];

export default defineConfig({
  test: {
    // What the tested code logs matters only where a test fails.
    silent: "passed-only",
    // Vitest looks for this one here, and not in the projects.
    browser: { connectTimeout: 600_000 },
    projects: angularTests ? [createAngularProject(angularTests)] : plainProjects,
  },
});
