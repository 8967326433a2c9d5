import zoomInIcon from "lucide-static/icons/zoom-in.svg?raw";
import zoomOutIcon from "lucide-static/icons/zoom-out.svg?raw";
import type { Element } from "../../../composition";
import { createIconButton } from "../../icon-button";
import type { Hud } from "../hud";

/** Buttons that float at the selected element. */
export class HudControls extends nuvel.ui.Component {
  protected compositionElement: Element | null = null;

  constructor(protected readonly hud: Hud) {
    super();
    // Taps on the buttons are no taps on the design below.
    this.onPointerDown().add((down) => down.stopPropagation());
  }

  setCompositionElement(element: Element | null): void {
    this.compositionElement = element;
  }

  /** The tooltip is the action's name unless a key is given. */
  protected createButton(
    icon: string,
    classes: string,
    actionName: string,
    tooltipKey?: string,
  ): nuvel.ui.Button {
    const action = this.hud.getEditor().getAction(actionName);
    return createIconButton(
      icon,
      classes,
      tooltipKey ? nuvel.message(tooltipKey) : action.getName(),
    ).setAction(action);
  }

  protected createZoomButtons(): nuvel.ui.Button[] {
    return [
      this.createButton(zoomOutIcon, "zoom-button zoom-out-button", "cropZoomOut"),
      this.createButton(zoomInIcon, "zoom-button zoom-in-button", "cropZoomIn"),
    ];
  }

  /** Returns whether a gesture or drag runs. */
  protected showActivity(): boolean {
    const { hud } = this;
    this.toggleClass("command", hud.getCommand() !== null).toggleClass(
      "dragging",
      hud.isDragging(),
    );
    return hud.isBusy();
  }

  /** The overlay point at the element's centre, or at the given height of its page. */
  protected locate(element: Element, pageY = element.getY()): nuvel.Point | null {
    const editor = this.hud.getEditor();
    const viewPage = editor.findViewPageOf(element);
    return (
      viewPage &&
      editor.mapFromComposition(
        new nuvel.Point(viewPage.getX() + element.getX(), viewPage.getY() + pageY),
      )
    );
  }
}
