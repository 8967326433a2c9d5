import { expect, it } from "vitest";
import { addAriaProperties } from "./ariaProperties";

it("lets the older framework drop a repeated element that has a condition of its own", () => {
  const services = angular.injector(["ng"]);
  const root = Object.assign(services.get("$rootScope"), { numbers: [1, 2] });
  const list = services.get("$compile")(
    `<ul><li ng-repeat="n in numbers" ng-if="n">{{n}}</li></ul>`,
  )(root);
  root.$digest();
  root.numbers = [2];
  root.$digest();
  expect(list.text()).toBe("2");
});

it("writes what screen readers say where the browser has no properties for it", () => {
  const slider = document.createElement("div");
  addAriaProperties(slider);
  Object.assign(slider, { role: "slider", ariaLabel: "Taille", ariaValueNow: "3" });
  expect(slider.outerHTML).toBe('<div role="slider" aria-label="Taille" aria-valuenow="3"></div>');
  slider.ariaLabel = null;
  expect([slider.ariaLabel, slider.ariaValueNow]).toEqual([null, "3"]);
});
