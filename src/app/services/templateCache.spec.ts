import { expect, it } from "vitest";
import { startOlderFramework } from "../shared/testing/olderFramework";
import { component } from "../utils/bridge/marks";
import { addTemplates } from "./templateCache";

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

it("shows a component that arrives with its template after start-up", () => {
  const { compile } = startOlderFramework();
  addTemplates({ "./late/LateGreeting.ng.html": "<p>{{ lateGreeting.text }}</p>" });
  class LateGreeting {
    readonly text = "Bonjour";
  }
  component({ templateUrl: "LateGreeting.ng.html" })(LateGreeting);
  expect(compile("<late-greeting></late-greeting>").element.text()).toBe("Bonjour");
});

it("refuses a second template of one name", () => {
  addTemplates({ "./cart/Total.ng.html": "of the cart" });
  expect(() => addTemplates({ "./order/Total.ng.html": "of the order" })).toThrow("Total.ng.html");
});
