import jQuery from "jquery";
import { expect, it, vi } from "vitest";
import { userEvent } from "vitest/browser";
import "./global";
import { message } from "./core/text/messages";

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

it("brings a page to life whose markup names its widgets", async () => {
  document.body.innerHTML = `
    <button data-nuvel-ui="nuvel.ui.Button" data-on-trigger="copyShop.ask">Copies</button>
    <section id="question" data-nuvel-ui="nuvel.ui.Dialog" data-closable="true">
      <h1>How many?</h1>
      <div><input id="copies" type="number" min="1" max="9" value="2"></div>
    </section>`;
  const ask = vi.fn(() => void (nuvel.ui.get("question") as nuvel.ui.Dialog).open());
  Object.assign(window, { copyShop: { ask } });
  const [button, dialog] = nuvel.ui.Component.fromElements(
    document.querySelectorAll("[data-nuvel-ui]"),
  );
  expect(dialog!.isVisible()).toBe(false);
  await userEvent.click(button!.element);
  expect([ask.mock.contexts, dialog!.isVisible()]).toEqual([[button], true]);

  const copies = nuvel.ui.get("copies") as nuvel.ui.Spinner;
  copies.focus();
  await userEvent.keyboard("{ArrowUp}{Escape}");
  expect([copies.getValue(), dialog!.isVisible()]).toEqual([3, false]);
  expect(document.activeElement).toBe(button!.element);
  document.body.replaceChildren();
});
