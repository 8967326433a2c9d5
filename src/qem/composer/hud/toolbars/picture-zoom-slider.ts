import type { PictureElement } from "../../../composition";
import { ZoomElementCommand } from "../../commands";
import type { Hud } from "../hud";

/** Zooms a picture inside its frame; one drag of it is one undo step. */
export class PictureZoomSlider extends nuvel.ui.Slider {
  static {
    nuvel.register(this, "qem.composer.PictureZoomSlider");
  }

  private picture: PictureElement | null = null;
  private isHeld = false;

  constructor(private readonly hud: Hud) {
    super();
    this.setStep(1);
    this.element
      .querySelector(".handle")
      ?.setAttribute("aria-label", nuvel.message("qem.composer.pictureZoom"));
    this.onChanged().add(this.zoom, this);
    this.onChangeEnd().add(() => {
      this.isHeld = false;
      hud.finishCommand();
    });
  }

  /** A press on the track changes the value before the slider tells that it is held. */
  protected override initElement(element: HTMLElement): HTMLElement {
    element.addEventListener(
      "pointerdown",
      ({ button }) => {
        this.isHeld = button === 0 && this.isEnabled();
      },
      true,
    );
    return element;
  }

  showPicture(picture: PictureElement | null): void {
    this.picture = picture;
    if (!this.isHeld) this.setValue(picture?.getCropZoom() ?? 0);
  }

  private zoom(percent: number): void {
    const { hud, picture } = this;
    const editor = hud.getEditor();
    if (!picture?.isCropAllowed() || editor.isBusy()) return;
    const running = hud.getCommand();
    const command =
      running instanceof ZoomElementCommand ? running : new ZoomElementCommand(editor, picture);
    if (command !== running) hud.setCommand(command);
    command.setZoom(percent);
    editor.doCommand(command);
    if (!this.isHeld) hud.finishCommand();
  }
}
