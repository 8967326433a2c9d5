import { MAX_ZOOM_PERCENT, type Viewer } from "./viewer";

export class ViewerZoomSlider extends nuvel.ui.Slider {
  static {
    nuvel.register(this, "qem.composer.ViewerZoomSlider");
  }

  private viewer: Viewer | null = null;

  constructor(element?: HTMLElement | string | null) {
    super(element);
    this.setMin(100).setMax(MAX_ZOOM_PERCENT).setStep(5).setValue(100);
    this.element
      .querySelector(".handle")
      ?.setAttribute("aria-label", nuvel.message("qem.composer.zoom"));
    this.onChanged().add(
      (percent) => nuvel.isDestroyed(this.viewer) || this.viewer?.setZoomPercent(percent),
    );
    this.setViewer(nuvel.ui.get<Viewer>(this.getData("viewer")));
  }

  setViewer(viewer: Viewer | null): void {
    if (viewer === this.viewer) return;
    if (this.viewer && !this.viewer.isDestroyed()) {
      this.viewer.onZoomChanged().remove(this.showZoom, this);
      this.viewer.onResize().remove(this.showZoom, this);
    }
    this.viewer = viewer;
    viewer?.onZoomChanged().add(this.showZoom, this);
    viewer?.onResize().add(this.showZoom, this);
    this.showZoom();
  }

  private showZoom(): void {
    if (this.viewer) this.setValue(this.viewer.getZoomPercent());
  }
}
