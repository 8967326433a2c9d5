import { expect, it } from "vitest";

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
