import { Component, ViewChild } from "@angular/core";
import { TestBed } from "@angular/core/testing";
import { provideNoopAnimations } from "@angular/platform-browser/animations";
import { describe, expect, it } from "vitest";
import { userEvent } from "vitest/browser";
import { find, findAll } from "@/vrx-ui/testing/driver";
import { CssUtilsService } from "../../services/platform/CssUtilsService";
import { renderWidgets } from "../../shared/testing/widgets";
import { PanelService } from "../core/PanelService";
import { FakeLayout, type Layout } from "../testing/FakeLayout";
import { Composer3EditorUI } from "./Composer3EditorUI";
import { EditorUIService } from "./EditorUIService";
import type { PanelComponentIdentifier } from "./panelComponents";

@Component({
  imports: [Composer3EditorUI],
  template: `
    <composer3-editor-ui [mainContentAsFullscreen]="preview" style="height: 500px">
      <button class="editorUi-desktopControlsMain">Stickers</button>
      <p class="editorUi-panelSlot">Tools</p>
    </composer3-editor-ui>
  `,
})
class Screen {
  @ViewChild(Composer3EditorUI, { static: true }) frame!: Composer3EditorUI;
  preview = false;
}

function showFrame(layout: Layout) {
  const media = new FakeLayout(layout);
  const { screen, set, fixture } = renderWidgets(Screen, {
    providers: [provideNoopAnimations(), { provide: CssUtilsService, useValue: media }],
  });
  const ui = TestBed.inject(EditorUIService);
  const events: string[] = [];
  screen.frame.onPanelOpen$.subscribe(({ identifier }) => events.push(`open ${identifier}`));
  screen.frame.onMobilePanelClose$.subscribe((kept) => events.push(kept ? "confirm" : "cancel"));
  screen.frame.onDesktopPanelClose$.subscribe(() => events.push("close"));
  return {
    ui,
    events,
    set,
    fixture,
    open(identifier: PanelComponentIdentifier) {
      ui.openUiPanel(identifier);
      set({});
    },
    turnTo(next: Layout) {
      media.turnTo(next);
      set({});
    },
    expectIdle: async () => {
      await expect.poll(() => ui.activePanelDescriptor).toBeNull();
      expect([ui.panelOpen, TestBed.inject(PanelService).hasOpenPanels()]).toEqual([false, false]);
    },
  };
}

const pressEscape = () => window.dispatchEvent(new KeyboardEvent("keydown", { key: "Escape" }));
const press = (selector: string, index = 0) => find(selector, index).click();

