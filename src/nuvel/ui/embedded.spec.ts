/*
 * Checks the markup that the plug-in components build: parameters, fallback text, ids and event
 * scripts.
 */
import { expect, it } from "vitest";
import { ActiveX, Applet, Flash } from "./embedded";

it("plug-in content carries its parameters and a text for browsers without the plug-in", () => {
  // The 0 must survive and the null must vanish, as only null counts as no value; the quoted name
  // shows that markup characters get escaped.
  const flash = Flash.create("a.swf", { quality: 0, skipped: null, 'a"b': "<x>" }).getElement();
  const parameters = [...flash.querySelectorAll("param")].map(({ name, value }) => [name, value]);
  expect(parameters).toEqual([
    ["movie", "a.swf"],
    ["quality", "0"],
    ['a"b', "<x>"],
  ]);
  expect(flash.outerHTML).toContain('name="a&quot;b"');
  expect(flash.querySelector(".noFlash")?.textContent).toContain("nuvel.ui.noFlash");

  const applet = Applet.create("/java/", "app.jar", "app.Main", {}, "applet").getElement();
  expect(applet.id).toBe("applet");
  expect(applet.querySelector<HTMLParamElement>('param[name="code"]')?.value).toBe(
    "app.Main.class",
  );
});

it("a control gets an id and a script for each of its events", () => {
  const control = ActiveX.create("123", "a.cab", "b.cab");
  // The two unused parameters matter: the script's argument list is built from `handler.length`,
  // here 2, which gives `p0,p1`.
  control.attachEvent("Done", (_first: never, _second: never) => {});
  const script = document.head.querySelector(`script[for="${control.getId()}"]`);
  expect(control.getId()).toMatch(/^nuvel-ui-ActiveX-/);
  expect(script?.getAttribute("event")).toBe("Done(p0,p1)");
  expect(script?.textContent).toMatch(/^\w+\(p0,p1\);$/);
  // `attachEvent` leaves its script in the shared document head.
  script?.remove();
});
