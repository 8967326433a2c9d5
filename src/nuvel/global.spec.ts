import jQuery from "jquery";
import { expect, it } from "vitest";
import "./global";
import { message } from "./core/messages";

it("publishes the toolkit under its dotted names, open for additions", () => {
  expect(nuvel.string.toDashCase("aB")).toBe("a-b");
  expect(nuvel.getObjectByName("nuvel.Object")).toBe(nuvel.Object);
  Object.assign(nuvel.ui, { Extra: 1 });
  expect(nuvel.ui).toHaveProperty("Extra", 1);
  expect(window).toMatchObject({ jQuery, $: jQuery });
});

it("looks texts up in the table that was assigned last", () => {
  nuvel.localizedMessages["de"] = { title: "Titel" };
  nuvel.messages = nuvel.localizedMessages["de"];
  expect(message("title")).toBe("Titel");
  expect(nuvel.message("title")).toBe("Titel");
});
