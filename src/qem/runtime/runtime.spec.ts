/*
 * Checks how a runtime is chosen from the id that was set, the globals of a container and the
 * registered runtimes. The registry and the configuration are shared, so both are emptied after
 * each test.
 */
import { afterEach, expect, it } from "vitest";
import { config } from "@/nuvel/core/config";
import type { ContainerRuntime } from "../core/container-runtime";
import { Runtime } from "../core/runtime";

const runtime = (id: string) => ({ getId: () => id }) as ContainerRuntime;

afterEach(() => {
  config.setValue("qem.runtime.id", null);
  for (const id of Object.keys(Runtime.RUNTIMES)) delete Runtime.RUNTIMES[id];
});

it("finds the selected runtime, else the browser's", () => {
  expect(() => Runtime.get()).toThrow("Runtime for the given ID cannot be found: browser");
  Object.assign(Runtime.RUNTIMES, { browser: runtime("browser") });
  expect(Runtime.has()).toBe(false);
  Runtime.set("osx");
  expect(Runtime.has()).toBe(true);
  // An id can be selected before its runtime is registered; until then the browser's answers.
  expect(Runtime.get().getId()).toBe("browser");
  Object.assign(Runtime.RUNTIMES, { osx: runtime("osx") });
  expect(Runtime.get().getId()).toBe("osx");
  expect(Runtime.get("phone").getId()).toBe("browser");
});

it("recognises the container, phones before desktops", () => {
  // Both containers seem present at once, so the result shows which one wins.
  const bridges = { _osx: {}, garrow: { phone: {} } };
  Object.assign(globalThis, bridges);
  Object.assign(Runtime.RUNTIMES, { phone: runtime("phone"), osx: runtime("osx") });
  expect(Runtime.get().getId()).toBe("phone");
  // Globals outlive the test and would steer later lookups.
  for (const name of Object.keys(bridges)) delete (globalThis as Record<string, unknown>)[name];
});
