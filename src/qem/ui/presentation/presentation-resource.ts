/*
 * Shows one image, variant image or video, scaled to the widget's size. The resource is loaded by
 * presentation type, taken from a provider or set by a caller, and each way ends in
 * setPresentationResource(), which clears the widget and draws by kind. A resize goes through
 * updatePreview(), which draws the held resource again or, if there is none, loads by type.
 * Loading and setting share one request counter, so a late model can't replace a newer resource.
 */
import {
  createComponent,
  endLoading,
  fitImage,
  getNaturalSize,
  setBackgroundImage,
} from "../elements";
import { Magnifier } from "./magnifier";
import { ZoomedPresentationImage } from "./zoomed-presentation-image";

type Resource = qem.presentation.PresentationResource;
type VarImageType = qem.presentation.PresentationVarImageType;

/** A component that has chosen a resource, and fires "change" when it has chosen another. */
export interface ResourceProvider extends nuvel.ui.Component {
  /**
   * Null leaves the widget empty.
   */
  getResource(): Resource | null;
}

/** A magnifier is worth having only where the resource has this much more to show. */
const MIN_MAGNIFICATION = 1.25;

/** The picture or video that presents a type of product, or a given one, fitted into the widget. */
export class PresentationResource extends nuvel.ui.Component {
  static {
    nuvel.register(this, "qem.ui.PresentationResource");
  }

  private presentationType = this.getData("presentationType", null);
  private varImageType = this.getData("presentationVarImageType", null) as VarImageType | null;
  private forcePreview = this.getData("forcePreview") === "true";
  /**
   * Optional: without a zoomed view no magnifier is made. It stays hidden until the pointer enters
   * an image.
   */
  private readonly zoomedView = nuvel.ui.get(this.getData("zoom"), ZoomedPresentationImage)?.hide();
  private provider: ResourceProvider | null = null;
  private resource: Resource | null = null;
  private magnifier: Magnifier | null = null;
  private preferredSize: nuvel.Dimension | null = null;
  /** Counts what was asked for: a model that comes after the next question is dropped. */
  private requests = 0;

  constructor(source?: HTMLElement | string | null) {
    super(source);
    // Drawing again on a resize also asks for pictures that suit the new size.
    this.onResize().add(() => nuvel.queue(this.updatePreview, this));
    if (this.presentationType) this.updatePreview();
    // Comes after the first load on purpose: a provider's answer, even null, raises the counter
    // and so overrules the model still under way.
    this.setProvider(nuvel.ui.get<ResourceProvider>(this.getData("provider")));
  }

  setPresentationType(type: string | null): this {
    this.presentationType = type;
    // With a resource still held, updatePreview() would just draw that one again and never load
    // the new type.
    this.resource = null;
    return this.updatePreview();
  }

  /**
   * Without a presentation type the held resource stays, and is drawn again in the new variant.
   */
  setPresentationVarImageType(type: VarImageType | null): this {
    this.varImageType = type;
    // It decides which of a model's resources shows.
    if (this.presentationType) this.resource = null;
    return this.updatePreview();
  }

  /** Shows a video as its still picture. */
  setForcePreview(forcePreview: boolean): this {
    this.forcePreview = forcePreview;
    return this.updatePreview();
  }

  setProvider(provider: ResourceProvider | null): this {
    // Unsubscribes from the former provider, whose changes would otherwise still replace the
    // resource. Passing null keeps the last resource on show, since there is nobody to take
    // another from.
    this.provider?.off("change", this.takeProvidedResource, this);
    this.provider = provider;
    provider?.on("change", this.takeProvidedResource, this);
    this.takeProvidedResource();
    return this;
  }

  /** The size in which an image shows. */
  getPreferredResourceSize(): nuvel.Dimension | null {
    // Null until a first image has been fitted; variant images and videos don't set it.
    return this.preferredSize;
  }

  /**
   * A held resource is drawn again without loading, and with neither resource nor type the widget
   * is emptied. Only a type without a resource starts a load, and the widget counts as loading
   * until the model is there.
   */
  updatePreview(): this {
    if (this.resource) return this.addClass("loading").setPresentationResource(this.resource);
    if (!this.presentationType) return this.setPresentationResource(null);
    const request = ++this.requests;
    qem.presentation.presentationService.loadPresentationModel(this.presentationType).then(
      (model) => {
        if (this.isDestroyed() || request !== this.requests) return;
        const image = model.getMasterPresentationImage();
        // With a variant type set, the variant image comes first and the plain image stands in for
        // it. Without one, the video is used only if there is no image.
        this.setPresentationResource(
          this.varImageType
            ? (model.getMasterPresentationVarImage() ?? image)
            : (image ?? model.getMasterPresentationVideo()),
        );
      },
      (error) => console.error(`Unable to load presentation model: ${error}`),
    );
    return this.addClass("loading");
  }

