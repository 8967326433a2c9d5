import { afterEach, expect, it, vi } from "vitest";
import { startOlderFramework } from "../testing/olderFramework";
import "../../services/ResizeService";
import "./backendValidation";
import "./ScrollIntoView";

afterEach(() => document.querySelector("form")?.remove());

it("a server's error stays on its field through validations, until a key is pressed there", () => {
  const { scope, element } = startOlderFramework().compile(
    '<form name="form"><input name="zip" ng-model="zip" backend-validation></form>',
  );
  const field: angular.INgModelController = (scope["form"] as angular.IFormController)["zip"];
  field.$setDirty();
  field.$setValidity("backend", false);
  field.$validate();
  expect(field.$valid).toBe(false);
  element.find("input").trigger("keydown");
  expect(field.$valid).toBe(true);
});

it("the focused field, and no other, is scrolled into view when the keyboard resizes the window", async () => {
  const { element } = startOlderFramework().compile(
    `<form>${'<input scroll-into-view scroll-on-focus="true">'.repeat(2)}</form>`,
  );
  const fields = element.find("input").toArray();
  const scrolls = fields.map((field) => vi.spyOn(field, "scrollIntoView"));
  for (const field of fields) field.focus();
  window.dispatchEvent(new Event("resize"));
  await expect.poll(() => scrolls.map(({ mock }) => mock.calls.length)).toEqual([0, 1]);
});
