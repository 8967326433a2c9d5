/*
 * Mounts one page that holds a selector, an overlay, a split overlay and a selection panel, then
 * drives it through inputs, clicks and keys. The bound outputs all push into the same `heard`
 * array, so comparing that array checks at once which events fired, how often and in what order.
 * Sliding takes time: tests that depend on its end wait with settle() or poll, while the focus
 * tests check synchronously on purpose.
 */
import { Component } from "@angular/core";
import { TestBed } from "@angular/core/testing";
import { describe, expect, it, vi } from "vitest";
import { userEvent } from "vitest/browser";
import { click, find, findAll, settle } from "@/vrx-ui/testing/driver";
import { findAccessibilityFaults } from "@/zirca-ui/testing/accessibility";
import { ClosablePanelService } from "../../services/ClosablePanelService";
import { PanelSelector } from "../selection/PanelSelector";
import { SelectionPanel } from "../selection/SelectionPanel";
import { SelectionPanelEntry } from "../selection/SelectionPanelEntry";
import { renderWidgets } from "../testing/widgets";
import { OverlayPanel } from "./OverlayPanel";
import { SplitOverlayPanel } from "./SplitOverlayPanel";

@Component({
  imports: [OverlayPanel, PanelSelector, SelectionPanel, SplitOverlayPanel],
  template: `
    <div style="position: fixed; inset: 0">
      <panel-selector label="Papier" value="Mat" (onSelect)="heard.push('select')" />
      @if (hasOverlay) {
        <overlay-panel [isOpen]="overlay" [closablePanel]="true" (onClose)="heard.push('close')" />
      }
      <split-overlay-panel title="Recadrer" [isOpen]="split" [height]="120" (onClose)="heard.push($event)" />
      <selection-panel
        title="Papier"
        [isOpen]="selection"
        [items]="items"
        [selectedItem]="items[0]"
        (onOpen)="heard.push('open')"
        (onItemSelect)="heard.push($event.id)"
        (onClose)="heard.push('close')"
        (afterClose)="heard.push('gone')"
      />
    </div>
  `,
})
class Screen {
  /**
   * Setting this to false takes the overlay out of the template and so destroys it, which is a
   * different way out than `overlay = false`.
   */
  hasOverlay = true;
  overlay = false;
  split = false;
  selection = false;
  /**
   * Holds words from most outputs, but the bare answer of the split overlay and the id of a chosen
   * item.
   */
  readonly heard: unknown[] = [];
  items = listPapers();
}

/**
 * Each call makes new entry objects with the same ids, so a test can replace the whole list
 * without changing what it says.
 */
const listPapers = () => [
  new SelectionPanelEntry("Mat", "", "matt"),
  new SelectionPanelEntry("Brillant", "+ 2,00 €", "glossy", null, "Des couleurs vives"),
];

describe("a sliding panel", () => {
  it.each([
    ["closed by its input", { overlay: false }],
    ["destroyed while open", { hasOverlay: false }],
  ])("leaves the Escape stack, without a word, when it is %s", (_, fields) => {
    const { screen, set } = renderWidgets(Screen);
    const stack = TestBed.inject(ClosablePanelService);
    set({ overlay: true });
    expect(stack.hasOpenPanels()).toBe(true);
    set(fields);
    // The overlay stays silent when its owner closes it; the selection panel below does report
    // "close" in that case.
    expect([stack.hasOpenPanels(), screen.heard]).toEqual([false, []]);
  });

  it("turns round when it is opened again on its way out", async () => {
    const { screen, set } = renderWidgets(Screen);
    // No waiting between the three changes, so the second and third reach the panel while it is
    // still sliding.
    for (const selection of [true, false, true]) set({ selection });
    await settle();
    // No "gone" between "close" and the second "open": the interrupted way out never counts as
    // finished.
    expect(screen.heard).toEqual(["open", "close", "open"]);
    expect(find(".sheet").getBoundingClientRect().left).toBe(0);
  });

  it.each([
    [0, false],
    [1, true],
  ])("with a confirm bar answers button %d with %s", async (button, answer) => {
    const { screen, set } = renderWidgets(Screen);
    set({ split: true });
    // offsetHeight ignores transforms, so the height is right even while the sheet is still
    // moving.
    expect(find(".sheet").offsetHeight).toBe(120);
    await click(find("modal-confirm-bar button", button));
    // The sheet stays in the document until it has slid out, hence the polling.
    await expect.poll(() => findAll(".sheet")).toEqual([]);
    expect(screen.heard).toEqual([answer]);
  });
});

describe("a selection panel", () => {
  it("reports a tap on a row but not on its information mark, and closes on Escape", async () => {
    const { screen, set, fixture } = renderWidgets(Screen);
    set({ selection: true });
    // This tap comes first, so if it also chose a row, an extra id would stand before "glossy" in
    // the list below.
    await click(find("information-mark button"));
    await click(find("selection-panel-item b", 1));
    // Has to run before Escape, while the panel is still there to be examined.
    expect(await findAccessibilityFaults(fixture.nativeElement)).toEqual([]);
    await userEvent.keyboard("{Escape}");
    await expect.poll(() => screen.heard).toEqual(["open", "glossy", "close", "gone"]);
  });

  it("closes at Back, and takes nothing that lies below along", async () => {
    const { screen, set } = renderWidgets(Screen);
    const end = vi.fn(() => "ended" as const);
    const below = { end };
    // Added before the panel opens, so it lies under the panel's own layer.
    nuvel.ui.layers.add(below);
    set({ selection: true });
    nuvel.ui.layers.end("back");
    await expect.poll(() => screen.heard).toEqual(["open", "close", "gone"]);
    // The layers are global and outlive this test's page, so the fake one must be taken out by
    // hand.
    nuvel.ui.layers.remove(below);
    expect(end).not.toHaveBeenCalled();
  });

  it("keeps the focus on a row when a choice brings new prices", () => {
    const { set } = renderWidgets(Screen);
    set({ selection: true });
    const row = find("selection-panel-item > div > button", 1);
    row.focus();
    // New objects with equal ids: the focus survives only if the existing row elements are kept
    // and not rendered anew.
    set({ items: listPapers() });
    expect(document.activeElement).toBe(row);
  });

  it("takes the focus, keeps it from what it covers, and gives it back", () => {
    const { set } = renderWidgets(Screen);
    const selector = find("panel-selector button");
    selector.focus();
    set({ selection: true });
    expect(find("[role=group][aria-label=Papier]").contains(document.activeElement)).toBe(true);
    // Tries to pull the focus back to the covered button, which must fail while the panel is open.
    selector.focus();
    expect(document.activeElement).not.toBe(selector);
    set({ selection: false });
    // Checked without waiting: the focus returns as soon as the panel starts to close, not after
    // the slide.
    expect(document.activeElement).toBe(selector);
  });

  it("is asked for once by a double tap on its selector", () => {
    const { screen } = renderWidgets(Screen);
    // Both clicks run in the same task, with no time in between for a panel to open and cover the
    // button.
    find("panel-selector button").click();
    find("panel-selector button").click();
    expect(screen.heard).toEqual(["select"]);
  });
});
