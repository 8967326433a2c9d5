import panIcon from "lucide-static/icons/hand.svg?raw";
import { PictureElement } from "../../../composition";
import { ZoomElementCommand } from "../../commands";
import type { Hud } from "../hud";
import { hudConfig } from "../hud-config";
import { HudControls } from "./hud-controls";
import { PictureZoomSlider } from "./picture-zoom-slider";
import type { HudToolbar } from "./toolbars";

/** Lies on a picture, to move and zoom it inside its frame. */
export class PictureControls extends HudControls {
  static {
    nuvel.register(this, "qem.composer.controls.PictureControls");
  }

  private readonly panButton = this.getOrCreateChild("div", "pan-button");
  private readonly slider = new PictureZoomSlider(this.hud);

  constructor(hud: Hud) {
    super(hud);
    for (const part of [this.slider, ...this.createZoomButtons()]) this.append(part);
    this.panButton.setHTML(panIcon).setToolTip(nuvel.message("qem.composer.panPicture.tooltip"));
    this.panButton.onPointerDown().add((down) => {
      nuvel.ui.events.Event.PREVENT_AND_STOP(down);
      if (this.compositionElement && down.getButton() === 0)
        hud.startContentMove(this.compositionElement, down);
    });
  }

  /** The toolbar offers the zoom where the controls don't. */
  update(toolbar: HudToolbar | null): void {
    const picture = this.compositionElement;
    if (!(picture instanceof PictureElement)) return;
    const isZooming = this.hud.getCommand() instanceof ZoomElementCommand;
    this.toggleClass("zooming", isZooming);
    if (this.showActivity() && !isZooming) return;
    const size = picture.getSize().scale(this.hud.getEditor().getZoom());
    const covers = ({ element }: nuvel.ui.Component, factor: number) =>
      size.getWidth() >= factor * element.offsetWidth &&
      size.getHeight() >= factor * element.offsetHeight;
    const inToolbar = hudConfig.isZoomInToolbar();
    const isBig = covers(this, 1) && inToolbar !== true;
    toolbar?.toggleClass("zoom-enabled", picture.isCropAllowed() && !isBig && inToolbar !== false);
    this.toggleClass(
      "pan",
      picture.isMoveAllowed() && picture.isPanAllowed() && covers(this.panButton, 1.5),
    );
    this.toggleClass("crop", picture.isCropAllowed() && isBig);
    const centre = this.locate(picture);
    if (centre)
      this.setXY(
        centre.getX() - this.element.offsetWidth / 2,
        centre.getY() - this.element.offsetHeight / 2,
      );
    this.slider.showPicture(picture);
  }
}
