import type { ImageRoute } from "../resources/routers";
import { SteppedImageLoader } from "./stepped-image-loader";

interface ImageRouter {
  route(path: string, size: number): ImageRoute;
  fallbackRoute(path: string, size: number): ImageRoute;
}

export function fillInSize(template: string, size: number): string {
  return template.replace(/%(?:SIZE|WIDTH|HEIGHT)%/g, String(size));
}

function loadRoute(route: ImageRoute): Promise<HTMLImageElement> {
  const image = new Image();
  if (route.isCrossOrigin) image.crossOrigin = route.crossOriginMode;
  return nuvel.html.loadImage(image, route.imageUri);
}

/** What the content server lacks, the platform server may still have. */
abstract class RoutedImageLoader<Source> extends SteppedImageLoader<Source> {
  constructor(private readonly router: ImageRouter) {
    super();
  }

  protected getPath(source: Source, _size: number): string {
    return this.getImageId(source);
  }

  protected describeMiss(imageUri: string, _path: string): string {
    return `Did not find image under URI: ${imageUri}.`;
  }

  protected override async loadFinalImage(source: Source, size: number) {
    const path = this.getPath(source, size);
    const route = this.router.route(path, size);
    try {
      return await loadRoute(route);
    } catch (error) {
      if (!qem.resources.cloudResourceConfiguration.isCloudUri(route.imageUri)) throw error;
      console.warn(this.describeMiss(route.imageUri, path));
      return loadRoute(this.router.fallbackRoute(path, size));
    }
  }
}

/** For backgrounds and cliparts. */
export class ResourceImageLoader extends RoutedImageLoader<qem.resources.Resource> {
  protected override getImageId(resource: qem.resources.Resource): string {
    return resource.getUri();
  }
}

export class TileImageLoader extends RoutedImageLoader<qem.resources.Tile> {
  protected override getImageId(tile: qem.resources.Tile): string {
    return `${tile.getTiles().getUri()}/${tile.getTiles().getPrefix()}/${tile.getSuffix()}`;
  }

  protected override describeMiss(_imageUri: string, path: string): string {
    return `Did not find cloud layout: ${path}.`;
  }
}

export class ViewResourceTileImageLoader extends RoutedImageLoader<{ getUri(): string }> {
  protected override getImageId(tile: { getUri(): string }): string {
    return tile.getUri();
  }

  protected override getPath(tile: { getUri(): string }, size: number): string {
    return fillInSize(tile.getUri(), size);
  }
}

export class SvgImageLoader extends RoutedImageLoader<{ getLocation(): string }> {
  protected override getImageId(element: { getLocation(): string }): string {
    return element.getLocation();
  }

  protected override getPath(element: { getLocation(): string }, size: number): string {
    return element.getLocation().replaceAll("%SIZE%", String(size));
  }
}

const { imageRouter, decoEffectImageRouter, viewImageRouter } = qem.resources;

export const resourceImageLoader = new ResourceImageLoader(imageRouter);
export const tileImageLoader = new TileImageLoader(decoEffectImageRouter);
export const viewResourceTileImageLoader = new ViewResourceTileImageLoader(viewImageRouter);
export const svgImageLoader = new SvgImageLoader(viewImageRouter);
