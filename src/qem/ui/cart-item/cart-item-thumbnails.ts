import { createComponent, endLoading, fitImage, getNaturalSize } from "../elements";
import { CartItemWidget } from "./cart-item-widget";

type Resource = qem.presentation.PresentationResource;

/** Small pictures of what presents an item's product, to choose one from. Fires "change" with each choice. */
export class CartItemThumbnails extends CartItemWidget {
  static {
    nuvel.register(this, "qem.ui.CartItemThumbnails");
  }

  private resources: readonly Resource[] = [];
  private resource: Resource | null = null;
  private thumbnailSize: number | null = null;

  /** Pixels that the pictures are asked for in; null follows the size of their places. */
  setThumbnailSize(size: number | null): this {
    this.thumbnailSize = size;
    return this;
  }

  getResource(): Resource | null {
    return this.resource;
  }

  setResource(resource: Resource | null): this {
    const isNew = resource !== this.resource;
    this.resource = resource;
    this.getThumbnails().forEach((thumbnail, index) => {
      thumbnail.toggleClass("selected", this.resources[index] === resource);
    });
    return isNew ? this.trigger("change") : this;
  }

  setPresentationResources(resources: readonly Resource[]): this {
    this.resources = resources;
    const thumbnails = this.getThumbnails();
    resources.forEach((resource, index) => {
      const thumbnail = thumbnails[index] ?? this.addThumbnail(index);
      thumbnail.setData("resourceIndex", String(index));
      thumbnail.element.setAttribute("data-resource-id", resource.getId());
      this.showResource(thumbnail, resource);
    });
    for (const surplus of thumbnails.slice(resources.length).reverse()) surplus.destroy();
    const currentId = this.resource?.getId();
    this.setResource(
      resources.find((other) => other.getId() === currentId) ?? resources[0] ?? null,
    );
    endLoading(this);
    return this;
  }

  protected override getItemEvents(): readonly string[] {
    return ["productChanged", "optionsChanged"];
  }

  protected showItem(): void {
    const item = this.cartItem;
    if (!item) this.setPresentationResources([]);
    item?.loadPresentation((resources) => {
      if (!this.isDestroyed() && item === this.cartItem) this.setPresentationResources(resources);
    });
  }

  private getThumbnails(): nuvel.ui.Component[] {
    return this.getChildren().filter((child) => child.hasClass("presentation-resource"));
  }

  private addThumbnail(index: number): nuvel.ui.Component {
    const thumbnail = createComponent("div", "presentation-resource");
    this.append(thumbnail);
    return thumbnail.on("click", () => this.setResource(this.resources[index] ?? null));
  }

  private showResource(thumbnail: nuvel.ui.Component, resource: Resource): void {
    const area = thumbnail.getSize();
    if (resource instanceof qem.presentation.PresentationImage) {
      const needed = Math.max(1, nuvel.Dimension.min(area, resource.getMaxSize()).getMinimum());
      const size = qem.getThumbnailSize(this.thumbnailSize ?? Math.round(needed));
      const source = qem.presentation.getImageUrl(resource.getUrl(), size);
      const image = fitImage(new nuvel.ui.Image().setSource(source), resource.getMaxSize(), area);
      thumbnail.empty().append(image);
    } else if (resource instanceof qem.presentation.PresentationYouTubeVideo) {
      new nuvel.ui.Image().setSource(resource.getThumbnailUrl(area), (image) => {
        if (thumbnail.isDestroyed() || thumbnail.getData("resourceId") !== resource.getId()) return;
        thumbnail.empty().append(fitImage(image, getNaturalSize(image), area));
      });
    }
  }
}
