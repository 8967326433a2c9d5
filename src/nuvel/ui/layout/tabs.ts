import { register } from "../../core/registry";
import { Component } from "../component";
import { createTitle, ensureChild } from "./title";

/** A title in the row of its tabs and the content that shows while the tab is active. */
export class Tab extends Component {
  static {
    register(this, "nuvel.ui.Tab");
  }

  private readonly title: Component;
  private readonly content: Component;

  constructor(source?: HTMLElement | string | null) {
    super(source);
    this.title = createTitle(ensureChild(this.element, "h1"), () => this.activate());
    this.content = Component.fromElement(ensureChild(this.element, "div"));
  }

  protected override createElement(): HTMLElement {
    return document.createElement("li");
  }

  getTitle(): Component {
    return this.title;
  }

  getContent(): Component {
    return this.content;
  }

  isActive(): boolean {
    return this.hasClass("active");
  }

  activate(): this {
    if (!this.isActive()) {
      this.addClass("active").trigger("tabActivated", this);
    }
    return this;
  }

  deactivate(): this {
    if (this.isActive()) {
      this.removeClass("active").trigger("tabDeactivated", this);
    }
    return this;
  }
}

/** Contents that take turns, under a row of titles. Titles without room go into a list of their own. */
export class Tabs extends Component {
  static {
    register(this, "nuvel.ui.Tabs");
  }

  private readonly excessButton: Component;

  constructor(source?: HTMLElement | string | null) {
    super(source);
    this.excessButton = this.getOrCreateChildByClassName("excess-button", "li");
    this.excessButton.setPreventDefault(true);
    createTitle(this.excessButton.getElement(), () => this.toggleClass("show-excess"));
    this.on("tabActivated", (event, tab) => {
      event.stopPropagation();
      this.handleActivation(tab as Tab);
    });
    this.on("tabDeactivated", (event) => event.stopPropagation());
    this.onResize().add(this.updateLayout, this);
    this.onChildrenModified().add(this.updateTabs, this);
    this.updateTabs();
  }

  protected override createElement(): HTMLElement {
    return document.createElement("ul");
  }

  getTabs(): Tab[] {
    const elements = [...this.container.children];
    const excess = this.excessButton.getElement();
    return Component.fromElements(
      elements.filter((element) => element !== excess),
      Tab,
    );
  }

  /** The button for the overflow list stays. */
  override empty(): this {
    for (const tab of this.getTabs()) {
      tab.destroy();
    }
    return this;
  }

  getActiveTab(): Tab | null {
    return this.getTabs().find((tab) => tab.isActive()) ?? null;
  }

  private updateTabs(): void {
    if (!this.getActiveTab()) {
      this.getTabs()[0]?.activate();
    }
    this.updateLayout();
  }

  private handleActivation(tab: Tab): void {
    for (const other of this.getTabs()) {
      if (other !== tab) {
        other.deactivate();
      }
    }
    this.removeClass("show-excess");
    this.updateLayout();
  }

  updateLayout(): void {
    const tabs = this.getTabs();
    if (!this.isVisible() || tabs.length === 0) {
      return;
    }
    const [width, height] = [this.getWidth(), this.getHeight()];
    const titleHeight = Math.max(...tabs.map((tab) => tab.getTitle().getOuterHeight()));
    const excessWidth = this.excessButton.getOuterWidth();
    this.excessButton.bringToFront();

    let x = 0;
    let placedCount = 0;
    for (const tab of tabs) {
      const title = tab.getTitle().removeClass("excess");
      const titleWidth = title.getOuterWidth();
      const room = placedCount === tabs.length - 1 ? width : width - excessWidth;
      if (placedCount > 0 && x + titleWidth > room) {
        break;
      }
      title.setXY(x, 0);
      x += titleWidth;
      placedCount++;
    }
    const excess = tabs.slice(placedCount);
    const active = excess.find((tab) => tab.isActive());
    if (active) {
      // The children change, and the next layout finds the active tab among those with room.
      tabs[placedCount - 1].before(active);
      return;
    }
    this.excessButton.setShown(excess.length > 0);
    if (excess.length > 0) {
      this.excessButton.setXY(x, 0).setOuterHeight(titleHeight);
      placeExcess(excess, x, titleHeight);
    }
    for (const tab of tabs) {
      tab.getContent().setOuterBoundValues(0, titleHeight, width, height - titleHeight);
    }
  }
}

/** In rows below the row of titles, from the right edge leftwards. */
function placeExcess(tabs: readonly Tab[], rightEdge: number, top: number): void {
  let right = rightEdge;
  let rowTop = top;
  let rowHeight = 0;
  for (const tab of tabs) {
    const title = tab.getTitle().addClass("excess");
    const width = title.getOuterWidth();
    rowHeight = Math.max(rowHeight, title.getOuterHeight());
    if (width <= right) {
      right -= width;
    } else {
      rowTop += rowHeight;
      rowHeight = 0;
      right = rightEdge - width;
    }
    title.setXY(right, rowTop);
  }
}