  setPresentationResource(resource: Resource | null): this {
    const { PresentationImage, PresentationVarImage, PresentationYouTubeVideo } = qem.presentation;
    // Makes a load under way void: if it was request 3, the counter now stands at 4 and its model
    // is dropped.
    this.requests++;
    this.resource = resource;
    // Must precede empty(), because end() destroys the frame inside the image and hides the zoomed
    // view, which lies outside this widget.
    this.magnifier?.end();
    this.magnifier = null;
    this.empty();
    if (resource instanceof PresentationImage) this.showImage(resource);
    else if (resource instanceof PresentationVarImage) this.showVarImage(resource);
    else if (resource instanceof PresentationYouTubeVideo) this.showVideo(resource);
    else endLoading(this);
    return this;
  }

  private takeProvidedResource(): void {
    if (this.provider) this.setPresentationResource(this.provider.getResource());
  }

  private showImage(resource: qem.presentation.PresentationImage): void {
    const [area, max] = [this.getSize(), resource.getMaxSize()];
    // A hidden widget shows its picture when it gets a size.
    if (area.isEmpty()) return;
    // The smaller of area and maximum keeps a picture from being enlarged. An image of 1000 by 800
    // in an area of 300 by 300 becomes 300 by 240, and the offset from the top is (300 - 240) / 2
    // = 30.
    const size = max.contain(nuvel.Dimension.min(area, max)).getSize();
    this.preferredSize = size;
    const image = createComponent("div", "presentation-resource");
    Object.assign(image.element.style, {
      position: "relative",
      left: `${Math.floor((area.getWidth() - size.getWidth()) / 2)}px`,
      top: `${Math.floor((area.getHeight() - size.getHeight()) / 2)}px`,
    });
    // Asked for by its longer side, here 300 of 300 by 240.
    setBackgroundImage(image, getSource(resource.getUrl(), size.getMaximum()));
    this.append(image.setSize(size.getWidth(), size.getHeight()));
    // At a width of 300, 1.25 * 300 = 375 is below 1000 and the magnifier is made; at 900 it would
    // be 1125, and there is none.
    if (this.zoomedView && MIN_MAGNIFICATION * size.getWidth() < max.getWidth()) {
      this.magnifier = new Magnifier(image, resource, this.zoomedView);
    }
    endLoading(this);
  }

  private showVarImage(resource: qem.presentation.PresentationVarImage): void {
    if (!this.varImageType) console.warn("No presentation-var-image-type set. Fallback to SMALL");
    const type = this.varImageType ?? qem.presentation.PresentationVarImageType.SMALL;
    const url = resource.getUrl(type);
    if (url) {
      // At least 1, so that a widget without a size still asks for a valid length.
      this.showFitted(getSource(url, Math.max(1, this.getSize().getMinimum())));
      return;
    }
    console.warn(
      `No URL available for presentation-var-type ${type} (Resource: ${resource.getId()})`,
    );
    // The widget stays empty, but must not look as if something were still to come.
    this.removeClass("loading");
  }

  private showVideo(video: qem.presentation.PresentationYouTubeVideo): void {
    if (this.forcePreview) {
      this.showFitted(video.getThumbnailUrl(this.getSize()));
      return;
    }
    const player = video.getHtmlElement(this.getSize());
    player.classList.add("presentation-resource");
    // The player is a plain element and not a component, so it goes into the container directly.
    this.container.append(player);
    endLoading(this);
  }

  /** For a picture whose shape is known only when it has come. */
  private showFitted(source: string): void {
    const image = new nuvel.ui.Image();
    const holder = createComponent("div", "presentation-resource");
    holder.element.style.position = "relative";
    image.element.alt = "";
    image.element.style.position = "absolute";
    this.append(holder.append(image));
    // The widget's size is read when the picture has come, so a resize during the wait is taken
    // into account. "loading" stays on until then.
    image.setSource(source, () => {
      fitImage(image, getNaturalSize(image), this.getSize());
      endLoading(this);
    });
  }
}

/** As many pixels as the screen shows of a side of that length. */
function getSource(url: string, length: number): string {
  // Rounded up, so that a fraction doesn't cost a pixel: 300 at a ratio of 1.5 asks for 450, and
  // 100.5 at a ratio of 1 for 101.
  const size = qem.getThumbnailSize(Math.ceil(length * window.devicePixelRatio));
  return qem.presentation.getImageUrl(url, size);
}
