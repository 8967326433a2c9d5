import { expect, it } from "vitest";
import { startOlderFramework } from "../../shared/testing/olderFramework";
import "./templateVariants";

it.each([
  ["Cart.ng.html", { platform: "osx", device: "desktop" }, "for macOS"],
  ["Cart.ng.html", { platform: "windows", device: "desktop" }, "for desktops"],
  ["Cart.ng.html", { platform: "android", device: "phone" }, "for all"],
  ["bar.html", { platform: "osx", device: "desktop" }, "bar for macOS"],
  ["missing.html", { platform: "osx", device: "desktop" }, undefined],
])("%s on %o is the one %s", (key, vrxApp, template) => {
  const { injector } = startOlderFramework({ vrxApp });
  const cache = injector.get<angular.ITemplateCacheService>("$templateCache");
  cache.put("Cart.ng.html", "for all");
  cache.put("Cart.desktop.ng.html", "for desktops");
  cache.put("Cart.osx.ng.html", "for macOS");
  cache.put("bar.osx.html", "bar for macOS");
  expect(cache.get(key)).toBe(template);
});
