/*
 * Turns layouts and decorative effects into preview images by drawing them on pages made up for
 * the purpose. A loader waits for the resource's data, builds such a page from it and hands it to
 * the base class, which queues the job and encodes the result with the type and quality set on the
 * loader. A layout that comes with a preview URL is fetched from there instead and passes by the
 * queue.
 */
import { fillInSize } from "../../loaders/routed-image-loaders";
import { SteppedImageLoader } from "../../loaders/stepped-image-loader";
import { PictureElement } from "../elements/picture-element";
import { Layer } from "../page/layer";
import { Page } from "../page/page";
import placeholderUrl from "./decoeffect-placeholder.svg?inline";
import { Renderer } from "./renderer";

/** Draws its images itself, one after another. */
export abstract class PreviewImageLoader<Source> extends SteppedImageLoader<Source> {
  /**
   * Belongs to one loader, so a priority ranks a job against others of the same loader.
   */
  private readonly queue = new nuvel.Queue();
  protected imageType: string | undefined;
  protected imageQuality: number | undefined;

  setImageType(type: string | undefined): void {
    this.imageType = type;
  }

  setImageQuality(quality: number | undefined): void {
    this.imageQuality = quality;
  }

  /** Each preview has its own renderer: one that is overtaken by another job would stay blank. */
  protected render(priority: number, draw: (renderer: Renderer) => Promise<HTMLImageElement>) {
    return this.queue.add(() => draw(new Renderer()), priority);
  }

  protected renderPage(page: Page, size: number, priority: number) {
    // Read when the job is queued, not when it runs: a later setter call leaves waiting jobs as
    // they were.
    const { imageType, imageQuality } = this;
    return this.render(priority, (renderer) =>
      renderer.createPageImage(page, size, imageType, imageQuality),
    );
  }
}

export class PageLayoutImageLoader extends PreviewImageLoader<qem.resources.PageLayoutInfo> {
  protected override getImageId(info: qem.resources.PageLayoutInfo): string {
    return `layout ${info.getUri()}`;
  }

  protected override loadFinalImage(
    info: qem.resources.PageLayoutInfo,
    size: number,
    priority: number,
  ): PromiseLike<HTMLImageElement> {
    const template = info.getPreviewImageUrl();
    if (template) {
      const url = qem.getAbsoluteUrl(fillInSize(template, size), true);
      const image = new Image();
      // A relative or data URL needs no CORS mode. For another origin the mode must be set before
      // the load begins, as it decides how the request is sent, here with credentials.
      if (url.startsWith("http") && !nuvel.URL.isSameOrigin(url)) {
        image.crossOrigin = "use-credentials";
      }
      return nuvel.html.loadImage(image, url);
    }
    return nuvel.CancelablePromise.fromPromise(info.loadResource()).then((layout) => {
      // The page takes the layout's own size, which gives the preview its proportions.
      const page = new Page("dummy", info.getSize());
      page.applyLayout(layout);
      return this.renderPage(page, size, priority);
    });
  }
}

const PLACEHOLDER_SIZE = new nuvel.Dimension(160, 110);

export class DecoEffectImageLoader extends PreviewImageLoader<qem.resources.DecoEffectInfo> {
  protected override getImageId(info: qem.resources.DecoEffectInfo): string {
    return `effect ${info.getId()}`;
  }

  protected override loadFinalImage(
    info: qem.resources.DecoEffectInfo,
    size: number,
    priority: number,
  ): PromiseLike<HTMLImageElement> {
    return nuvel.CancelablePromise.fromPromise(info.loadResource()).then((group) => {
      const element = new PictureElement({
        position: new nuvel.Point(50, 50),
        size: PLACEHOLDER_SIZE.contain(90, 90).getSize(),
        picture: new nuvel.io.URLPicture(placeholderUrl, PLACEHOLDER_SIZE, "image/svg+xml"),
      });
      element.setDecoEffectGroup(group);
      // Fitted again now that the effect is set: whatever size the element has by then, it must
      // stay within 90 of the page's 100 units.
      element.setSize(element.getSize().contain(90, 90).getSize());
      const page = new Page("dummy", new nuvel.Dimension(100, 100));
      page.setLayers([new Layer(undefined, [element])]);
      return this.renderPage(page, size, priority);
    });
  }
}
