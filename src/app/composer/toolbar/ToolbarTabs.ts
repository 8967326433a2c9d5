import { GlobalModule } from "../../utils/bridge/GlobalModule";
import { inject } from "../../utils/bridge/marks";

interface Tab {
  readonly content: JQuery;
  readonly titleElement: JQuery;
  readonly title: string;
}

const arrowSteps: Readonly<Record<string, number>> = { ArrowLeft: -1, ArrowRight: 1 };

/** The ribbon: a strip of titles above the contents of their tabs, of which one is shown. */
@inject("$element", "$attrs")
export class ToolbarTabsController {
  private readonly tabs: Tab[] = [];
  private readonly startIndex: number;
  activeTabIndex: number;

  constructor(
    private readonly element: JQuery,
    attributes: angular.IAttributes,
  ) {
    this.startIndex = Number(attributes["startIndex"] ?? 0);
    this.activeTabIndex = this.startIndex;
  }

  get previousTabTitle(): string {
    return this.tabs[this.activeTabIndex - 1]?.title ?? "";
  }

  get nextTabTitle(): string {
    return this.tabs[this.activeTabIndex + 1]?.title ?? "";
  }

  addTab(content: JQuery, title: string, index = this.tabs.length): void {
    const titleElement = angular
      .element('<button type="button" class="toolbar-tabs-tab" aria-expanded="false"></button>')
      .text(title)
      .on("click", () => this.showTab(content))
      .on("keydown", (event) => this.stepByArrow(event));
    content.addClass("ng-hide").attr({ role: "group", "aria-label": title });
    this.tabs.splice(index, 0, { content, titleElement, title });
    this.addEmptyTab(titleElement, index);
    if (this.tabs.length === this.startIndex + 1) this.showTab(this.startIndex);
  }

  /** Something that stands among the titles and is no tab. */
  addEmptyTab(element: JQuery, index = this.tabs.length): void {
    const strip = this.element.find(".toolbar-tabs-list")[0];
    strip.insertBefore(element[0], strip.children.item(index));
  }

  showTab(contentOrIndex: JQuery | number): void {
    const index =
      typeof contentOrIndex === "number"
        ? contentOrIndex
        : this.tabs.findIndex(({ content }) => content.is(contentOrIndex));
    const shown = this.tabs[index];
    if (!shown) return;
    this.activeTabIndex = index;
    for (const tab of this.tabs) {
      tab.content.toggleClass("ng-hide", tab !== shown);
      tab.titleElement
        .toggleClass("active", tab === shown)
        .attr("aria-expanded", `${tab === shown}`);
    }
  }

  private stepByArrow(event: JQuery.KeyDownEvent): void {
    const step = arrowSteps[event.key];
    if (!step) return;
    // The editor's page would move the selected elements.
    event.stopPropagation();
    this.showTab(this.activeTabIndex + step);
    this.tabs[this.activeTabIndex].titleElement.trigger("focus");
  }
}

GlobalModule.directive("toolbarTabs", () => ({
  restrict: "EA",
  transclude: true,
  scope: true,
  controller: ToolbarTabsController,
  controllerAs: "tabs",
  template:
    '<div class="toolbar-tabs-list"></div><div class="toolbar-tabs-contents" ng-transclude></div>',
}));

GlobalModule.directive("toolbarTab", () => ({
  restrict: "EA",
  require: "^toolbarTabs",
  link(_scope, element, attributes, tabs) {
    const title = nuvel.message(attributes["titleKey"]);
    (tabs as ToolbarTabsController).addTab(element, title, element.index());
  },
}));

GlobalModule.directive("toolbarTabEmpty", () => ({
  restrict: "E",
  require: "^toolbarTabs",
  link(_scope, element, _attributes, tabs) {
    (tabs as ToolbarTabsController).addEmptyTab(element.children().first(), element.index());
  },
}));
