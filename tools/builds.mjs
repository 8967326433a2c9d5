import { readdirSync } from "node:fs";
import { posix } from "node:path";
import angular from "@analogjs/vite-plugin-angular";
import { build, defaultClientConditions } from "vite";
import { buildFolder, cacheFolder, root } from "./folders.mjs";
import { icons } from "./icons.mjs";
import { zoneAwareFunctions } from "./zoneAwareFunctions.mjs";

const resolve = {
  alias: { "@": `${root}src` },
  // Packages that know it bring smaller scripts.
  conditions: ["es2015", ...defaultClientConditions],
};

/** Without the bundler's report on slow plugins, which says nothing about the application. */
const checks = { bundlerTimings: false };

/**
 * Class names are read at run time, so no bundle may rename one of two classes that share a name. Nobody reads those of
 * functions, which are many.
 */
const keepNames = true;
const ofClasses = { class: true, function: false };

/** The oldest browsers that the application runs in, as the README names them. */
const target = ["chrome111", "edge111", "firefox115", "safari16.4", "ios16.4"];

const minify = {
  compress: { keepNames: ofClasses, target },
  mangle: { keepNames: ofClasses },
  codegen: true,
};

/**
 * Has Chromium compile all functions of the first screen's scripts in the background, while they come. One by one at
 * their first call, this takes the page a quarter of the time until that screen shows.
 */
const compileAhead = "//# allFunctionsCalledOnLoad";
const firstScripts = ["start-places", "vendors", "older", "app", "index", "screens"];
const postBanner = ({ name }) => (firstScripts.includes(name) ? compileAhead : "");

/** The comment helps only as the first line, where Vite puts one of its own. */
const compileAheadFirst = {
  name: "compile-ahead-first",
  generateBundle: {
    order: "post",
    handler(_, bundle) {
      for (const chunk of Object.values(bundle)) {
        const [first, second, ...rest] = chunk.code?.split("\n") ?? [];
        // Both lines change places, so the others stay where the source map has them.
        if (second === compileAhead) chunk.code = [second, first, ...rest].join("\n");
      }
    },
  },
};

/** Packages that the vendors' script holds for all others, as modules of what it publishes. */
const sharedPackages = {
  jquery: "export default jQuery;",
  "ua-parser-js": "export const { UAParser } = window;",
};

const packagesOfVendors = {
  name: "packages-of-vendors",
  enforce: "pre",
  resolveId: (id) => (id in sharedPackages ? `\0${id}` : null),
  load: (id) => sharedPackages[id.slice(1)] ?? null,
};

/** The scripts that stand beside the application's own, by their path under "scripts/". */
export function classicScripts() {
  const languages = readdirSync(`${root}src/locales`);
  return Object.entries({
    "start-places": "src/app/startup/startPlaces.ts",
    vendors: "src/app/vendors/vendors.ts",
    older: "src/qem/script.ts",
    containers: "src/containers/index.ts",
    // Each container's bridge.
    "qem-native-phone": "src/qem-native/phone/index.ts",
    "qem-native-osx": "src/qem-native/osx/index.ts",
    "qem-native-windows": "src/qem-native/windows/index.ts",
    ...Object.fromEntries(
      languages.map((language) => [
        `locales/${language}/messages`,
        `src/locales/${language}/script.ts`,
      ]),
    ),
  });
}

/**
 * The older libraries and the scripts that extend them share no module: a second copy would break `instanceof` and
 * every singleton. An extension uses the globals `nuvel` and `qem`, and imports only types.
 */
