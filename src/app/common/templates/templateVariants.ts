import { GlobalModule } from "../../GlobalModule";
import type { VistrelXApp } from "../../vrx/VistrelXApp";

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
        .map((variant) => find<T>(variant))
        .find((template) => template !== undefined);
    return cache;
  },
]);
