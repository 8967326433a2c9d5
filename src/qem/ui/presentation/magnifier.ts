import { createComponent } from "../elements";
import type { ZoomedPresentationImage } from "./zoomed-presentation-image";

const WHEEL_ZOOM = 1.2;

/** The frame that follows the pointer over an image, while the zoomed view shows what lies under it. */
export class Magnifier {
  private frame: nuvel.ui.Component | null = null;

  /** It listens for as long as the image lives. */
  constructor(
    private readonly image: nuvel.ui.Component,
    private readonly resource: qem.presentation.PresentationImage,
    private readonly view: ZoomedPresentationImage,
  ) {
    image.onPointerEnter().add((event) => this.start(event.getPosition(image)));
    image.onPointerMove().add((event) => this.moveTo(event.getPosition(image)));
    image.onPointerLeave().add(() => this.end());
    image.onWheel().add((event) => this.zoom(event));
  }

  end(): void {
    if (!this.frame) return;
    this.frame.destroy();
    this.frame = null;
    this.view.hide();
  }

  private start(pointer: nuvel.Point): void {
    this.end();
    this.view.show().setResource(this.resource);
    this.frame = createComponent("div", "magnifier");
    this.image.append(this.frame);
    this.moveTo(pointer);
  }

  /** Centres the frame on the pointer as far as the image reaches. */
  private moveTo(pointer: nuvel.Point): void {
    if (!this.frame) return;
    const { resource, view } = this;
    const scale = this.getScale();
    const cropping = view.getCropping();
    const [width, height] = [cropping.getWidth(), cropping.getHeight()];
    const place = (position: number, length: number, max: number) =>
      Math.max(0, Math.min(position / scale - length / 2, max - length));
    const x = place(pointer.getX(), width, resource.getMaxWidth());
    const y = place(pointer.getY(), height, resource.getMaxHeight());
    view.setCropping(new nuvel.Rectangle(x, y, width, height));
    this.frame.setOuterBoundValues(x * scale, y * scale, width * scale, height * scale);
  }

  private zoom(event: nuvel.ui.events.WheelEvent): void {
    if (!this.frame) return;
    const pointer = new nuvel.Point(event.getX(), event.getY()).sub(this.image.getOrigin());
    const centre = pointer.scale(1 / this.getScale());
    const factor = event.getDelta() > 0 ? WHEEL_ZOOM : 1 / WHEEL_ZOOM;
    this.view.scale(centre.getX(), centre.getY(), factor);
    this.moveTo(pointer);
    event.preventDefault();
  }

  /** Shown pixels for each pixel of the resource. */
  private getScale(): number {
    return this.image.getWidth() / this.resource.getMaxWidth();
  }
}
