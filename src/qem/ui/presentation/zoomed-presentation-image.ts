type Dimension = nuvel.Dimension;
type Rectangle = nuvel.Rectangle;

/** Shows a part of a presentation image in its full size. Croppings are in pixels of that size. */
export class ZoomedPresentationImage extends nuvel.ui.Component {
  static {
    nuvel.register(this, "qem.ui.ZoomedPresentationImage");
  }

  private resource: qem.presentation.PresentationImage | null = null;
  private image: nuvel.ui.Image | null = null;
  private cropping: Rectangle | null = null;

  setResource(resource: qem.presentation.PresentationImage): this {
    if (resource === this.resource) return this;
    this.resource = resource;
    this.cropping = null;
    this.handleResourceLoaded(resource);
    return this;
  }

  handleResourceLoaded(resource: qem.presentation.PresentationResource): void {
    if (!(resource instanceof qem.presentation.PresentationImage)) return;
    if (resource.getId() !== this.resource?.getId()) return;
    const source = qem.presentation.getImageUrl(
      resource.getUrl(),
      qem.getThumbnailSize(resource.getMaxWidth()),
      qem.getThumbnailSize(resource.getMaxHeight()),
    );
    this.empty().removeClass("error").addClass("loading");
    this.image = new nuvel.ui.Image().setSource(
      source,
      () => this.removeClass("loading"),
      () => this.removeClass("loading").addClass("error"),
    );
    this.image.element.alt = "";
    this.append(this.image).setCropping(this.getCropping());
  }

  /** At first the top left corner, at the greatest zoom. */
  getCropping(): Rectangle {
    const zoom = this.getBaseSize().getWidth() / this.getMaxSize().getWidth();
    this.cropping ??= new nuvel.Rectangle(0, 0, this.getWidth() / zoom, this.getHeight() / zoom);
    return this.cropping;
  }

  setCropping(cropping: Rectangle): this {
    this.cropping = cropping;
    const zoom = this.getWidth() / cropping.getWidth();
    const size = this.getMaxSize().scale(zoom);
    this.image?.setOuterBoundValues(
      -cropping.getX() * zoom,
      -cropping.getY() * zoom,
      size.getWidth(),
      size.getHeight(),
    );
    return this;
  }

  /** Zooms about a point of the resource, between its full size and the zoom at which a whole side shows. */
  scale(x: number, y: number, factor: number): this {
    if (!this.image) return this;
    const [view, max] = [this.getSize(), this.getMaxSize()];
    const visible = nuvel.Dimension.min(view, view.contain(max).getSize());
    const smallest = Math.max(
      visible.getHeight() / max.getHeight(),
      visible.getWidth() / max.getWidth(),
    );
    const current = this.image.getWidth() / this.getBaseSize().getWidth();
    const size = visible.scale(1 / nuvel.math.clamp(current * factor, smallest, 1));
    const [width, height] = [size.getWidth(), size.getHeight()];
    return this.setCropping(new nuvel.Rectangle(x - width / 2, y - height / 2, width, height));
  }

  private getMaxSize(): Dimension {
    return this.resource?.getMaxSize() ?? this.getSize();
  }

  /** A resource that is smaller than the view is enlarged until it covers it. */
  private getBaseSize(): Dimension {
    const max = this.getMaxSize();
    return nuvel.Dimension.max(max, max.cover(this.getSize()).getSize());
  }
}
