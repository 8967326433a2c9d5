import { IllegalStateError } from "@/zirca/errors";
import { GlobalModule } from "../utils/bridge/GlobalModule";
import type { VistrelXApp } from "../vrx/VistrelXApp";

/** The AngularJS templates that have been loaded, by file name. */
const templates = new Map<string, string>();

/**
 * Makes templates known by their file names, before start-up or after it. A feature passes those of its folder:
 * `addTemplates(import.meta.glob("./*.ng.html", { query: "?raw", import: "default", eager: true }))`.
 */
export function addTemplates(byPath: Readonly<Record<string, string>>): void {
  for (const [path, template] of Object.entries(byPath)) {
    const name = path.slice(path.lastIndexOf("/") + 1);
    if ((templates.get(name) ?? template) !== template) {
      throw new IllegalStateError(`There are two templates named ${name}`);
    }
    templates.set(name, template);
  }
}

/**
 * The keys under which a template may be stored, the best first: "Cart.ng.html" gives way to
 * "Cart.osx.ng.html" on that platform and to "Cart.phone.ng.html" on that device.
 */
function templateKeys(
  key: string,
  { platform, device }: Pick<VistrelXApp, "platform" | "device">,
): readonly string[] {
  const [, base, extension] = /^(.*?)\.((?:ng\.)?[^.]*)$/.exec(key) ?? [];
  if (!extension) return [key];
  return [`${base}.${platform}.${extension}`, `${base}.${device}.${extension}`, key];
}

GlobalModule.decorator("$templateCache", [
  "$delegate",
  "vrxApp",
  (cache: angular.ITemplateCacheService, vrxApp: VistrelXApp) => {
    const find = cache.get.bind(cache);
    cache.get = <T>(key: string): T | undefined =>
      templateKeys(key, vrxApp)
        .map((variant) => find<T>(variant) ?? (templates.get(variant) as T | undefined))
        .find((template) => template !== undefined);
    return cache;
  },
]);