describe("the editor's frame", () => {
  it.each([
    ["desktop", "optionsSelector", ".EditorUI-sidebar titled-sliding-panel"],
    ["portrait", "optionsSelector", "composer3-editor-ui > titled-sliding-panel"],
    ["portrait", "textEditorEditText", "sliding-panel"],
    ["portrait", "imageFilters", "confirmation-split-panel"],
    ["smallLandscape", "imageFilters", "confirmation-sliding-panel"],
  ] as const)("in the layout %s shows %s in %s alone", (layout, identifier, container) => {
    showFrame(layout).open(identifier);
    expect(find(".editorUi-panelSlot").closest(container)).not.toBeNull();
    expect(findAll("composer3-editor-ui [role=group]")).toHaveLength(1);
  });

  it("keeps the second half of a double tap on a panel's bar from the order button", async () => {
    const { open, set, expectIdle } = showFrame("smallLandscape");
    const isOutOfReach = () => {
      set({});
      return find(".EditorUI-navigation").inert;
    };
    open("textEditorEditText");
    press("modal-confirm-bar button", 1);
    expect(isOutOfReach()).toBe(true);
    await expectIdle();
    expect(isOutOfReach()).toBe(false);
  });

  it.each([
    ["its accept button", "imageFilters", () => press("modal-confirm-bar button", 1), "confirm"],
    ["its cancel button", "imageFilters", () => press("modal-confirm-bar button"), "cancel"],
    ["Escape", "textEditorEditText", pressEscape, "confirm"],
    ["its title bar", "stickersMenu", () => press("button.closesAtEnd"), "cancel"],
    ["its back button", "optionsSelector", () => press("button.from-left"), "confirm"],
  ] as const)("reports once that %s closed %s", async (_, identifier, close, outcome) => {
    const { open, events, expectIdle } = showFrame("portrait");
    open(identifier);
    close();
    await expectIdle();
    expect(events).toEqual([`open ${identifier}`, outcome]);
  });

  it.each([
    ["portrait", "smallLandscape"],
    ["smallLandscape", "portrait"],
  ] as const)(
    "keeps what was done in a panel when turned from %s to %s, and opens it again",
    async (from, to) => {
      const { open, turnTo, events, expectIdle } = showFrame(from);
      open("layoutSwitcher");
      turnTo(to);
      await expectIdle();
      open("layoutSwitcher");
      expect(events).toEqual(["open layoutSwitcher", "confirm", "open layoutSwitcher"]);
      expect(find(".editorUi-panelSlot").offsetWidth).toBeGreaterThan(0);
    },
  );

  it("keeps a desktop's panel for as long as the screen stays", () => {
    const { open, events, fixture } = showFrame("desktop");
    open("layoutSwitcher");
    expect(nuvel.ui.layers.end("back")).toBe(false);
    nuvel.ui.layers.leave("leave");
    expect(events).toEqual(["open layoutSwitcher"]);
    fixture.destroy();
    expect(nuvel.ui.layers.getLayers()).toEqual([]);
  });

  it("changes the panel of an open container without events", () => {
    const { open, events } = showFrame("desktop");
    open("pageBackgroundSelector");
    open("stickersMenu");
    expect(events).toEqual(["open pageBackgroundSelector"]);
    expect(find(".EditorUI-sidebar h2").textContent).toBe("Autocollants");
  });

  it("lends the focus to a panel while what has opened it is out of reach", async () => {
    const { open } = showFrame("desktop");
    const opener = find(".editorUi-desktopControlsMain");
    opener.focus();
    open("stickersMenu");
    await expect.poll(() => document.activeElement?.role).toBe("group");
    pressEscape();
    await expect.poll(() => document.activeElement).toBe(opener);
  });

  it("leaves the focus on the heading when what has opened the panel is gone", async () => {
    const { open } = showFrame("desktop");
    const heading = find(".EditorUI-mainContent").appendChild(document.createElement("h1"));
    heading.textContent = "Mug";
    const opener = find(".editorUi-desktopControlsMain");
    opener.focus();
    open("stickersMenu");
    await expect.poll(() => document.activeElement?.role).toBe("group");
    opener.remove();
    pressEscape();
    await expect.poll(() => document.activeElement).toBe(heading);
  });

  it("leaves a field at Escape, and the panel at the next", async () => {
    const { open, events, expectIdle } = showFrame("portrait");
    open("textEditorEditText");
    find(".editorUi-panelSlot").appendChild(document.createElement("input")).focus();
    await userEvent.keyboard("{Escape}");
    expect([document.activeElement?.role, events.length]).toEqual(["group", 1]);
    await userEvent.keyboard("{Escape}");
    await expectIdle();
  });

  it("forgets a panel that goes with the sidebar or with the frame", async () => {
    const { open, set, fixture, expectIdle } = showFrame("desktop");
    open("layoutSwitcher");
    set({ preview: true });
    await expectIdle();
    set({ preview: false });
    open("layoutSwitcher");
    fixture.destroy();
    await expectIdle();
  });

  it("forgets a panel that no container shows as soon as it is closed", () => {
    const { open, ui } = showFrame("portrait");
    open("pictureEditorsDesktop");
    expect(findAll("composer3-editor-ui [role=group]")).toEqual([]);
    ui.closePanel();
    expect(ui.activePanelDescriptor).toBeNull();
  });

  it("expands a collapsed sidebar only for as long as a panel is open", async () => {
    const { open, ui, expectIdle } = showFrame("desktop");
    ui.toggleDesktopControlsWidth();
    open("stickersMenu");
    expect(ui.isCollapsed).toBe(false);
    pressEscape();
    await expectIdle();
    expect(ui.sidebarWidth$.value).toBe(58);
  });
});
