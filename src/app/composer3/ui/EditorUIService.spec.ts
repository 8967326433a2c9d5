import { TestBed } from "@angular/core/testing";
import { describe, expect, it, onTestFinished } from "vitest";
import { Point } from "@/zirca/math/Point";
import { EditorUIService } from "./EditorUIService";

function createService(bodyWidth = 900): EditorUIService {
  document.body.style.width = `${bodyWidth}px`;
  onTestFinished(() => {
    document.body.style.width = "";
    TestBed.resetTestingModule();
  });
  return TestBed.inject(EditorUIService);
}

function drag(ui: EditorUIService, positions: readonly number[], isTouch = false): number {
  for (const x of positions) {
    ui.resizeDesktopControls({ isTouch: () => isTouch, getPosition: () => new Point(x, 0) });
  }
  return ui.sidebarWidth$.value;
}

describe("the editor's sidebar in a window of 900 px", () => {
  it.each([
    [[250], 250],
    [[250, 180], 250],
    [[250, 300], 250],
    [[105], 58],
    [[250, 100, 150], 250],
  ])("dragged over %j is %i px wide", (positions, width) => {
    expect(drag(createService(), positions)).toBe(width);
  });

  it("is not resized by touch, and not collapsed where the editor forbids it", () => {
    const ui = createService();
    expect(drag(ui, [250], true)).toBe(300);
    ui.preventCollapsedSidebar = true;
    ui.toggleDesktopControlsWidth();
    expect(drag(ui, [50])).toBe(300);
  });

  it("shrinks with the window, and doesn't grow with it", () => {
    const ui = createService(750);
    ui.handleWindowResize();
    document.body.style.width = "1200px";
    ui.handleWindowResize();
    expect(ui.sidebarWidth$.value).toBe(250);
  });
});

it("a panel that blocks others gives way to force only", () => {
  const ui = createService();
  ui.openUiPanel("layoutSwitcher");
  ui.openUiPanel("stickersMenu");
  expect(ui.activePanelDescriptor?.identifier).toBe("layoutSwitcher");
  ui.openUiPanel("stickersMenu", true);
  expect(ui.activePanelDescriptor?.identifier).toBe("stickersMenu");
});
