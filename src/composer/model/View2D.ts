import { Observable } from "rxjs";
import { Bounds2 } from "@/duvane/geometry/Bounds2";
import { Polygon2 } from "@/duvane/geometry/Polygon2";
import type { DrawableImage } from "@/imagecache/CachedImage";
import type { ImageCache } from "@/imagecache/ImageCache";
import { cacheResult } from "@/zirca/cache";
import type { Dimension } from "@/zirca/math/Dimension";
import type { Rectangle } from "@/zirca/math/Rectangle";
import { type Signal, signal } from "@/zirca/Signal";
import { getDesignImages } from "../composition/images";
import type { Page } from "../composition/Page";
import type { PageElement } from "../composition/PageElement";
import type { PageGroup } from "../composition/PageGroup";
import { PAGE_CHECKS, type ValidationCheck, type Validator } from "../composition/Validator";
import type { PageView } from "../composition/views";
import { PageGroupArea } from "./areas/PageGroupArea";
import type { ViewArea } from "./areas/ViewArea";
import { type LocalizedName, View } from "./View";

export interface View2DOptions {
  /** The view is the last one of a print file. */
  readonly endOfFile?: boolean;
  /** Empty texts show their placeholders even where nobody can edit them. */
  readonly forceTextPlaceholders?: boolean;
}

/**
 * A flat surface of a product, in millimetres from its top left corner: a spread, a printed page, a
 * canvas with its edges. It never changes itself; the page groups that its areas show do.
 */
export class View2D extends View implements PageView {
  /** Any change of a shown page group. Without handlers, the view holds no connection to those. */
  @signal(View2D.prototype.followPageGroups) readonly onChange!: Signal<View2D>;

  /** From the bottom up. */
  private readonly areas: readonly ViewArea[];
  private readonly options: View2DOptions;

  constructor(
    name: LocalizedName,
    private readonly size: Dimension,
    areas: readonly ViewArea[],
    options: View2DOptions = {},
  ) {
    super(name);
    this.areas = [...areas];
    this.options = { ...options };
  }

  change(): void {
    this.onChange.emit(this);
  }

  getSize(): Dimension {
    return this.size;
  }

  getWidth(): number {
    return this.size.getWidth();
  }

  getHeight(): number {
    return this.size.getHeight();
  }

  getAreas(): readonly ViewArea[] {
    return this.areas;
  }

  @cacheResult
  getPageGroupAreas(): readonly PageGroupArea[] {
    return this.areas.filter((area) => area instanceof PageGroupArea);
  }

  getPages(): Page[] {
    return this.getPageGroups().flatMap((pageGroup) => pageGroup.getPages());
  }

  @cacheResult
  getPageGroups(): readonly PageGroup[] {
    return [...new Set(this.getPageGroupAreas().map((area) => area.getPageGroup()))];
  }

  /** Whether every page restricts the operation. */
  isRestricted(operation: string): boolean {
    return this.getPages().every((page) => page.isRestricted(operation));
  }

  isAllowed(operation: string): boolean {
    return !this.isRestricted(operation);
  }

  /** Where the item is edited: the area, other than a preview, that shows it nearest to its centre. */
  getMainPageGroupArea(item: PageElement | Page): PageGroupArea | null {
    let best: PageGroupArea | null = null;
    let bestDistance = Number.POSITIVE_INFINITY;
    for (const area of this.getPageGroupAreas()) {
      if (area.isPreview()) continue;
      const target = area.getTargetArea();
      const { dx, dy } = item.getViewTransform(area);
      const distance = (dx - target.getX()) ** 2 + (dy - target.getY()) ** 2;
      if (best === null || distance < bestDistance) {
        best = area;
        bestDistance = distance;
      } else if (distance === bestDistance && item.getPage() !== item) {
        best = this.getMainPageGroupArea(item.getPage());
      }
    }
    return best;
  }

  /** Where a locked element that spans several areas shows its warning. */
  getBottomRightPageGroupArea(): PageGroupArea | null {
    let best: PageGroupArea | null = null;
    let bestX = 0;
    let bestY = 0;
    for (const area of this.getPageGroupAreas()) {
      const target = area.getTargetArea();
      const x = target.getX() + target.getWidth();
      const y = target.getY() + target.getHeight();
      if (x >= bestX && y >= bestY) [best, bestX, bestY] = [area, x, y];
    }
    return best;
  }

  getElementById(id: string): PageElement | null {
    return this.findInAreas((area) => area.getElementById(id));
  }

  getPageById(id: string): Page | null {
    return this.findInAreas((area) => area.getPageById(id));
  }

  /** The size is that of the longer side, in pixels. */
  async createImage(size?: number, imageCache?: ImageCache): Promise<HTMLImageElement> {
    const options = { size, imageCache, noImageBitmap: true };
    return (await getDesignImages().loadView(this, options)) as HTMLImageElement;
  }

  /** Sooner there than an image element, but only good for drawing. */
  async createImageBitmapLike(size?: number, imageCache?: ImageCache): Promise<DrawableImage> {
    return getDesignImages().loadView(this, { size, imageCache });
  }

  /** Emits the view at once, and on every change. */
  observe(): Observable<View2D> {
    return new Observable((subscriber) => {
      subscriber.next(this);
      const subscription = this.onChange.subscribe(subscriber);
      return () => subscription.unsubscribe();
    });
  }

  isEmpty(): boolean {
    return this.getPages().every((page) => page.isEmpty());
  }

  getLastModified(): number {
    return Math.max(...this.getPageGroups().map((group) => group.getLastModified()));
  }

  getLastVisiblyModified(): number {
    return Math.max(...this.getPageGroups().map((group) => group.getLastVisiblyModified()));
  }

  /** For each page of `getPages`, the rectangle around all its places, were no area mirrored. */
  getPageBounds(): Rectangle[] {
    const boundsOf = new Map<Page, Bounds2>();
    for (const area of this.getPageGroupAreas()) {
      const transform = area.getUnmirroredTransformWithSourceArea();
      for (const page of area.getPageGroup().getPages()) {
        const place = Polygon2.fromRectangle(page.getBounds()).transform(transform).getBounds();
        boundsOf.set(page, (boundsOf.get(page) ?? new Bounds2()).updateBounds(place));
      }
    }
    return [...boundsOf.values()].map((bounds) => bounds.toRectangle());
  }

  isEndOfFile(): boolean {
    return this.options.endOfFile === true;
  }

  isForceTextPlaceholders(): boolean {
    return this.options.forceTextPlaceholders === true;
  }

  override getValidationChecks(): readonly ValidationCheck[] {
    return PAGE_CHECKS;
  }

  override validate(validator: Validator): Validator {
    for (const page of this.getPages()) page.validate(validator);
    return validator;
  }

  private findInAreas<T>(find: (area: PageGroupArea) => T | null): T | null {
    for (const area of this.getPageGroupAreas()) {
      const found = find(area);
      if (found !== null) return found;
    }
    return null;
  }

  private followPageGroups(): () => void {
    for (const group of this.getPageGroups()) group.onChange.connect(this.change, this);
    return () => {
      for (const group of this.getPageGroups()) group.onChange.disconnect(this.change, this);
    };
  }
}
