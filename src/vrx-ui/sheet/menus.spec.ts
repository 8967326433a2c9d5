/*
 * Runs the same checks against a connected menu and a menu in a bottom sheet, since both should
 * behave alike towards the user. The screen writes selections and the end of closing into one log,
 * so a single comparison covers both content and order.
 */
import { Component } from "@angular/core";
import { describe, expect, it } from "vitest";
import { userEvent } from "vitest/browser";
import { click, find, findAll, render } from "../testing/driver";
import { UiModule } from "../UiModule";

@Component({
  imports: [UiModule],
  template: `
    <button id="menu" [uiOverlayTriggerFor]="menu">Menu</button>
    <button id="sheet" (uiTap)="isOpen = true">Sheet</button>
    <ui-connected-sheet-menu #menu (afterClose)="log.push('gone')">
      <button uiSheetMenuItem disabled (itemSelected)="log.push('paste')">Coller</button>
      <button uiSheetMenuItem (itemSelected)="log.push('copy, open: ' + menu.open)">Copier</button>
    </ui-connected-sheet-menu>
    <ui-bottom-sheet [(open)]="isOpen" (afterClose)="log.push('gone')">
      <ui-sheet-menu>
        <button uiSheetMenuItem disabled (itemSelected)="log.push('paste')">Coller</button>
        <button uiSheetMenuItem (itemSelected)="log.push('copy, open: ' + isOpen)">Copier</button>
      </ui-sheet-menu>
    </ui-bottom-sheet>
  `,
})
class Screen {
  /**
   * Entries add whether the menu was still open at that moment, which is how the order of closing
   * and reporting becomes visible.
   */
  readonly log: string[] = [];
  isOpen = false;
}

describe.each(["#menu", "#sheet"])("the menu of %s", (opener) => {
  it("closes before it reports an entry, and ignores a disabled one", async () => {
    const { log } = render(Screen).screen;
    await click(find(opener));
    // The disabled entry must neither log anything nor close the menu; otherwise the next line
    // would find no second entry.
    await click(find("[role=menuitem]", 0));
    await click(find("[role=menuitem]", 1));
    // Polled because "gone" is logged only after the closing animation.
    await expect.poll(() => log).toEqual(["copy, open: false", "gone"]);
    expect(findAll("[role=menu]")).toEqual([]);
  });

  // Enter on the opener opens the menu first. The arrow then has to skip the disabled entry to
  // reach "Copier". In the second row, two Tabs must not leave the menu, and Escape closes it
  // without a selection.
  it.each([
    ["{ArrowDown}{Enter}", ["copy, open: false", "gone"]],
    ["{Tab}{Tab}{Escape}", ["gone"]],
  ])("answers %s and gives the focus back", async (keys, expected) => {
    const { log } = render(Screen).screen;
    find(opener).focus();
    await userEvent.keyboard(`{Enter}${keys}`);
    await expect.poll(() => log).toEqual(expected);
    expect(document.activeElement).toBe(find(opener));
  });
});
