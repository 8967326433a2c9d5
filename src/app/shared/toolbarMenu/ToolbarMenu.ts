import type { ResizeService } from "../../services/ResizeService";
import { component, inject } from "../../utils/bridge/marks";

/** The controller of a button that runs an editor's action. */
interface ActionButton {
  isEnabled(): boolean;
}

/** Milliseconds: the click that follows a finger's touch must still meet the layer, not the page. */
const closeLayerDelay = 100;
const focusable = "a[href], button:enabled, input:enabled, select:enabled, [tabindex='0']";

/** A button that opens a drop-down, which holds whatever the menu element is given as its content. */
@component({
  templateUrl: "ToolbarMenu.ng.html",
  transclude: true,
  bindings: { type: "@", key: "@", dropDownClass: "@", text: "<", closeOnClick: "<" },
})
@inject("$element", "$scope", "ResizeService")
export class ToolbarMenu implements nuvel.ui.Layer {
  type?: string;
  dropDownClass?: string;
  closeOnClick?: boolean;

  textValue = "";
  private enabled = true;
  private visible = false;
  declare private button: JQuery;
  /** Beside the button until it first opens, then at the end of the page. */
  declare private content: JQuery;
  private closeLayer: JQuery | null = null;

  constructor(
    private readonly element: JQuery,
    private readonly scope: angular.IScope,
    resizes: Pick<ResizeService, "onResize">,
  ) {
    resizes.onResize.add(
      () => {
        this.dropdownVisible = false;
      },
      this,
      scope,
    );
  }

  /** Of a key and a text that change together, the text wins. */
  $onChanges({ key, text }: Partial<Record<string, angular.IChangesObject<string>>>): void {
    if (key?.currentValue) this.textValue = nuvel.message(key.currentValue);
    if (text?.currentValue) this.textValue = text.currentValue;
  }

  $postLink(): void {
    this.button = this.element.children().first();
    this.content = this.button.next();
    this.content.addClass([this.type ?? "", this.dropDownClass ?? ""]);
    // The buttons inside are linked first, and have reported their states by now.
    const followActions = () => this.setEnabled(this.isEnabled());
    if (this.content.find("[button-action]").length > 0) followActions();
    this.scope.$on("actionUpdate", followActions);
    this.content[0].addEventListener("keydown", (event) => this.leaveAtEdge(event));
    this.button.on("click", () => {
      if (this.enabled) this.dropdownVisible = true;
    });
    if (this.closeOnClick ?? true) {
      this.content.on("click", this.closeLayerClick);
      // The entry hides with the menu: a dialog that it opens gives the focus back to the button.
      const takeFocus = () => this.button.trigger("focus");
      this.content[0].addEventListener("click", takeFocus, { capture: true });
    }
  }

  $onDestroy(): void {
    nuvel.ui.layers.remove(this);
    this.toggleCloseLayer(false);
    this.content.remove();
  }

  get dropdownVisible(): boolean {
    return this.visible;
  }

  set dropdownVisible(visible: boolean) {
    if (visible === this.visible) return;
    this.visible = visible;
    this.toggleDropdown(visible);
    this.toggleCloseLayer(visible);
    this.scope.$applyAsync();
  }

  /** A menu of actions is of use as long as one of them is. */
  isEnabled(): boolean {
    return this.content
      .find("[button-action]")
      .toArray()
      .some((item) => {
        const action = angular.element(item).controller("buttonAction") as ActionButton | undefined;
        return action?.isEnabled();
      });
  }

  setEnabled(enabled: boolean): void {
    this.enabled = enabled;
    this.element.toggleClass("disabled", !enabled);
    this.button.attr("aria-disabled", enabled ? null : "true");
  }

  end(): "ended" {
    this.dropdownVisible = false;
    return "ended";
  }

  /** At the end of the page the drop-down has no neighbours: those of the button take their place. */
  private leaveAtEdge(event: KeyboardEvent): void {
    if (event.key !== "Tab" || nuvel.ui.tabStaysIn(this.content[0], event)) return;
    this.dropdownVisible = false;
    // Closing has given the focus to the button, from which the browser goes on; going back ends there.
    if (event.shiftKey) event.preventDefault();
  }

  private readonly closeLayerClick = (event: JQuery.TriggeredEvent): void => {
    event.preventDefault();
    this.dropdownVisible = false;
  };

  private toggleDropdown(visible: boolean): void {
    const { button, content } = this;
    if (!visible) {
      nuvel.ui.layers.remove(this);
      if (content[0].contains(document.activeElement)) button.trigger("focus");
      content.addClass("ng-hide").css("bottom", "initial");
      return;
    }
    nuvel.ui.layers.add(this);
    const { left, bottom } = button[0].getBoundingClientRect();
    const hiddenWidth = content.outerWidth() ?? 0;
    content.css({ top: bottom, left: left - Math.round(hiddenWidth / 2) });
    if (!content.parent().is("body")) content.appendTo(document.body);
    content.removeClass("ng-hide");
    this.correctPosition();
    content[0].querySelector<HTMLElement>(focusable)?.focus({ preventScroll: true });
  }

  /** Keeps the open drop-down on the page. */
  private correctPosition(): void {
    const { content } = this;
    const { clientWidth, clientHeight } = document.body;
    const { left, top } = content[0].getBoundingClientRect();
    if (top + (content.outerHeight() ?? 0) > clientHeight) content.css("bottom", "10px");
    const isTooFarRight = left + (content.outerWidth() ?? 0) > clientWidth;
    content.toggleClass("toolbar-dropdown--rightCorner", isTooFarRight);
    if (isTooFarRight) content.css("left", clientWidth - content[0].clientWidth);
  }

  private toggleCloseLayer(visible: boolean): void {
    if (visible) {
      this.closeLayer = angular.element('<div class="close-layer"></div>');
      this.closeLayer.on("click touchstart", this.closeLayerClick).insertBefore(this.content);
    } else if (this.closeLayer) {
      const layer = this.closeLayer.off();
      this.closeLayer = null;
      setTimeout(() => layer.remove(), closeLayerDelay);
    }
  }
}
