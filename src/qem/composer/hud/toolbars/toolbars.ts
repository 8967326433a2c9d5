import decreaseFontIcon from "lucide-static/icons/a-arrow-down.svg?raw";
import increaseFontIcon from "lucide-static/icons/a-arrow-up.svg?raw";
import dragIcon from "lucide-static/icons/arrow-left-right.svg?raw";
import mirrorIcon from "lucide-static/icons/flip-vertical-2.svg?raw";
import maximizeIcon from "lucide-static/icons/maximize.svg?raw";
import editTextIcon from "lucide-static/icons/pencil.svg?raw";
import turnLeftIcon from "lucide-static/icons/rotate-ccw.svg?raw";
import turnRightIcon from "lucide-static/icons/rotate-cw.svg?raw";
import deleteIcon from "lucide-static/icons/trash.svg?raw";
import { PictureElement } from "../../../composition";
import { ZoomElementCommand } from "../../commands";
import { createIconButton } from "../../icon-button";
import type { Hud } from "../hud";
import { hudConfig } from "../hud-config";
import { HudControls } from "./hud-controls";
import { PictureZoomSlider } from "./picture-zoom-slider";

/** Hangs centred under the element, and stays inside the editor. Where it would lie on a text or sticker, it stands above. */
export class HudToolbar extends HudControls {
  static {
    nuvel.register(this, "qem.composer.HudToolbar");
  }

  update(): void {
    const element = this.compositionElement;
    if (!element || this.showActivity()) return;
    const anchor = this.locate(element, element.getBounds().getBottom());
    if (!anchor) return;
    const viewport = this.hud.getEditor().getViewport();
    const half = this.element.offsetWidth / 2;
    const x = Math.min(viewport.getWidth() - half, Math.max(half, anchor.getX()));
    const height = this.element.offsetHeight;
    const distance = hudConfig.getToolbarDistance();
    const lowest = viewport.getHeight() - height;
    const top = this.locate(element, element.getBounds().getTop())!.getY() - distance - height;
    // On something that small it would take the next drag.
    const isAbove = !(element instanceof PictureElement) && anchor.getY() > lowest && top >= 0;
    const y = isAbove ? top : Math.min(lowest, Math.max(0, anchor.getY() + distance));
    this.setXY(x - half, y);
  }

  protected createMirrorButton(): nuvel.ui.Button {
    const tooltip = "qem.composer.mirrorElement.tooltip";
    return this.createButton(mirrorIcon, "mirror-button", "mirror", tooltip);
  }
}

export class PictureToolbar extends HudToolbar {
  static {
    nuvel.register(this, "qem.composer.toolbars.PictureToolbar");
  }

  private readonly slider = new PictureZoomSlider(this.hud);
  private readonly dragButton = createIconButton(
    dragIcon,
    "drag-button",
    nuvel.message("qem.composer.dragElement.tooltip"),
  );

  constructor(hud: Hud) {
    super(hud);
    this.append(
      this.createButton(
        turnRightIcon,
        "turn-right-button",
        "turnRight",
        "qem.composer.rotateElementRight.tooltip",
      ),
    );
    this.append(
      this.createButton(
        turnLeftIcon,
        "turn-left-button",
        "turnLeft",
        "qem.composer.rotateElementLeft.tooltip",
      ),
    );
    this.append(this.createMirrorButton());
    this.append(
      this.createButton(
        maximizeIcon,
        "maximize-button",
        "toggleElementMaximization",
        "qem.composer.maximizeElement.tooltip",
      ),
    );
    this.append(this.dragButton);
    const zoomControls = this.getOrCreateChild("div", "zoom-controls");
    for (const part of [this.slider, ...this.createZoomButtons()]) zoomControls.append(part);
    this.dragButton.onPointerDown().add((down) => {
      nuvel.ui.events.Event.PREVENT_AND_STOP(down);
      if (this.compositionElement && down.getButton() === 0)
        hud.startDrag(this.compositionElement, down);
    });
  }

  override update(): void {
    const element = this.compositionElement;
    const picture = element instanceof PictureElement ? element : null;
    this.toggleClass("zooming", this.hud.getCommand() instanceof ZoomElementCommand);
    if (!this.hud.isBusy()) {
      this.dragButton.setEnabled(picture?.isEmpty() === false);
      this.toggleClass("empty", picture?.isEmpty() ?? true);
      if (this.hud.getEditor().getSelectedElements().length > 1) this.removeClass("zoom-enabled");
      this.slider.showPicture(picture);
    }
    super.update();
  }
}

export class TextToolbar extends HudToolbar {
  static {
    nuvel.register(this, "qem.composer.toolbars.TextToolbar");
  }

  constructor(hud: Hud) {
    super(hud);
    this.append(
      this.createButton(
        editTextIcon,
        "edit-text-button",
        "editText",
        "qem.composer.editText.toolTip",
      ),
    );
    this.append(
      this.createButton(
        increaseFontIcon,
        "increase-font-size-button",
        "increaseTextSize",
        "qem.composer.actions.increaseTextSize.toolTip",
      ),
    );
    this.append(
      this.createButton(
        decreaseFontIcon,
        "decrease-font-size-button",
        "decreaseTextSize",
        "qem.composer.actions.decreaseTextSize.toolTip",
      ),
    );
  }
}

export class ClipartToolbar extends HudToolbar {
  static {
    nuvel.register(this, "qem.composer.toolbars.ClipartToolbar");
  }

  constructor(hud: Hud) {
    super(hud);
    this.append(this.createMirrorButton());
    this.append(this.createButton(deleteIcon, "delete-button", "deleteElements"));
  }
}
