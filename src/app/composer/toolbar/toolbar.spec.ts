import { NEVER } from "rxjs";
import { afterEach, describe, expect, it } from "vitest";
import "../../shared/toolbarMenu/ToolbarMenu";
import "../../services/ResizeService";
import "../../templates";
import { KeyInterceptorService } from "../../services/keyboard/KeyInterceptorService";
import { startOlderFramework } from "../../shared/testing/olderFramework";
import "./ButtonAction";
import "./ToolbarTabs";

let remove: () => void;
afterEach(() => remove());

function show(template: string, values: object = {}): JQuery {
  const { scope, element } = startOlderFramework({
    Router: { events: NEVER },
    KeyInterceptorService: new KeyInterceptorService(),
  }).compile(`<div>${template}</div>`, values);
  remove = () => {
    scope.$destroy();
    element.remove();
  };
  return element;
}

describe("an action's button", () => {
  it("runs its action and then its trigger, and greys out its menu with it", () => {
    const log: string[] = [];
    const action = new nuvel.ui.Action("cut").setEnabled(false);
    action.onExecute().add(() => log.push("action"));
    const bar = show(
      `<toolbar-menu><button button-action="cut" action-provider="provider" on-trigger="after"></button></toolbar-menu>`,
      { provider: { getAction: () => action }, after: () => log.push("trigger") },
    );
    const [menu, button] = [bar.find("toolbar-menu"), bar.find("[button-action]")];
    button[0].click();
    expect([menu.hasClass("disabled"), log]).toEqual([true, []]);

    action.setEnabled(true);
    button[0].click();
    expect([menu.hasClass("disabled"), log]).toEqual([false, ["action", "trigger"]]);

    action.setVisibility(false).setVisibility(null);
    expect(button.hasClass("ng-hide")).toBe(true);
  });
});

describe("the ribbon", () => {
  it("opens on its start tab, and keeps what is no tab at the end of its titles", () => {
    const bar = show(`
      <toolbar-tabs start-index="1">
        <toolbar-tab title-key="a">A</toolbar-tab>
        <toolbar-tab title-key="b">B</toolbar-tab>
        <toolbar-tab title-key="c">C</toolbar-tab>
        <toolbar-tab-empty ng-if="true"><a>Help</a></toolbar-tab-empty>
      </toolbar-tabs>`);
    const shown = () => bar.find("toolbar-tab:not(.ng-hide)").text();
    const titles = bar.find(".toolbar-tabs-list").children();
    expect([shown(), titles.last().text()]).toEqual(["B", "Help"]);
    titles[2].click();
    titles[3].click();
    expect([shown(), titles.filter(".active").index()]).toEqual(["C", 2]);
  });
});
