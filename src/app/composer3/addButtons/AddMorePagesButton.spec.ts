import { Component, viewChild } from "@angular/core";
import { expect, it, vi } from "vitest";
import { renderWidgets } from "../../shared/testing/widgets";
import { useShop } from "../../testing/application";
import { createItem, idleNeighbours } from "../testing/items";
import { AddMorePagesButton } from "./AddMorePagesButton";

useShop();

@Component({
  imports: [AddMorePagesButton],
  template: `<add-more-pages-button optionName="itemCount" [cartItem]="item" (onPagesAdded)="added($event)" />`,
})
class Screen {
  readonly button = viewChild.required(AddMorePagesButton);
  /** 4, 8 or 12 cards. */
  readonly item = createItem(1002);
  readonly added = vi.fn();
}

it("takes one step for two quick taps, and never one down", async () => {
  const { item, button, added } = renderWidgets(Screen, { providers: idleNeighbours }).screen;
  const project = await item.getProject();
  await Promise.all([button().addMorePages(), button().addMorePages()]);
  expect([project.getComposition().getNumPages(), added.mock.calls]).toEqual([8, [[4]]]);

  const composition = project.getComposition();
  while (composition.getNumPages() < 13)
    composition.addPageGroup(composition.getPageGroup(0).cloneEmpty());
  await button().addMorePages();
  expect([project.getComposition().getNumPages(), added.mock.calls.length]).toEqual([13, 1]);
});

it("is no use to a design that begins with the most pages", async () => {
  const { item, button } = renderWidgets(Screen, { providers: idleNeighbours }).screen;
  await item.getProject();
  expect(button().maxPagesCountReached()).toBe(false);

  const full = createItem(1002);
  await full.setOptionValue("itemCount", "12");
  button().cartItem = full;
  await expect.poll(() => button().maxPagesCountReached()).toBe(true);

  // The design may follow the option much later.
  const project = await full.getProject();
  project.convert(
    project.getProductDefinition(),
    project.getSettings().setOptions({ itemCount: "8" }),
  );
  await expect.poll(() => button().maxPagesCountReached()).toBe(false);
});