function keepApart(entry) {
  return {
    name: "keep-apart",
    moduleParsed({ id, importers }) {
      const path = id.replace(`${root}src/`, "");
      // Constants, which the server shares too.
      if (/^qem\/(records\/|core\/paths\.ts)/.test(path)) return;
      if (!/^(nuvel|qem)\//.test(path)) return;
      this.error(`${entry} must not bundle ${path}, which ${importers[0]} imports`);
    },
  };
}

/** Those of the containers are asked for by name. */
const isOfContainer = (name) => /^(containers|qem-native-.*)$/.test(name);

/**
 * How Vite builds one of them: as a module where parts of it come later, else closed. With a hash in its name, a browser
 * that has kept an older build's can't mix the two.
 */
export function scriptConfig(
  name,
  entry,
  { outDir = buildFolder, isHashed = !isOfContainer(name), ...options } = {},
) {
  const isVendors = name === "vendors";
  const isModule = name === "older" || name.startsWith("locales/");
  return {
    configFile: false,
    root,
    // Files that a script fetches lie beside it, also under the path of another page.
    base: "./",
    publicDir: false,
    logLevel: "warn",
    resolve,
    // The application's screens wait for promises of these scripts too.
    plugins: [
      !isVendors && packagesOfVendors,
      name !== "older" && keepApart(entry),
      zoneAwareFunctions(),
    ],
    define: { "process.env.NODE_ENV": JSON.stringify("production") },
    build: {
      outDir,
      emptyOutDir: false,
      sourcemap: true,
      chunkSizeWarningLimit: 1000,
      target,
      modulePreload: false,
      ...options,
      rolldownOptions: {
        checks,
        input: { [name]: root + entry },
        output: {
          format: isModule ? "es" : "iife",
          entryFileNames: `scripts/[name]${isHashed ? "-[hash]" : ""}.js`,
          chunkFileNames: `scripts/${name}-[name]-[hash].js`,
          postBanner,
          // Nobody reads the names inside these packages, and every customer would wait for them.
          keepNames: !isVendors,
          minify: options.minify ?? (isVendors || minify),
        },
      },
    },
  };
}

/**
 * What differs between the places that a page is built for: RETAILER_HOST names the retailer's web host,
 * whose content the page trusts, and CONTAINER_SCRIPT the bridge script that a container lays beside it.
 */
const pageSettings = {
  name: "page-settings",
  transformIndexHtml(html) {
    const { RETAILER_HOST = "", CONTAINER_SCRIPT } = process.env;
    const bridge = CONTAINER_SCRIPT ? `<script src="./${CONTAINER_SCRIPT}"></script>` : "";
    return html
      .replace("RETAILER-HOST ", RETAILER_HOST && `${RETAILER_HOST} `)
      .replace("<!-- container bridge -->", bridge);
  },
};

/** Tells the page the names of the built classic scripts. */
const hashesInPage = (scripts) => ({
  name: "hashes-in-page",
  transformIndexHtml: async (html) =>
    (await scripts).reduce(
      (page, { name, files: [entry] }) => page.replaceAll(`./scripts/${name}.js`, `./${entry}`),
      html,
    ),
});

/** The names of a script and of all that it waits for, but for what has come already. */
function collectFiles(bundle, name, present = new Set()) {
  const files = new Set([name]);
  // A set also goes through what is added meanwhile.
  for (const file of files) {
    const { imports = [], viteMetadata } = bundle[file] ?? {};
    for (const needed of [...imports, ...(viteMetadata?.importedCss ?? [])]) files.add(needed);
  }
  return [...files].filter((file) => file in bundle && !present.has(file));
}

const findScreens = (bundle) => Object.values(bundle).find(({ name }) => name === "screens");

/**
 * The first script asks for that of the screens only once it runs. The page has it come earlier, but behind those that
 * run before it, as their messages come: sharing the connection from the beginning, the largest script would hold
 * them up, and start-up with them. The text's font comes last, while that script runs.
 */
const screensAhead = {
  name: "screens-ahead",
  transformIndexHtml(html, { bundle = {}, chunk }) {
    const screens = findScreens(bundle);
    if (!screens) return html;
    const present = new Set(collectFiles(bundle, chunk.fileName));
    const files = collectFiles(bundle, screens.fileName, present);
    const urls = files.filter((file) => file.endsWith(".js")).map((file) => `./${file}`);
    const script = `<script>
      {
        const links = ${JSON.stringify(urls)}.map((href) => {
          const link = { rel: "modulepreload", crossOrigin: "", href };
          return Object.assign(document.createElement("link"), link);
        });
        links[0].onload = () => {
          const { fontFamily } = getComputedStyle(document.body);
          // Without it, the text shows in another font.
          document.fonts.load("1em " + fontFamily).catch(() => {});
        };
        document.head.append(...links);
      }
    </script>`;
    return html.replace("<!-- screens ahead -->", script);
  },
};

/** Lists the files of every other screen, so that the first one can have them fetched ahead. */
const otherScreens = (scripts) => ({
  name: "other-screens",
  // Behind the plugin that turns scripts of mere styles into style sheets.
  enforce: "post",
  async generateBundle(_, bundle) {
    const first = findScreens(bundle) ?? Object.values(bundle).find(({ isEntry }) => isEntry);
    const folder = posix.dirname(first.fileName);
    const present = new Set(collectFiles(bundle, first.fileName));
    // Most of them need the later parts of the older libraries.
    const parts = (await scripts).flatMap(({ files: [, ...later] }) =>
      later.filter((file) => /\.(js|css)$/.test(file)),
    );
    const screens = [];
    const waiting = [...first.dynamicImports];
    // A list also goes through what is added meanwhile: dialogs and others that open from a screen.
    for (const screen of waiting) {
      // By far the largest, for a button that few press.
      if (/\/preview3D\//.test(bundle[screen]?.facadeModuleId)) continue;
      const files = collectFiles(bundle, screen, present);
      for (const file of files) {
        present.add(file);
        waiting.push(...(bundle[file].dynamicImports ?? []));
      }
      screens.push(...files);
    }
    this.emitFile({
      type: "asset",
      fileName: posix.join(folder, "screens.json"),
      source: JSON.stringify([...parts, ...screens].map((file) => posix.relative(folder, file))),
    });
  },
});

/**
 * Start-up decides whether Angular runs in production mode, so that a fault can be examined in the very build
 * that shows it. Angular's plugin would decide now, by making a constant of the switch.
 */
const modeChosenAtStart = {
  name: "mode-chosen-at-start",
  config: {
    order: "post",
    handler({ define }) {
      delete define?.ngDevMode;
    },
  },
  // Angular's own line that creates the switch is dropped by its optimiser.
  intro: "globalThis.ngDevMode ??= {};",
};

/**
 * Hardly anybody asks for that mode, and everybody would wait for what Angular says in it: a fifth of the first screen's
 * script. So the scripts that know of it come without, and copies of them with it, to which start-up redirects the
 * page's imports (`startup/developmentMode.ts`).
 */
const developmentApart = {
  name: "development-apart",
  generateBundle: {
    order: "post",
    async handler(_, bundle) {
      const imports = {};
      const scripts = Object.values(bundle).filter(
        // The line that creates the switch is in all of them.
        ({ code }) => code && /(?<!\.)\bngDevMode\b/.test(code),
      );
      for (const script of scripts) {
        const { fileName, code } = script;
        const copy = fileName.replace(/\.js$/, ".development.js");
        imports[`./${fileName}`] = `./${copy}`;
        const map = bundle[`${fileName}.map`];
        this.emitFile({ type: "asset", fileName: `${copy}.map`, source: map.source });
        this.emitFile({ type: "asset", fileName: copy, source: nameMap(code, copy) });
        const production = await withoutDevelopment(script, map.source);
        script.code = nameMap(production.code, fileName);
        map.source = JSON.stringify(production.map);
      }
      const source = JSON.stringify({ imports });
      this.emitFile({ type: "asset", fileName: "scripts/development.json", source });
    },
  },
};

/** A script's last line says where its source map is. */
const nameMap = (code, fileName) =>
  code.replace(/(?<=\n\/\/# sourceMappingURL=).*/, `${posix.basename(fileName)}.map`);

/** A finished script once more, as it is when development mode is off for good. */
async function withoutDevelopment({ name, fileName, code }, map) {
  const script = {
    name: "script",
    enforce: "pre",
    resolveId: (id, importer) => (importer ? { id, external: true } : id),
    load: () => ({ code, map }),
  };
  const [{ output }] = await build({
    configFile: false,
    logLevel: "warn",
    plugins: [script],
    define: { ngDevMode: "false" },
    build: {
      write: false,
      sourcemap: true,
      target,
      // As a library, what it imports and the files beside it stay as they are.
      lib: { entry: fileName, formats: ["es"] },
      rolldownOptions: { output: { postBanner: postBanner({ name }), keepNames, minify } },
    },
  });
  return output[0];
}

/**
 * Only a page that compiles templates itself needs to know what a module declares. Angular's plugin keeps it for
 * the packages' modules, and with it every directive and pipe that they have.
 */
const withoutModuleScopes = {
  name: "without-module-scopes",
  enforce: "pre",
  transform: {
    filter: { id: /\.mjs$/, code: "ɵɵngDeclareNgModule" },
    handler: (code) => ({
      // The lines stay where the package's source map expects them.
      code: code.replace(
        /(ɵɵngDeclareNgModule\(\{[^}]* type: \w+)([^}]*)/g,
        (_, type, scope) => type + scope.replace(/./g, ""),
      ),
      map: null,
    }),
  },
};

/** Where the platform server offers the web edition's scripts. */
const webEditionPath = "/qem/scripts/lmx/";
export const webEditionFolder = buildFolder + webEditionPath;

/** How Vite builds the web edition: one script that another page imports to start the application in itself. */
export function webEditionConfig() {
  const config = applicationConfig();
  return {
    ...config,
    base: webEditionPath,
    publicDir: false,
    // Like the other public files, the icons come from the application's folder. The hosting page has import maps of its own.
    plugins: config.plugins.filter(({ name }) => !["icons", "development-apart"].includes(name)),
    build: {
      ...config.build,
      outDir: webEditionFolder,
      rolldownOptions: {
        ...config.build.rolldownOptions,
        input: { lumora: `${root}src/app/lumoraEntry.ts` },
        // The page needs what the script exports.
        preserveEntrySignatures: "allow-extension",
        output: {
          entryFileNames: "[name].js",
          chunkFileNames: "[name]-[hash].js",
          assetFileNames: "[name]-[hash][extname]",
          keepNames,
          minify,
        },
      },
    },
  };
}

/** How Vite builds or serves the page with the application's own scripts, and with the names of the classic ones. */
export function applicationConfig({ plugins = [], scripts = [] } = {}) {
  return {
    configFile: false,
    root: `${root}src/app`,
    base: "./",
    // What the page asks for by a path that it puts together itself.
    publicDir: "public",
    cacheDir: `${cacheFolder}/application`,
    logLevel: "warn",
    resolve,
    plugins: [
      pageSettings,
      hashesInPage(scripts),
      screensAhead,
      otherScreens(scripts),
      developmentApart,
      compileAheadFirst,
      withoutModuleScopes,
      angular({ tsconfig: `${root}tsconfig.app.json` }),
      modeChosenAtStart,
      zoneAwareFunctions(),
      icons(),
      ...plugins,
    ],
    worker: { rolldownOptions: { checks, output: { keepNames, minify } } },
    build: {
      outDir: buildFolder,
      emptyOutDir: false,
      sourcemap: true,
      target,
      // The page names two style sheets, for the screen and for print.
      assetsInlineLimit: 0,
      chunkSizeWarningLimit: 2000,
      rolldownOptions: {
        checks,
        output: {
          entryFileNames: "scripts/app-[hash].js",
          chunkFileNames: "scripts/[name]-[hash].js",
          postBanner,
          assetFileNames: ({ names }) =>
            names[0]?.endsWith(".css")
              ? "styles/[name]-[hash][extname]"
              : "assets/[name]-[hash][extname]",
          keepNames,
          minify,
        },
      },
    },
  };
}
