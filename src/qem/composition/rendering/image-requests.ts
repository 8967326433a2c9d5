import {
  resourceImageLoader,
  svgImageLoader,
  tileImageLoader,
  viewResourceTileImageLoader,
} from "../../loaders/routed-image-loaders";
import { editablePictureImageLoader } from "../../picedit/editor/editable-picture-image-loader";
import { PictureProblemType } from "../checks/problems";
import { ClipartElement } from "../elements/clipart-element";
import type { Element } from "../elements/element";
import { PictureElement } from "../elements/picture-element";
import { SvgImageElement } from "../elements/svg-image-element";
import type { View } from "../model/view";
import type { ViewResourceTile } from "../model/view-resource";
import type { Page } from "../page/page";
import { TextElement } from "../text/text-element";
import { textImageLoader } from "../text/text-image-loader";

type DecoEffect = qem.resources.DecoEffect | null;
type Tile = qem.resources.Tile;

const NINE_PATCH_ENHANCEMENT = "qem.composition.rendering.ninePatchEnhancement.enable";

/** Edge tiles overlap their neighbours by half a canvas pixel, which hides the seams. */
export function getTileArea(tile: Tile, size: nuvel.Dimension, zoom: number): nuvel.Rectangle {
  const area = tile.getArea(size.getWidth(), size.getHeight());
  const { isEdge, isVertical, NORTH, WEST } = nuvel.Direction;
  const position = tile.getPosition();
  if (!isEdge(position) || !nuvel.config.getBoolean(NINE_PATCH_ENHANCEMENT, true)) return area;
  const pixel = 1 / zoom;
  // A mask's edges overlap its middle by a whole pixel: with less, the shadow shines through where they meet.
  const across = tile.getTiles() instanceof qem.resources.Cutmask ? pixel : 0;
  const shift = position === NORTH || position === WEST ? 0 : -across;
  const { x, y, width, height } = area.toObject();
  return isVertical(position)
    ? new nuvel.Rectangle(x - pixel / 2, y + shift, width + pixel, height + across)
    : new nuvel.Rectangle(x + shift, y - pixel / 2, width + across, height + pixel);
}

export function isOffline(element: PictureElement): boolean {
  return element.getValidator().hasProblem(PictureProblemType.CONNECTIVITY);
}

/** Asks for the images of a design at the size at which they are shown: alike for drawing and for preloading. */
export class ImageRequests {
  /** Holds on to the images of the running job. */
  readonly cache = new nuvel.ImageCache(qem.imageCache);

  private get<S>(loader: nuvel.ImageLoader<S>, source: S, area: nuvel.Dimension, zoom: number) {
    return loader.loadImage(source, area.getMaximum() * zoom, this.cache);
  }

  getResource(resource: qem.resources.Resource, size: nuvel.Dimension, zoom: number) {
    return this.get(resourceImageLoader, resource, size, zoom);
  }

  getViewTile(tile: ViewResourceTile, zoom: number) {
    return this.get(viewResourceTileImageLoader, tile, tile.getArea().getSize(), zoom);
  }

  getTile(tile: Tile, area: nuvel.Rectangle, zoom: number) {
    return this.get(tileImageLoader, tile, area.getSize(), zoom);
  }

  getSvg(element: SvgImageElement, zoom: number) {
    return this.get(svgImageLoader, element, element.getSize(), zoom);
  }

  getText(element: TextElement, zoom: number) {
    return this.get(textImageLoader, element, element.getSize(), zoom);
  }

  /** The whole picture, of which one millimetre shows `density` pixels. */
  getPicture(element: PictureElement, density: number, zoom: number, priority: number) {
    const size = Math.ceil((element.getContentSize().getMaximum() / density) * zoom);
    const image = editablePictureImageLoader.loadImage(element, size, this.cache);
    image.setPriority(priority);
    return image;
  }

  preloadView(view: View, zoom: number, promises: PromiseLike<unknown>[]): void {
    for (const resource of [view.getBackground(), view.getOverlay(), view.getBleedOverlay()]) {
      for (const tile of resource?.getTiles() ?? []) wait(this.getViewTile(tile, zoom), promises);
    }
    for (const page of view.getPages()) this.preloadPage(page, zoom, promises);
  }

  preloadPage(page: Page, zoom: number, promises: PromiseLike<unknown>[]): void {
    const uri = page.getBackground()?.getBackgroundUri();
    if (uri) {
      const loading = qem.resources.resources.loadBackground(uri);
      promises.push(this.preloadResource(loading, page.getSize(), zoom));
    }
    for (const element of page.getElements()) this.preloadElement(element, zoom, promises);
  }

  private async preloadResource(
    loading: Promise<qem.resources.Resource>,
    size: nuvel.Dimension,
    zoom: number,
  ): Promise<void> {
    await this.getResource(await loading, size, zoom).getPromise();
  }

  private preloadElement(element: Element, zoom: number, promises: PromiseLike<unknown>[]): void {
    const { resources } = qem.resources;
    if (element.isEmpty()) return;
    if (element instanceof TextElement) {
      wait(this.getText(element, zoom), promises);
    } else if (element instanceof SvgImageElement) {
      wait(this.getSvg(element, zoom), promises);
    } else if (element instanceof ClipartElement) {
      const loading = resources.loadClipart(element.getClipartUri());
      promises.push(this.preloadResource(loading, element.getSize(), zoom));
    } else if (element instanceof PictureElement) {
      const id = element.getDecoEffectGroupId();
      const preload = () => this.preloadPicture(element, element.getActiveDecoEffect(), zoom);
      if (id && !element.getDecoEffectGroup()) {
        promises.push(resources.loadDecoEffectGroup(id).then(() => Promise.all(preload())));
      } else {
        promises.push(...preload());
      }
    }
  }

  private preloadPicture(element: PictureElement, effect: DecoEffect, zoom: number) {
    const promises: PromiseLike<unknown>[] = [];
    const tileSets = [
      [effect?.getShadow(), element.getSize()],
      [effect?.getCutmask(), element.getPictureArea(effect).getSize()],
      [effect?.getOverlay(), element.getSize()],
    ] as const;
    for (const [tiles, size] of tileSets) {
      for (const tile of tiles?.getTiles() ?? []) {
        wait(this.getTile(tile, getTileArea(tile, size, zoom), zoom), promises);
      }
    }
    if (!isOffline(element)) {
      const frame = element.getContentFrame(effect);
      const density = element.getEffectiveCropping(effect).getWidth() / frame.getWidth();
      wait(this.getPicture(element, density, zoom, 1), promises);
    }
    return promises;
  }
}

function wait(image: nuvel.CachedImage, promises: PromiseLike<unknown>[]): void {
  if (!image.isFinal()) promises.push(image.getPromise());
}
