import { existsSync, readdirSync } from "node:fs";
import { fileURLToPath } from "node:url";
import angular from "@analogjs/vite-plugin-angular";

export const root = fileURLToPath(new URL("..", import.meta.url));
export const applicationFolder = `${root}dist/application`;

const resolve = { alias: { "@": `${root}src` } };

/** Class names are read at run time, so no bundle may rename one of two classes that share a name. */
const keepNames = true;

/** The scripts that stand beside the application's own, by their path under "scripts/": each is one closed bundle. */
export function classicScripts() {
  const languages = readdirSync(`${root}src/locales`);
  const scripts = {
    vendors: "src/app/vendors/vendors.ts",
    older: "src/qem/global.ts",
    "imaging-worker": "src/imaging/worker.ts",
    ...Object.fromEntries(
      languages.map((language) => [
        `locales/${language}/messages`,
        `src/locales/${language}/index.ts`,
      ]),
    ),
  };
  return Object.entries(scripts).filter(([, entry]) => existsSync(root + entry));
}

/** How Vite builds one classic script. */
export function scriptConfig(name, entry, { outDir = applicationFolder, ...build } = {}) {
  return {
    configFile: false,
    root,
    publicDir: false,
    logLevel: "warn",
    resolve,
    define: { "process.env.NODE_ENV": JSON.stringify("production") },
    build: {
      outDir,
      emptyOutDir: false,
      sourcemap: true,
      ...build,
      rolldownOptions: {
        input: { [name]: root + entry },
        external: name === "vendors" ? [] : ["jquery"],
        output: {
          format: "iife",
          globals: { jquery: "jQuery" },
          entryFileNames: "scripts/[name].js",
          keepNames,
        },
      },
    },
  };
}

/** How Vite builds or serves the page with the application's own scripts. */
export function applicationConfig({ plugins = [] } = {}) {
  return {
    configFile: false,
    root: `${root}src/app`,
    base: "./",
    publicDir: false,
    cacheDir: `${root}.cache/application`,
    logLevel: "warn",
    resolve,
    plugins: [angular({ tsconfig: `${root}tsconfig.app.json` }), ...plugins],
    build: {
      outDir: applicationFolder,
      emptyOutDir: true,
      sourcemap: true,
      rolldownOptions: {
        output: {
          entryFileNames: "scripts/app-[hash].js",
          chunkFileNames: "scripts/[name]-[hash].js",
          assetFileNames: ({ names }) =>
            names[0]?.endsWith(".css")
              ? "styles/[name]-[hash][extname]"
              : "assets/[name]-[hash][extname]",
          keepNames,
        },
      },
    },
  };
}
