import { readdirSync, readFileSync } from "node:fs";
import { posix } from "node:path";
import { root } from "./folders.mjs";

/** The folders of "src/qem" that the late script holds. */
const lateFolders =
  "clustering recommendation myphotos addressbook calendar arranging loaders picedit cropper composition ui storage media arvix prints composer late";

/**
 * The folders of the layers from the ground up: each uses only those before it, also for types. The dot
 * stands for the files beside them; without it they have no place in the order and may be used by all.
 */
const ORDERS = {
  "src/zirca": "math string undo color expression font graphics worker",
  "src/duvane": "geometry font scene barcode shape text .",
  "src/nuvel": "core graphics validation ui io .",
  "src/composer":
    "composition model rendering layoutProviders content definition preview3D template project editor screen",
  "src/qem": `records core popupwindow progress notification io presentation portfolio resources cart project update runtime error user checkout shadowcart client ${lateFolders}`,
  server:
    "storage http text pictures shop session cart projects user checkout retailer onlineStorage device .",
  "src/app":
    "vendors images public styles utils vrx services shared catalogue update cart user legal help settings shop " +
    "checkout project composer composer3 simpleBook simpleMultiPage simpleProducts zoduRazer frame startup .",
};

/** Files that may name what stands above them, each with its reason. */
const EXCEPTIONS = {
  "src/qem/core/container-runtime.ts":
    "its interface lists the services that each container brings",
  "src/qem/core/late-script.ts": "it loads the late script",
  "src/qem/core/composition-model.ts": "by its types the first script uses what the late one adds",
  "src/qem/cart/items/composition-cart-item.ts": "a design in the cart knows its saved project",
};

const importedPath = /(?:\bfrom |\bimport |\bimport\()"([^"]+)"/g;

/** Where an import leads, by its path from the project's folder; nothing for a package. */
function resolve(file, path) {
  if (path.startsWith("@/")) return path.replace("@/", "src/");
  return path.startsWith(".") ? posix.join(posix.dirname(file), path) : undefined;
}

/** Imports between the folders of a layer that run against its order. Tests may use the whole layer. */
export function findImportsAgainstOrder() {
  return Object.entries(ORDERS).flatMap(([layer, names]) => {
    const order = names.split(" ");
    const files = readdirSync(root + layer, { recursive: true })
      .map((file) => `${layer}/${file.replaceAll("\\", "/")}`)
      .filter((file) => /(?<!\.spec)\.ts$/.test(file) && !file.includes("/testing/"));
    const rank = (path) => {
      const [folder] = path.slice(layer.length + 1).split("/");
      return order.indexOf(order.includes(folder) ? folder : ".");
    };

    const unplaced = new Set(
      files
        .map((file) => file.slice(layer.length + 1).split("/"))
        .filter(([folder, inner]) => inner && !order.includes(folder))
        .map(([folder]) => `${layer}/${folder} has no place in the order of its layer`),
    );
    const imports = files
      .filter((file) => rank(file) >= 0 && !(file in EXCEPTIONS))
      .flatMap((file) =>
        [...readFileSync(root + file, "utf8").matchAll(importedPath)]
          .map(([, path]) => resolve(file, path))
          .filter((path) => path?.startsWith(`${layer}/`) && rank(path) > rank(file))
          .map((path) => `${file} imports ${path} against the order of its layer`),
      );
    return [...unplaced, ...imports];
  });
}
