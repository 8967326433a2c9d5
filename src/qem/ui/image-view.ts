/** A URL as a CSS value. */
export const nocors = (url: string) => `url(${JSON.stringify(url)})`;

/** Shows a cached image as the background of an element, with the classes "loading" and "error" for its state. */
export class ImageView {
  private image: nuvel.CachedImage | null = null;

  constructor(private readonly component: nuvel.ui.Component) {}

  getImage(): nuvel.CachedImage | null {
    return this.image;
  }

  setImage(image: nuvel.CachedImage | null): void {
    if (image === this.image) return;
    this.image?.onUpdate().remove(this.update, this);
    this.image = image;
    if (image?.isLoading()) image.onUpdate().add(this.update, this);
    this.update();
  }

  update(): void {
    const { component, image } = this;
    if (component.isDestroyed()) return;
    const decoded = image?.getImage();
    const url = decoded instanceof HTMLCanvasElement ? decoded.toDataURL() : decoded?.src;
    component.element.style.setProperty("--image", url ? nocors(url) : "none");
    component
      .toggleClass("loading", !url && !image?.isError())
      .toggleClass("error", image?.isError() ?? false);
  }
}
